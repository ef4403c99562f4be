#pragma once
// Lets sequences in the configuration run functions of a script.
//
//     "Script": {"Type": "JSONToLuaStrategy"}
//     "wait Script YieldFunc Intro"                          waits until the function `Intro` has returned
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class JSONToLuaStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<JSONToLuaStrategy>& type);

private:
    Routine YieldFunc(Words words);
    std::string ScriptName = "gamescript";
};

} // namespace ZodaDerira2::Strategies
