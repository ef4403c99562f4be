#pragma once
// Passes values between the game and scripts.
//
//     Push(lua, Value(5));                   // onto the Lua stack
//     Value given = ReadValue(lua, 1);       // the value at stack index 1: a bool, double, string or game value;
//                                            // a table, function or coroutine becomes a LuaValue
//     Value number;
//     if (TryReadAs(lua, 1, StorageOf<int32_t>::cStorage, number)) …    // converted to int32_t, if possible
//
// Numbers, strings, booleans and nil are the same on both sides, and enumerators are numbers in scripts. Records are
// copied, and objects are passed by reference (see Userdata.h). Tables are converted to lists, dictionaries or JSON if
// one of these types is requested.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

void Push(lua_State* lua, const Value& value);
Value ReadValue(lua_State* lua, int at);
bool TryReadAs(lua_State* lua, int at, const Storage& wanted, Value& taken);
bool TryGetEnumerator(const Type& enumeration, double number, Value& taken); // false if no enumerator has that number

// JSON that scripts receive as a new Lua table. They receive other JSON as a view of the game's document.
struct LuaTable {
    static void Describe(DescriptionOf<LuaTable>&) {}
    JsonValue content; // nulls are omitted from the table
};

constexpr int64_t cWorkOfValue = 20; // work for passing one value as JSON or in a list, in Lua instructions

enum class Lists : uint8_t { AsArrays, AsObjects };
// Converts a Lua value to JSON. Throws if a table contains itself. With AsArrays, functions also throw; with AsObjects,
// they become "".
JsonValue ReadAsJson(lua_State* lua, int at, Lists lists = Lists::AsArrays);
void PushJson(lua_State* lua, const JsonValue& value);
Value PlainOf(const JsonValue& value); // a number, string or bool; empty for lists, objects and null

// Runs `work`, and converts its exceptions to Lua errors in the calling script.
int Guarded(lua_State* lua, const std::function<int()>& work);

int ParseJson(lua_State* lua);     // implements json.parse(text)
int SerializeJson(lua_State* lua); // implements json.serialize(value)

} // namespace ZodaDerira2
