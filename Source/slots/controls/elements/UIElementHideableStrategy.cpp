#include "slots/controls/elements/UIElementHideableStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(UIElementHideableStrategy, AViewStrategy,
            (UIElement, StartPosition, EndPosition, ShowDuration, ShowEaseType, HideDuration, HideEaseType,
             UIToggleButton, FlipImage),
            (Init, Show, Hide, ToggleHidden, ForceStartingPosition, Lock, UnLock), "MessageBarStrategies",
            "ButtonSelectSoundName", "ButtonSelectionErrorSoundName")

Routine UIElementHideableStrategy::Init() {
    if (UIToggleButton) {
        auto* button = UIToggleButton->Get<BaseButton>();
        if (!button) button = &UIToggleButton->Add<BaseButton>();
        button->ButtonPressedEvent.Remove(_onToggle); // an earlier Init() may have added it
        button->ButtonPressedEvent.Add(_onToggle);
    }
    ForceStartingPosition();
    co_await NextFrame();
}

void UIElementHideableStrategy::ForceStartingPosition() {
    _isHidden = true;
    StopRoutine(_sliding);
    if (UIElement) SetLocalPosition(*UIElement, StartPosition);
    FlipTo(180);
}

Routine UIElementHideableStrategy::Show() {
    if (_isHidden && !_isLocked) co_await SlideTo(false);
}
Routine UIElementHideableStrategy::Hide() {
    if (!_isHidden && !_isLocked) co_await SlideTo(true);
}
Routine UIElementHideableStrategy::ToggleHidden() {
    if (!_isLocked) co_await (_isHidden ? Show() : Hide());
}

// If another slide interrupts this one, the caller continues immediately.
Routine UIElementHideableStrategy::SlideTo(bool isHidden) {
    _isHidden = isHidden;
    const std::string& ease = isHidden ? HideEaseType : ShowEaseType;
    const auto curve = TryParseEase(ease);
    if (!curve)
        QzLogger::LogNormal("Slots", "UIElementHideableStrategy - easeType: [{0}] Not Defined in SlotEaseType", ease);
    FlipTo(isHidden ? 180 : 0);
    StopRoutine(_sliding);
    _sliding =
        StartRoutine(TweenLocalPosition(*UIElement, isHidden ? HideDuration : ShowDuration, LocalPosition(*UIElement),
                                        isHidden ? StartPosition : EndPosition, curve.value_or(SlotEaseType::Linear)));
    co_await Game().WhenEnded(_sliding);
}

void UIElementHideableStrategy::FlipTo(float degrees) {
    if (FlipImage) GetWorld().Animations.Start(Toward(*FlipImage, &Placement::turn, {0, 0, degrees}, 0.1f));
}

Routine UIElementHideableStrategy::Lock() {
    _isLocked = true;
    co_await NextFrame();
}
Routine UIElementHideableStrategy::UnLock() {
    _isLocked = false;
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
