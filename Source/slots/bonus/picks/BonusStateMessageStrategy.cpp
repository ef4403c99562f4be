#include "slots/bonus/picks/BonusStateMessageStrategy.h"

#include "core/localization/LocalizedString.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BonusStateMessageStrategy, AViewStrategy, (BetsicleAdapter, MessageText, MarketingMessagesText, ShowLength),
            (Init, ShowMessage, ShowMarketingMessages, HideMessage))

void BonusStateMessageStrategy::ShowMessage() {
    if (!BetsicleAdapter || MessageText.empty()) return;
    BetsicleAdapter->HalfHide();
    QzLogger::LogNormal("Slots", "BonusStateMessageStrategy showMessage ------> {0}", MessageText);
    BetsicleAdapter->SetMainMessage(Translated(MessageText), 0, true);
}

void BonusStateMessageStrategy::ShowMarketingMessages() {
    if (_isStopped || !BetsicleAdapter || MarketingMessagesText.empty()) return;
    StopRoutine(_cycling);
    _cycling = StartRoutine(CycleMessages());
}

Routine BonusStateMessageStrategy::CycleMessages() {
    for (size_t next = 0; !MarketingMessagesText.empty(); ++next) { // a script may change the list in the meantime
        MessageText = MarketingMessagesText[next % MarketingMessagesText.size()];
        ShowMessage();
        co_await TimeSpan::FromSeconds(ShowLength);
    }
}

void BonusStateMessageStrategy::HideMessage() {
    if (!BetsicleAdapter) return;
    _isStopped = true;
    StopRoutine(_cycling);
    BetsicleAdapter->Lock();
}

} // namespace ZodaDerira2::Strategies
