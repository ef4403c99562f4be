#pragma once
// Remembers stages, so that the game can return to the one from which it came. The stack outlives the stages.
//
//     "call Stages PushStage BaseGame", …, "wait Stages PopStage"             back, without a transition
//                                          "wait Stages SendStageTransition FadeOut true"     with one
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

    std::optional<std::string> Pop(); // nullopt if the stack is empty
};

} // namespace ZodaDerira2::Strategies
