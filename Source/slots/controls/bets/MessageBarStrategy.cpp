#include "slots/controls/bets/MessageBarStrategy.h"

#include "slots/scene/NumberTexts.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(MessageBarStrategy, AViewStrategy,
            (BetsicleAdapter, GoodLuckText, PromptText, TotalWinText, PaylineWinText, ScatterWinText, WaysWinText,
             MarketingMessagesText, MarketingMessageDuration),
            (ShowMessage, HideMessage, ShowGoodLuckMessage, ShowPromptMessage, HidePaylineWinMessage,
             StartCyclingMarketingMessages, ForceStartCyclingMarketingMessages, StopCyclingMarketingMessages,
             ClearMarketingMessagesList, AddMarketingMessage, ShowMessageText, ShowTotalWinMessage,
             ShowPaylineWinMessage, ShowScatterPayWinMessage, ShowWaysWinMessage),
            "MessageBarObject", "PaylineWinTextObject", "TotalWinTextObject")

void MessageBarStrategy::ShowMessageText(std::string text, float) {
    static constexpr int32_t cUsualLines = 100; // used if NumberOfPaylines isn't configured
    const int32_t configured = Game().Configuration.GameData.NumberOfPaylines;
    const std::string lines = std::to_string(configured > 0 ? configured : cUsualLines);
    if (BetsicleAdapter) BetsicleAdapter->SetMainMessage(Replace(Translated(text), "<TotalPaylines>", lines));
}

void MessageBarStrategy::ShowMessage(const Words& words) {
    const std::string text = Join(words, " ");
    if (!text.empty()) ShowMessageText(text);
}

void MessageBarStrategy::HideMessage() {
    if (BetsicleAdapter) BetsicleAdapter->Lock();
}

void MessageBarStrategy::ShowTotalWinMessage(int64_t totalPayout) {
    ShowMessageText(Replace(Translated(TotalWinText), "<total>", FormatNumber(totalPayout)));
}

void MessageBarStrategy::ShowWin(std::string text, int64_t totalPayout) {
    if (BetsicleAdapter)
        BetsicleAdapter->SetPaylineWinText(text,
                                           Replace(Translated(TotalWinText), "<total>", FormatNumber(totalPayout)));
}
void MessageBarStrategy::ShowPaylineWinMessage(int64_t totalPayout, const std::string& line, int64_t linePayout) {
    ShowWin(Replace(Replace(Translated(PaylineWinText), "<line>", line), "<pay>", FormatNumber(linePayout)),
            totalPayout);
}
void MessageBarStrategy::ShowScatterPayWinMessage(int64_t totalPayout, int64_t win) {
    ShowWin(Replace(Translated(ScatterWinText), "<win>", FormatNumber(win)), totalPayout);
}
void MessageBarStrategy::ShowWaysWinMessage(int64_t totalPayout, int64_t win) {
    ShowWin(Replace(Translated(WaysWinText), "<win>", FormatNumber(win)), totalPayout);
}
void MessageBarStrategy::HidePaylineWinMessage() {
    if (BetsicleAdapter) BetsicleAdapter->SetPaylineWinText("", "");
}

void MessageBarStrategy::StartCyclingMarketingMessages() {
    if (!MarketingMessagesText.empty() && Values().Get<int64_t>("TotalPayout") < 1)
        ForceStartCyclingMarketingMessages();
}
void MessageBarStrategy::ForceStartCyclingMarketingMessages() {
    if (!GetWorld().Routines.IsRunning(_cycle)) _cycle = StartRoutine(CycleMarketingMessages());
}
void MessageBarStrategy::StopCyclingMarketingMessages() { StopRoutine(_cycle); }

// MarketingMessagesText may change, or become empty, while this routine runs.
Routine MessageBarStrategy::CycleMarketingMessages() {
    while (true) {
        if (!MarketingMessagesText.empty()) {
            ShowMessageText(MarketingMessagesText[_nextMessage % MarketingMessagesText.size()]);
            _nextMessage = (_nextMessage + 1) % MarketingMessagesText.size();
        }
        co_await TimeSpan::FromSeconds(MarketingMessageDuration);
    }
}

void MessageBarStrategy::ClearMarketingMessagesList() {
    MarketingMessagesText.clear();
    _nextMessage = 0;
}

} // namespace ZodaDerira2::Strategies
