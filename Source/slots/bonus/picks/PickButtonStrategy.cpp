#include "slots/bonus/picks/PickButtonStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PickButtonStrategy, AViewStrategy, (ButtonObject, SlotSymbol), ())

void PickButtonStrategy::Init(const Handler& onPressed) {
    auto* button = ButtonObject->Get<BaseButton>();
    ButtonComponent = button ? button : &ButtonObject->Add<BaseButton>();
    ButtonComponent->ButtonPressedEvent.Remove(onPressed);
    ButtonComponent->ButtonPressedEvent.Add(_onPressed = onPressed);
    SetEnabled(true);
    if (SlotSymbol) SlotSymbol->Init(nullptr);
}

void PickButtonStrategy::Destroyed() {
    if (ButtonComponent) ButtonComponent->ButtonPressedEvent.Remove(_onPressed);
}

void PickButtonStrategy::SetEnabled(bool isEnabled) {
    if (ButtonComponent) ButtonComponent->SetButtonEnabled(isEnabled);
}

} // namespace ZodaDerira2::Strategies
