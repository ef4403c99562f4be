#include "slots/effects/DooberToTargetEffect.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_ENUMERATION(DooberToTargetEffect::Target, Target1, Target2, Target3)
QZ_ENUMERATION(DooberToTargetEffect::DooberEase, Linear, Exponential, EaseIn, EaseOut, EaseInOut, EaseInOutSmoother)
QZ_COMPONENT(DooberToTargetEffect, Component, doober, target1, target2, target3, target, isEnabled, startingEffect,
             attachedEffect, endingEffect, ease, modifyScale, disableDooberOnEnd, startDelay, dooberDuration,
             destroyDelay)

static float Eased(DooberToTargetEffect::DooberEase ease, float t) {
    constexpr float cQuarter = std::numbers::pi_v<float> / 2;
    using enum DooberToTargetEffect::DooberEase;
    switch (ease) {
    case Exponential: return t * t;
    case EaseIn: return 1 - std::cos(t * cQuarter);
    case EaseOut: return std::sin(t * cQuarter);
    case EaseInOut: return t * t * (3 - 2 * t);
    case EaseInOutSmoother: return t * t * t * ((6 * t - 15) * t + 10);
    default: return t;
    }
}

void DooberToTargetEffect::Update() {
    if (!isEnabled || _hasArrived || !std::exchange(_isReady, false)) return;
    StartRoutine(Fly());
}

void DooberToTargetEffect::Disabled() {
    const auto parent = std::exchange(_parent, {});
    if (parent && doober) doober->SetParent(parent.Get(), SIZE_MAX, Keep::WorldPlace);
}

Ref<SceneObject> DooberToTargetEffect::ShowEffect(const Ref<SceneObject>& effect, const char* name, Vec3 place) const {
    if (!effect) return {};
    const Ref<SceneObject> shown = effect->Instantiate(SlotGame::Of(Owner()).View.Get());
    shown->Name = name;
    shown->SetWorldPosition(place);
    shown->SetActive(true); // the template may be inactive
    const Handle<SceneObject> handle = shown.Get();
    GetWorld().Animations.CallLater(handle.Get(), destroyDelay, [handle] { handle->GetWorld()->Destroy(*handle); });
    return shown;
}

Routine DooberToTargetEffect::Fly() {
    const Handle<SceneObject> to = std::array{target1, target2, target3}.at(static_cast<size_t>(target));
    if (!doober || !to) co_return;
    const Vec3 start = doober->WorldPosition(), end = to->WorldPosition();
    const Vec2 startScale = doober->Place.scale, endScale = to->Place.scale;
    if (start == end) co_return;
    if (attachedEffect && !_attached) {
        _attached = attachedEffect->Instantiate(doober.Get()).Get();
        _attached->Name = "Effect Attached";
        SetLocalPosition(*_attached, {});
    }
    if (_attached) _attached->SetActive(true);
    co_await TimeSpan::FromSeconds(startDelay);
    if (!doober) co_return;

    ShowEffect(startingEffect, "Start Effect", start);
    _parent = doober->Parent();
    doober->SetParent(SlotGame::Of(Owner()).View.Get(), SIZE_MAX, Keep::WorldPlace);
    for (float passed = 0; doober && passed < dooberDuration; passed += GetWorld().FrameSeconds()) {
        const float t = passed / dooberDuration;
        doober->SetWorldPosition(Lerp(start, end, t));
        if (modifyScale) doober->Place.scale = Lerp(startScale, endScale, Eased(ease, t));
        co_await NextFrame();
    }
    _hasArrived = true;
    ShowEffect(endingEffect, "End Effect", end);
    if (!doober) co_return;
    doober->SetWorldPosition(end);
    if (disableDooberOnEnd) doober->SetActive(false);
    Disabled();
}

} // namespace ZodaDerira2
