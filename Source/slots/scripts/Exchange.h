#pragma once
// Passes values between the game and scripts.
//
//     Push(lua, Value(5));                                       // onto its stack
//     Value given = Take(lua, 1);                                // a double, a string, an object of the game,
//                                                                // or a LuaValue for what only scripts have
//     Value taken;
//     if (TryTake(lua, 1, StorageOf<int32_t>::cStorage, taken)) …   // converted to the wanted type, if possible
//
// Numbers, strings, booleans and nil are the same on both sides; enumerators are numbers in scripts. Records are
// copied, and objects stay the same objects (Userdata.h). Tables become lists, dictionaries or JSON if one of these is
// wanted.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

void Push(lua_State* lua, const Value& value);
Value Take(lua_State* lua, int at);
bool TryTake(lua_State* lua, int at, const Storage& wanted, Value& taken);
bool TryTakeEnumerator(const Type& enumeration, double number, Value& taken); // false if no enumerator has that number

// A result that becomes a table of the script's own, not a view of the game's document.
struct LuaTable {
    static void Describe(DescriptionOf<LuaTable>&) {}
    JsonValue content; // the table leaves out its nulls
};

constexpr int64_t cWorkOfValue = 20; // the work of passing one value as JSON or in a list, in instructions of a script

enum class Lists : uint8_t { AsArrays, AsObjects };
JsonValue TakeJson(lua_State* lua, int at,
                   Lists lists = Lists::AsArrays); // throws for a function, or a table that contains itself
void PushJson(lua_State* lua, const JsonValue& value);
Value PlainOf(const JsonValue& value); // a number, string or bool; empty for the rest

// Turns exceptions from `work` into errors of the script that called it.
int Guarded(lua_State* lua, const std::function<int()>& work);

int ParseJson(lua_State* lua); // json.parse(text) and json.serialize(value) of scripts
int SerializeJson(lua_State* lua);

} // namespace ZodaDerira2
