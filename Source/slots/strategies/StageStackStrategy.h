#pragma once
// A stack of stages, with which the machine can return to an earlier stage. The stack is kept when the stage changes.
//
//     "call Stages PushStage BaseGame", …, "wait Stages PopStage"             returns without a transition
//                                          "wait Stages SendStageTransition FadeOut true"     with a transition
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class StageStackStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<StageStackStrategy>& type);

private:
    Routine Init() { co_await NextFrame(); }
    Routine Clear();
    Routine PushStage(Words words);
    Routine PopStage();
    Routine SendStageTransition(Words words);

    std::optional<std::string> Pop(); // returns nullopt if the stack is empty
};

} // namespace ZodaDerira2::Strategies
