#pragma once
// Strategies that change the state if a condition is true.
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
    virtual void TakeWords(const Words& words); // missing words keep their last values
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

// "wait Overlay Evaluate OnSticky StickySymbolOverlay"     whether the outcome has any; also for ExpandingSymbolOverlay
// "wait Overlay CheckState OnSticky StickySymbolOverlay"   whether the reply has overlay data, even if it names none
class OverlayStateEvaluation final : public RevealOutcomeStateEvaluation {
public:
    static void Describe(DescriptionOf<OverlayStateEvaluation>& type);
    bool IsTrue() override { return CountOverlays().value_or(0) > 0; }

private:
    Routine CheckState(Words words);
    std::optional<size_t> CountOverlays() const; // of the kind AuxObject; empty if the kind or the data is missing
};

} // namespace ZodaDerira2::Strategies
