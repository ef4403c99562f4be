#include "slots/scripts/LuaValue.h"

#include "slots/scripts/Exchange.h"
#include "slots/scripts/LuaScript.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

LuaValue::LuaValue(lua_State* lua, int at) : _interpreter(WeakTo(&Interpreter::Of(lua))) {
    if (LuaScript* script = Interpreter::Of(lua).Script) _script = WeakTo(script);
    lua_pushvalue(lua, at);
    _place = luaL_ref(lua, LUA_REGISTRYINDEX);
}

LuaValue::~LuaValue() {
    if (const auto interpreter = _interpreter.Lock()) luaL_unref(interpreter->Main(), LUA_REGISTRYINDEX, _place);
}

void LuaValue::Push(lua_State* lua) const {
    if (_interpreter.IsAlive())
        lua_rawgeti(lua, LUA_REGISTRYINDEX, _place);
    else
        lua_pushnil(lua);
}

// Calls `look` while the value is on top of the main routine's stack.
static auto Look(const LuaValue& value, const WeakRef<Interpreter>& from, const auto& look) {
    const auto interpreter = from.Lock();
    if (!interpreter) return decltype(look(static_cast<lua_State*>(nullptr)))();
    lua_State* const lua = interpreter->Main();
    const struct Top { // `look` may throw
        lua_State* lua;
        int height = lua_gettop(lua);
        ~Top() { lua_settop(lua, height); }
    } top{lua};
    value.Push(lua);
    return look(lua);
}

bool LuaValue::IsFunction() const {
    return Look(*this, _interpreter, [](lua_State* lua) { return lua_isfunction(lua, -1); });
}

bool LuaValue::CanRun() const {
    const auto script = _script.Lock();
    return script && !script->HasEnded();
}

void LuaValue::Call(const std::vector<Value>& arguments) const {
    if (const auto script = _script.Lock()) script->Start(RefTo(this), arguments);
}

// After one function has run for too long, the others aren't called until the next frame. Otherwise, a single frame
// could last for minutes.
void LuaValue::CallEachFrame(const std::vector<Value>& arguments) const {
    const auto interpreter = _interpreter.Lock();
    if (interpreter && !interpreter->IsFrameSpent && !_hasRunTooLong) Call(arguments);
}

lua_State* LuaValue::AsRoutine() const {
    return Look(*this, _interpreter, [](lua_State* lua) { return lua_tothread(lua, -1); });
}

bool LuaValue::operator==(const LuaValue& other) const {
    return this == &other || Look(*this, _interpreter, [&](lua_State* lua) {
               other.Push(lua);
               return lua_rawequal(lua, -1, -2) != 0;
           });
}

Value LuaValue::As(const Storage& wanted) const {
    Value taken;
    const bool fits = Look(*this, _interpreter, [&](lua_State* lua) { return TryTake(lua, -1, wanted, taken); });
    if (!fits) throw ArgumentException("The script's value isn't a " + wanted.type->FullName() + ".");
    return taken;
}

JsonValue LuaValue::ToJson() const {
    return Look(*this, _interpreter, [](lua_State* lua) { return TakeJson(lua, -1, Lists::AsObjects); });
}

void RequireFunction(const Ref<LuaValue>& callback) {
    if (!callback || !callback->IsFunction()) throw ArgumentException("A callback must be a function.");
}

} // namespace ZodaDerira2
