#include "slots/bonus/picks/PickButtonStrategy.h"

namespace ZodaDerira2::Strategies {

void PickButtonStrategy::Describe(DescriptionOf<PickButtonStrategy>& type) {
    using Self = PickButtonStrategy;
    type.Base<AViewStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ButtonObject, SlotSymbol)
    type.Property("Picked", &Self::IsPicked);
    QZ_EACH(QZ_STRATEGY_METHOD, Enable, Disable)
}

void PickButtonStrategy::Init(const Handler& onPressed) {
    auto* button = ButtonObject->Get<BaseButton>();
    ButtonComponent = button ? button : &ButtonObject->Add<BaseButton>();
    ButtonComponent->ButtonPressedEvent.Remove(_onPressed); // may have been added by an earlier Init
    ButtonComponent->ButtonPressedEvent.Add(_onPressed = onPressed);
    Enable();
    if (SlotSymbol) SlotSymbol->Init(nullptr);
}

void PickButtonStrategy::Destroyed() {
    if (ButtonComponent) ButtonComponent->ButtonPressedEvent.Remove(_onPressed);
}

void PickButtonStrategy::SetEnabled(bool isEnabled) {
    if (ButtonComponent) ButtonComponent->SetButtonEnabled(isEnabled);
}

} // namespace ZodaDerira2::Strategies
