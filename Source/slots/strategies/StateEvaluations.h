#pragma once
// Ask in a sequence whether something holds, and change the state if it does.
//
//     "wait FreeSpins Evaluate OnFreeSpin"          CHANGE_STATE with "OnFreeSpin" while free spins are left
//
// Another one is a class with its own IsTrue().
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

} // namespace ZodaDerira2::Strategies
