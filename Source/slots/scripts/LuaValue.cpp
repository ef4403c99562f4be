#include "slots/scripts/LuaValue.h"

#include "slots/scripts/Exchange.h"
#include "slots/scripts/LuaScript.h"

#include <lua5.4/lua.hpp>

namespace ZodaDerira2 {

LuaValue::LuaValue(lua_State* lua, int at) : _interpreter(WeakTo(&Interpreter::Of(lua))) {
    if (LuaScript* script = Interpreter::Of(lua).Script) _script = WeakTo(script);
    lua_pushvalue(lua, at);
    _registryIndex = luaL_ref(lua, LUA_REGISTRYINDEX);
}

LuaValue::~LuaValue() {
    if (const auto interpreter = _interpreter.Lock())
        luaL_unref(interpreter->Main(), LUA_REGISTRYINDEX, _registryIndex);
}

void LuaValue::Push(lua_State* lua) const {
    if (_interpreter.IsAlive())
        lua_rawgeti(lua, LUA_REGISTRYINDEX, _registryIndex);
    else
        lua_pushnil(lua);
}

// Calls `read` with the value on top of the main Lua stack, and returns the result. If the interpreter no longer
// exists, returns a default value.
static auto WithValueOnStack(const LuaValue& value, const WeakRef<Interpreter>& from, const auto& read) {
    const auto interpreter = from.Lock();
    if (!interpreter) return decltype(read(static_cast<lua_State*>(nullptr)))();
    lua_State* const lua = interpreter->Main();
    const struct Top { // restores the stack even if `read` throws
        lua_State* lua;
        int height = lua_gettop(lua);
        ~Top() { lua_settop(lua, height); }
    } top{lua};
    value.Push(lua);
    return read(lua);
}

bool LuaValue::IsFunction() const {
    return WithValueOnStack(*this, _interpreter, [](lua_State* lua) { return lua_isfunction(lua, -1); });
}

bool LuaValue::CanRun() const {
    const auto script = _script.Lock();
    return script && !script->HasEnded();
}

void LuaValue::Call(const std::vector<Value>& arguments) const {
    if (const auto script = _script.Lock()) script->Start(RefTo(this), arguments);
}

// A function that has run for too long is never called again, and other functions aren't called until the next frame.
// Otherwise, a single frame could last for minutes.
void LuaValue::CallUnlessTooSlow(const std::vector<Value>& arguments) const {
    const auto interpreter = _interpreter.Lock();
    if (interpreter && !interpreter->IsFrameOverrun && !_hasRunTooLong) Call(arguments);
}

lua_State* LuaValue::AsRoutine() const {
    return WithValueOnStack(*this, _interpreter, [](lua_State* lua) { return lua_tothread(lua, -1); });
}

bool LuaValue::operator==(const LuaValue& other) const {
    return this == &other || WithValueOnStack(*this, _interpreter, [&](lua_State* lua) {
               other.Push(lua);
               return lua_rawequal(lua, -1, -2) != 0;
           });
}

Value LuaValue::As(const Storage& wanted) const {
    Value taken;
    const bool fits =
        WithValueOnStack(*this, _interpreter, [&](lua_State* lua) { return TryReadAs(lua, -1, wanted, taken); });
    if (!fits) throw ArgumentException("The script's value isn't a " + wanted.type->FullName() + ".");
    return taken;
}

JsonValue LuaValue::ToJson() const {
    return WithValueOnStack(*this, _interpreter, [](lua_State* lua) { return ReadAsJson(lua, -1, Lists::AsObjects); });
}

void RequireFunction(const Ref<LuaValue>& callback) {
    if (!callback || !callback->IsFunction()) throw ArgumentException("A callback must be a function.");
}

} // namespace ZodaDerira2
