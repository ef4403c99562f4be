// Measures the evaluation of `coins + hp * 3 > 100` for an object, compared with the same function in Lua 5.4.
// Compilation isn't included.
#include "expressions/ExpressionTypes.h"
#include "expressions/grammar/GrammarSyntaxParser.h"
#include "expressions/members/InspectionTableRegistry.h"
#include "runtime/types/Describe.h"

#include <benchmark/benchmark.h>
#include <lua.hpp>

using namespace Qz;
using namespace Qz::Express;

namespace {

struct IPlayer {
    virtual ~IPlayer() = default;
    virtual int32_t Coins() const = 0;
    virtual int32_t Hp() const = 0;
    static void Describe(DescriptionOf<IPlayer>& type) {
        type.Property("Coins", &IPlayer::Coins);
        type.Property("Hp", &IPlayer::Hp);
    }
};

class Player : public Object, public IPlayer {
public:
    int32_t Coins() const override { return coins; }
    int32_t Hp() const override { return hp; }
    static void Describe(DescriptionOf<Player>& type) {
        type.Implements<IPlayer>();
        type.Field("coins", &Player::coins);
        type.Field("hp", &Player::hp);
    }
    int32_t coins = 90;
    int32_t hp = 5;
};

template<class Context> void EvaluateExpression(benchmark::State& state, const char* text) {
    RegisterExpressionTypes();
    const Ref<Compiler> compiler = Brackwen::Sim::QzExpressCompiler::CreateExpressCompiler(
        nullptr, New<InspectionTableRegistry>(), New<EnumRegistry>());
    const auto expression = compiler->Generate<Context, bool>(text);
    for (const std::string& error : compiler->Diagnostics().Errors()) state.SkipWithError(error.c_str());
    const Ref<Player> player = New<Player>();
    const Ref<Context> context = player;
    for (auto _ : state) {
        benchmark::DoNotOptimize(player->hp);
        benchmark::DoNotOptimize(expression->Evaluate(context));
    }
}

void EvaluateFields(benchmark::State& state) { EvaluateExpression<Player>(state, "coins + hp * 3 > 100"); }
BENCHMARK(EvaluateFields);
void EvaluateProperties(benchmark::State& state) { EvaluateExpression<IPlayer>(state, "Coins + Hp * 3 > 100"); }
BENCHMARK(EvaluateProperties);

void CallLua(benchmark::State& state) {
    lua_State* lua = luaL_newstate();
    luaL_dostring(lua, "context = {coins = 90, hp = 5}; return function(c) return c.coins + c.hp * 3 > 100 end");
    lua_getglobal(lua, "context");
    for (auto _ : state) {
        lua_pushvalue(lua, 1);
        lua_pushvalue(lua, 2);
        lua_call(lua, 1, 1);
        benchmark::DoNotOptimize(lua_toboolean(lua, -1));
        lua_pop(lua, 1);
    }
    lua_close(lua);
}
BENCHMARK(CallLua);

} // namespace
