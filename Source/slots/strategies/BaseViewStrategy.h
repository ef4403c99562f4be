#pragma once
// What every strategy can do in a sequence: wait, change the state or the stage, send events.
//
//     "wait Reels Wait 0.5", "wait Reels SendStateTransition OnSpin", "wait Reels SendStageTransition Bonus FadeOut true"
//     "call Reels EvaluateTrigger Bonus BonusWon"           to the state Bonus if that trigger is set
//     "call Reels DispatchEvent LampsOn null BonusWon"      event, data, trigger without which it isn't sent
//     "call Reels DispatchSymbolEvent Landed 1,2"           with numbers as data
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class BaseViewStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<BaseViewStrategy>& type);

    Routine InitializationComplete(); // the machine may be shown
    Routine Wait(Words words);        // a tenth of a second without a word
    Routine WaitRealTime(Words words);
    virtual Routine SendStateTransition(Words words);
    Routine SendStageTransition(Words words);
    void EvaluateTrigger(const Words& words);
    void EvaluateTriggerList(const Words& words);
    void DispatchNamedEvent(const Words& words);
    void DispatchSymbolEvent(const Words& words);
    void ShowHud() { DispatchEvent("ShowHudElementAtomic"); }
    void HideHud() { DispatchEvent("HideHudElements", Words()); }
    Routine WaitForDialogs(); // of the host

private:
    bool IsTriggeredAt(const Words& words, size_t at) const; // or no trigger is named there
};

} // namespace ZodaDerira2::Strategies
