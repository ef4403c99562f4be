#pragma once
// A Lua table, function or coroutine that the game holds, such as a callback or a stored value.
//
//     callback->Call({Value(5)});                             // runs a function as a coroutine, so it may wait
//     callback->CallUnlessTooSlow();                          // does nothing if the function was too slow before
//     Value words = table->As(StorageOf<Words>::cStorage);    // a copy; throws if the types don't match
//
// A LuaValue doesn't keep its script alive. Once the script has ended, calls do nothing.
#include "runtime/json/JsonValue.h"
#include "slots/scripts/Interpreter.h"

namespace ZodaDerira2 {

class LuaValue final : public Object {
public:
    static void Describe(DescriptionOf<LuaValue>&) {}
    LuaValue(lua_State* lua, int at); // the value at index `at` of the stack
    ~LuaValue() override;

    void Push(lua_State* lua) const;
    bool IsFunction() const;
    bool CanRun() const; // false once the value's script has ended
    void Call(const std::vector<Value>& arguments = {}) const;
    void CallUnlessTooSlow(const std::vector<Value>& arguments = {}) const;
    lua_State* AsRoutine() const; // null if the value isn't a coroutine
    bool operator==(const LuaValue& other) const;

    Value As(const Storage& wanted) const;
    JsonValue ToJson() const; // lists become objects with the keys "1", "2" …

private:
    friend class LuaScript;
    WeakRef<Interpreter> _interpreter;
    WeakRef<LuaScript> _script; // the script that the value comes from
    int _registryIndex = 0;
    mutable bool _hasRunTooLong = false;
};

// Throws if the callback isn't a function, so that the error occurs in the script that registers the callback, and not
// in the code that sends the event.
void RequireFunction(const Ref<LuaValue>& callback);

} // namespace ZodaDerira2
