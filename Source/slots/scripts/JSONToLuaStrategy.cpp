#include "slots/scripts/JSONToLuaStrategy.h"

#include "slots/scripts/LuaGameScriptsManager.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(JSONToLuaStrategy, AViewStrategy, (ScriptName), (YieldFunc))

Routine JSONToLuaStrategy::YieldFunc(Words words) {
    if (const auto script = Game().Service<LuaGameScriptsManager>().GetScript(ScriptName))
        co_await script->Run(Word(words, 0));
    else
        co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
