#pragma once
// Strategies that change the state if a condition is true.
//
//     "wait FreeSpins Evaluate OnFreeSpin"          sends CHANGE_STATE with "OnFreeSpin" if free spins are left
//
// To add a condition, derive a class that overrides EvaluateInternal(). Scripts can call it, too.
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class AStateEvaluation : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AStateEvaluation>& type);
    Routine Evaluate(Words words);
    Routine CleanUp() { co_await NextFrame(); }

protected:
    virtual bool EvaluateInternal() = 0;        // returns whether the condition is met
    virtual void ReadWords(const Words& words); // omitted words keep their previous values
    Routine ChangeStateIf(bool isTrue);

    std::string StateTo, TriggerObject;
};

class FreeSpinStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<FreeSpinStateEvaluation>& type);
    bool EvaluateInternal() override { return Values().Get<int32_t>("FreeSpinsRemaining") > 0; }
};

class AutoSpinStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<AutoSpinStateEvaluation>& type);
    bool EvaluateInternal() override { return Values().Get<int32_t>("AutoSpinsRemaining") > 0; }
};

// Changes the state if the outcome locks any reels.
class PossibleColumnLockStateEvaluation final : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<PossibleColumnLockStateEvaluation>& type);
    bool EvaluateInternal() override;
};

// "wait Wild Evaluate OnWild Expanding"      changes the state if the outcome reveals the symbol "Expanding"
class RevealOutcomeStateEvaluation : public AStateEvaluation {
public:
    static void Describe(DescriptionOf<RevealOutcomeStateEvaluation>& type);
    bool EvaluateInternal() override;

protected:
    void ReadWords(const Words& words) override;
    std::string AuxObject;
};

// "wait Overlay Evaluate OnSticky StickySymbolOverlay"     changes the state if the outcome has sticky symbols
// "wait Overlay CheckState OnSticky StickySymbolOverlay"   changes the state if there is overlay data, even if empty
//
// The other kind of overlay is ExpandingSymbolOverlay.
class OverlayStateEvaluation final : public RevealOutcomeStateEvaluation {
public:
    static void Describe(DescriptionOf<OverlayStateEvaluation>& type);
    bool EvaluateInternal() override { return CountOverlays().value_or(0) > 0; }

private:
    Routine CheckState(Words words);
    std::optional<size_t> CountOverlays() const; // nullopt if AuxObject is unknown or there is no data
};

} // namespace ZodaDerira2::Strategies
