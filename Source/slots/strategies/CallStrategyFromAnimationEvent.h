#pragma once
// Lets the clips of an object's Animator call methods of the stage's strategies, as sequences do.
//
//     "calls": [[0.5, "StrategyFromAnimationEvent", ["Lamps|Flash|true|0|0.2"]]]
//
// Calls to strategies or methods that don't exist are ignored, because several stages may use the same art.
#include "slots/Names.h"

namespace ZodaDerira2 {

class CallStrategyFromAnimationEvent final : public Component {
public:
    static void Describe(DescriptionOf<CallStrategyFromAnimationEvent>& type);

private:
    void Call(const std::string& line);
};

} // namespace ZodaDerira2
