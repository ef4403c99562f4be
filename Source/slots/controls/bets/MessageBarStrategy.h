#pragma once
// The message bar above the bet. It greets the player, announces wins, and cycles through marketing messages while the
// machine is idle.
//
//     "Bar": {"Type": "MessageBarStrategy", "Strategies": {"BetsicleAdapter": "Bet"},
//             "MetaData": {"PromptText": "Spin to win!", "MarketingMessagesText": ["Gold doubles!", "Play <TotalPaylines> lines"]}}
//     "call Bar ShowGoodLuckMessage", "call Bar ShowMessage Pick a chest", "call Bar StartCyclingMarketingMessages"
//
//     MessageBar->ShowPaylineWinMessage(5000, "3", 1250);            // "Line 3 Pays: 1,250", "Total Win: 5,000"
//     Bar:ShowPaylineWinMessage(5000, "3", 1250)                     -- the same in scripts
//
// The texts may contain placeholders in angle brackets.
#include "core/localization/Translated.h"
#include "slots/controls/bets/UIBetsicleAdapterStrategy.h"

namespace ZodaDerira2::Strategies {

class MessageBarStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<MessageBarStrategy>& type);

    // The text stays until it is replaced. `seconds` is ignored.
    void ShowMessageText(std::string text, float seconds = 0);
    void ShowPromptMessage() { ShowMessageText(PromptText); }
    void ShowTotalWinMessage(int64_t totalPayout);
    void ShowPaylineWinMessage(int64_t totalPayout, const std::string& line, int64_t linePayout);
    void ShowScatterPayWinMessage(int64_t totalPayout, int64_t win);
    void ShowWaysWinMessage(int64_t totalPayout, int64_t win);
    void HidePaylineWinMessage();

    // Does nothing if the last spin won, or if there are no messages.
    void StartCyclingMarketingMessages();
    void ForceStartCyclingMarketingMessages();
    void StopCyclingMarketingMessages();

private:
    void ShowMessage(const Words& words);
    void HideMessage(); // only locks the bet control; the text stays visible
    void ShowGoodLuckMessage() { ShowMessageText(GoodLuckText); }
    void ClearMarketingMessagesList();
    void AddMarketingMessage(const Words& words) { MarketingMessagesText.push_back(Join(words, " ")); }
    Routine CycleMarketingMessages();
    void ShowWin(std::string text, int64_t totalPayout);

    Handle<UIBetsicleAdapterStrategy> BetsicleAdapter;
    std::string GoodLuckText = Translatable("Good Luck..."), PromptText,
                TotalWinText = Translatable("Total Win: <total>"),
                PaylineWinText = Translatable("Line <line> Pays: <pay>"),
                ScatterWinText = Translatable("Scatter Win: <win>"), WaysWinText = Translatable("Ways Win: <win>");
    Words MarketingMessagesText;
    float MarketingMessageDuration = 15;

    size_t _nextMessage = 0;
    RoutineId _cycle;
};

} // namespace ZodaDerira2::Strategies
