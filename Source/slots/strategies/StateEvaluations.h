#pragma once
// Ask in a sequence whether something holds, and change the state if it does.
//
//     "wait FreeSpins Evaluate OnFreeSpin"          CHANGE_STATE with "OnFreeSpin" while free spins are left
//
// To add another one, write a class with its own IsTrue().
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AStateEvaluation : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AStateEvaluation>& type);
    Routine Evaluate(Words words);
    Routine CleanUp() { co_await NextFrame(); }

protected:
    virtual bool IsTrue() = 0;
    virtual void TakeWords(const Words& words); // those that are missing stay as they were
    Routine ChangeStateIf(bool isTrue);

    std::string StateTo, TriggerObject;
};

class FreeSpinStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<FreeSpinStateEvaluation>& type);
    bool IsTrue() override { return Values().Get<int32_t>("FreeSpinsRemaining") > 0; }
};

class AutoSpinStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<AutoSpinStateEvaluation>& type);
    bool IsTrue() override { return Values().Get<int32_t>("AutoSpinsRemaining") > 0; }
};

// Whether reels may be locked in this outcome.
class PossibleColumnLockStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<PossibleColumnLockStateEvaluation>& type);
    bool IsTrue() override;
};

// "wait Wild Evaluate OnWild Expanding"      whether the outcome reveals a wild symbol with that name
class RevealOutcomeStateEvaluation : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<RevealOutcomeStateEvaluation>& type);
    bool IsTrue() override;

protected:
    void TakeWords(const Words& words) override;
    std::string AuxObject;
};

// "wait Overlay Evaluate OnSticky StickySymbolOverlay"     whether there are any; or ExpandingSymbolOverlay
// "wait Overlay CheckState OnSticky StickySymbolOverlay"   whether the outcome could have had some
class OverlayStateEvaluation final : public RevealOutcomeStateEvaluation {
public:
    static void Describe(DescriptionOf<OverlayStateEvaluation>& type);
    bool IsTrue() override { return CountOverlays().value_or(0) > 0; }

private:
    Routine CheckState(Words words);
    std::optional<size_t> CountOverlays() const; // the count for AuxObject; empty without such a name or reply
};

} // namespace ZodaDerira2::Strategies
