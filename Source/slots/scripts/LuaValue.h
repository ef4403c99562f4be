#pragma once
// A table, function or routine of a script that the game keeps, such as a callback or a stored value.
//
//     callback->Call({Value(5)});                             // a function, as a routine: it may wait
//     callback->CallEachFrame();                              // one that has run for too long is skipped from then on
//     Value words = table->As(StorageOf<Words>::cStorage);    // a copy; throws if it doesn't fit
//
// It doesn't keep its script alive: once that has ended, calls do nothing.
#include "runtime/json/JsonValue.h"
#include "slots/scripts/Interpreter.h"

namespace ZodaDerira2 {

class LuaValue final : public Object {
public:
    static void Describe(DescriptionOf<LuaValue>&) {}
    LuaValue(lua_State* lua, int at); // the value at that index of its stack
    ~LuaValue() override;

    void Push(lua_State* lua) const;
    bool IsFunction() const;
    bool CanRun() const; // false once its script has ended
    void Call(const std::vector<Value>& arguments = {}) const;
    void CallEachFrame(const std::vector<Value>& arguments = {}) const;
    lua_State* AsRoutine() const; // null if the value isn't a routine
    bool operator==(const LuaValue& other) const;

    Value As(const Storage& wanted) const;
    JsonValue ToJson() const; // lists as objects with the keys "1", "2" …

private:
    friend class LuaScript;
    WeakRef<Interpreter> _interpreter;
    WeakRef<LuaScript> _script; // the script that it comes from
    int _place = 0;             // index in the interpreter's registry
    mutable bool _hasRunTooLong = false;
};

// Throws if the callback isn't a function. So the script that registers the callback gets the error, not the sender of
// the event.
void RequireFunction(const Ref<LuaValue>& callback);

} // namespace ZodaDerira2
