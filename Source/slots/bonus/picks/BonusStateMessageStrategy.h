#pragma once
// Shows messages in the bet control's message bar during a bonus, while other messages are ignored.
//
//     "Talk": {"Type": "BonusStateMessageStrategy", "Strategies": {"BetsicleAdapter": "Bet"},
//              "MetaData": {"MarketingMessagesText": ["Pick a chest!", "One hides free spins!"]}}
//     "call Talk Init", "call Talk ShowMarketingMessages"      cycles through the messages
//     "call Talk HideMessage"                                  stops the messages and locks the bet control
#include "slots/controls/bets/UIBetsicleAdapterStrategy.h"

namespace ZodaDerira2::Strategies {

class BonusStateMessageStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BonusStateMessageStrategy>& type);

private:
    void Init() { _isStopped = false; }
    void ShowMessage();
    void ShowMarketingMessages();
    void HideMessage();
    Routine CycleMessages();

    Handle<UIBetsicleAdapterStrategy> BetsicleAdapter;
    std::string MessageText; // the message that ShowMessage shows
    Words MarketingMessagesText;
    float ShowLength = 2.5f;

    bool _isStopped = false; // if true, ShowMarketingMessages does nothing until the next Init
    RoutineId _cycling;
};

} // namespace ZodaDerira2::Strategies
