#include "slots/effects/BounceScript.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT_WITH_METHODS(BounceScript, Component, (), (Bounce, reset))

void BounceScript::Bounce(int32_t newLayer, float scale, Vec3 offset, float shownTime) {
    const TimeSpan now = GetWorld().GameTime.Elapsed();
    if (_rest && now - _last <= TimeSpan::FromSeconds(0.5)) return;
    reset();
    _last = now;
    SceneObject& object = Owner();
    _rest = {LocalPosition(object), object.Place.scale, object.Layer};
    SetLayer(object, newLayer);
    SetLocalPosition(object, _rest->position + offset);
    _bouncing = StartRoutine(CoBounce(scale, shownTime));
}

Routine BounceScript::CoBounce(float scale, float shownTime) {
    static constexpr float cGrowSeconds = 0.2f;
    const Vec2 resting = _rest->scale;
    co_await TweenLocalScale(Owner(), cGrowSeconds, resting, resting * scale, SlotEaseType::Linear);
    co_await TweenLocalScale(Owner(), cGrowSeconds, resting * scale, resting, SlotEaseType::Linear);
    co_await TimeSpan::FromSeconds(shownTime);
    reset();
}

void BounceScript::reset() {
    const auto rest = std::exchange(_rest, std::nullopt);
    if (!rest) return;
    StopRoutine(_bouncing);
    SetLayer(Owner(), rest->layer);
    SetLocalPosition(Owner(), rest->position);
    Owner().Place.scale = rest->scale;
}

} // namespace ZodaDerira2
