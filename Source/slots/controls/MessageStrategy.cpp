#include "slots/controls/MessageStrategy.h"

#include "core/localization/LocalizedString.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AMessageStrategy, AViewStrategy, (), (Init, ShowMessage, HideMessage))
QZ_STRATEGY(MessageStrategy, AMessageStrategy, (MessageObject, MessageText, TextComponent),
            (SetTextMesh, GetTextComponent))
QZ_STRATEGY(PlayerInactiveMessageStrategy, MessageStrategy,
            (InitialWaitPeriodForPlayerActivity, WaitPeriodAfterActivity), (WaitUntilPlayerIsInactive, PlayerIsActive))

void MessageStrategy::SetTextMesh() {
    if (MessageObject) TextComponent = MessageObject->GetBelow<Label>();
}

Routine MessageStrategy::Init() {
    SetTextMesh();
    co_await NextFrame();
}

Routine MessageStrategy::ShowText(std::string text) {
    if (!TextComponent) co_return;
    TextComponent->_text = Translated(text);
    TextComponent->Owner().SetActive(true);
    co_await NextFrame();
}

Routine MessageStrategy::HideMessage() {
    if (!TextComponent) co_return;
    TextComponent->Owner().SetActive(false);
    co_await NextFrame();
}

Routine PlayerInactiveMessageStrategy::WaitingUntilInactive(float seconds) {
    co_await TimeSpan::FromSeconds(seconds);
    co_await ShowMessage();
}

void PlayerInactiveMessageStrategy::RestartWaiting(float seconds) {
    StopRoutine(_waiting);
    _waiting = StartRoutine(WaitingUntilInactive(seconds));
}

Routine PlayerInactiveMessageStrategy::PlayerIsActive() {
    StopRoutine(_waiting);
    co_await HideMessage();
    RestartWaiting(WaitPeriodAfterActivity);
}

} // namespace ZodaDerira2::Strategies
