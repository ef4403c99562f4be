#include "slots/controls/elements/UIElementButtonStrategy.h"

namespace ZodaDerira2::Strategies {

void UIElementBaseButtonStrategy::Describe(DescriptionOf<UIElementBaseButtonStrategy>& type) {
    using Self = UIElementBaseButtonStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, UIElement, ButtonComponent, ButtonLockObject, ButtonSelectSoundName,
            ButtonSelectionErrorSoundName)
    QZ_EACH(QZ_STRATEGY_METHOD, Init)
    DescribeMethod<&Self::SetEnable>(type, "setEnable");
    type.Property("IsLocked", &Self::IsLocked, &Self::SetLocked);
    type.Mark(IgnoredKeys{{"MessageBarStrategies"}});
}
QZ_STRATEGY(UIElementButtonStrategy, UIElementBaseButtonStrategy, (ButtonFillObject), ())

Routine UIElementBaseButtonStrategy::Init() {
    if (!ButtonComponent) {
        ButtonComponent = UIElement->Get<BaseButton>();
        if (!ButtonComponent) ButtonComponent = &UIElement->Add<BaseButton>();
    }
    ButtonComponent->ButtonPressedEvent.Remove(_onPressed); // an earlier Init() may have added it
    ButtonComponent->ButtonPressedEvent.Add(_onPressed);
    SetLocked(false);
    FindFill();
    co_await NextFrame();
}

void UIElementBaseButtonStrategy::SetLocked(bool isLocked) {
    _isLocked = isLocked;
    if (ButtonLockObject) ButtonLockObject->SetActive(isLocked);
    if (ButtonComponent) ShowLock();
}

void UIElementBaseButtonStrategy::HandlePressedEvent(Ref<BaseButton>) {
    const auto& handler = _isLocked ? OnLockedPressed : OnPressed;
    const std::string sound = _isLocked ? ButtonSelectionErrorSoundName : ButtonSelectSoundName;
    if (handler) handler();
    PlaySound(sound);
}

void UIElementButtonStrategy::ShowLock() {
    static constexpr Color cGray{0.5f, 0.5f, 0.5f, 1}, cBlue{68 / 255.0f, 182 / 255.0f, 207 / 255.0f, 1};
    auto* const fill = ButtonFillObject ? ButtonFillObject->Get<Graphic>() : nullptr;
    if (fill) fill->_color = IsLocked() ? cGray : cBlue;
}

void UIElementButtonStrategy::FindFill() {
    const auto* named = !ButtonFillObject && UIElement ? UIElement->Get<ButtonFillComponent>() : nullptr;
    if (named && named->ButtonFillObject) ButtonFillObject = &named->ButtonFillObject->Owner();
}

} // namespace ZodaDerira2::Strategies
