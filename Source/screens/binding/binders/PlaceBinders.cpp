#include "screens/binding/binders/PlaceBinders.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Brackwen::Client {

QZ_COMPONENT(AnchorBinder, SmartBinder<FloatModel>, ModifyX, ModifyY, Inverse)
void RectTransformBinder::Describe(DescriptionOf<RectTransformBinder>& type) {
    type.Base<SmartBinder<Vector3Model>>();
    type.Field("_myRectTransform", &RectTransformBinder::_myRectTransform);
}
QZ_COMPONENT(AnchorPositionRectTransformBinder, RectTransformBinder)
QZ_COMPONENT(RectTransformSizeBinder, RectTransformBinder)
QZ_COMPONENT(ScaleBinder, RectTransformBinder)
QZ_COMPONENT(SpacingVerticalLayoutGroupBinder, SmartBinder<FloatModel>, _MyVerticalLayoutGroup)
QZ_COMPONENT(BringToFrontBinder, FlagBinder)
QZ_COMPONENT(ChangeScaleBinder, FlagBinder, TargetTransform, NormalScale, TargetScale, TweenToScale, Duration, EaseType)
QZ_COMPONENT(LogicalPositionBinder, FlagBinder, Operation, ComparisonValue, PositionIfTrue, TweenToPosition, Duration,
             EaseType)
QZ_COMPONENT(OnScreenKeyboardBinder, FlagBinder, Operation, ComparisonValue)

void AnchorBinder::Apply() {
    const float value = Inverse ? 1 - DataContext()->Value() : DataContext()->Value();
    for (Vec2* anchor : {&Owner().Place.anchorMin, &Owner().Place.anchorMax}) {
        if (ModifyX) anchor->x = value;
        if (ModifyY) anchor->y = value;
    }
}

static void LogNoTarget(std::string_view channel) {
    QzLogger::LogError(channel, "A {0} does not have its target set", channel);
}

void RectTransformBinder::SetPlacement(Vec2 Placement::*field, std::string_view channel) const {
    if (!_myRectTransform) return LogNoTarget(channel);
    const Vector3<float> vector = DataContext()->Value();
    _myRectTransform->Place.*field = {vector.x, vector.y};
}

void SpacingVerticalLayoutGroupBinder::Apply() {
    if (!_MyVerticalLayoutGroup) return LogNoTarget("SpacingVerticalLayoutGroupBinder");
    _MyVerticalLayoutGroup->_spacing = DataContext()->Value();
}

void BringToFrontBinder::Apply() {
    if (IsTrue()) Owner().SetParent(Owner().Parent());
}

void ChangeScaleBinder::Apply() {
    if (!TargetTransform) {
        QzLogger::LogWarning("ChangeScaleBinder",
                             "Attempting to use a ChangeScaleBinder on a null TargetTransform. {0}", Owner().Name);
        return;
    }
    const Vec2 scale = IsTrue() ? TargetScale : NormalScale;
    Tweens& tweens = GetWorld().Animations;
    tweens.Complete(_runningTweener);
    if (!TweenToScale) {
        TargetTransform->Place.scale = scale;
        return;
    }
    Tween grow = Toward(*TargetTransform, &Placement::scale, scale, Duration);
    grow.ease = EaseType;
    grow.isUnscaled = true;
    _runningTweener = tweens.Start(grow);
}

void LogicalPositionBinder::Apply() {
    Vec2& place = Owner().Place.position;
    if (!_originPosition) _originPosition = place;
    const Vec2 position = IsTrue() ? PositionIfTrue : *_originPosition;
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_runningSequence);
    if (!TweenToPosition) {
        place = position;
        return;
    }
    Tween move = Toward(Owner(), &Placement::position, position, Duration);
    move.ease = EaseType;
    move.isUnscaled = true;
    _runningSequence = tweens.Start(move);
}

void OnScreenKeyboardBinder::Apply() {
    if (!_original) {
        LayOutNow(Owner());
        _original = {OffsetsOf(Owner().Place).low, AreaInParent(Owner()).size.y};
    }
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_delayedReset); // the player may be typing again
    if (IsTrue()) {
        const auto& screen = Screen::Of(*this);
        const float keyboardFraction = screen.KeyboardHeight / screen.Size.y;
        return SetOffsetMin({_original->offsetMin.x, _original->height * keyboardFraction});
    }
    // The keyboard takes a moment to close.
    _delayedReset = tweens.CallLater(this, 0.5f, [this] { SetOffsetMin(_original->offsetMin); });
}

void OnScreenKeyboardBinder::SetOffsetMin(Vec2 offset) const {
    Placement& place = Owner().Place;
    SetOffsets(place, {offset, OffsetsOf(place).high});
}

} // namespace Brackwen::Client
