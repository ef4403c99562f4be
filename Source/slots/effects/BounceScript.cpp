#include "slots/effects/BounceScript.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT_WITH_METHODS(BounceScript, Component, (), (Bounce, reset))

void BounceScript::Bounce(int32_t newLayer, float scale, Vec3 offset, float shownTime) {
    const TimeSpan now = GetWorld().GameTime.Elapsed();
    if (_original && now - _lastBounce <= TimeSpan::FromSeconds(0.5)) return;
    reset();
    _lastBounce = now;
    SceneObject& object = Owner();
    _original = {LocalPosition(object), object.Place.scale, object.Layer};
    SetLayer(object, newLayer);
    SetLocalPosition(object, _original->position + offset);
    _bouncing = StartRoutine(CoBounce(scale, shownTime));
}

Routine BounceScript::CoBounce(float scale, float shownTime) {
    static constexpr float cGrowSeconds = 0.2f;
    const Vec2 originalScale = _original->scale;
    co_await TweenLocalScale(Owner(), cGrowSeconds, originalScale, originalScale * scale, SlotEaseType::Linear);
    co_await TweenLocalScale(Owner(), cGrowSeconds, originalScale * scale, originalScale, SlotEaseType::Linear);
    co_await TimeSpan::FromSeconds(shownTime);
    reset();
}

void BounceScript::reset() {
    const auto original = std::exchange(_original, std::nullopt);
    if (!original) return;
    StopRoutine(_bouncing);
    SetLayer(Owner(), original->layer);
    SetLocalPosition(Owner(), original->position);
    Owner().Place.scale = original->scale;
}

} // namespace ZodaDerira2
