#pragma once
// How values cross between the game and scripts.
//
//     Push(lua, Value(5));                                       // onto its stack
//     Value given = Take(lua, 1);                                // a number as double, text, a thing of the game,
//                                                                // or a LuaValue for what only scripts know
//     Value taken;
//     if (TryTake(lua, 1, StorageOf<int32_t>::cStorage, taken)) …   // converted to what is wanted, if it can be
//
// Numbers, texts, flags and nothing are the same on both sides; enumerators are numbers there. Records are copies, and
// objects stay what they are: Userdata.h. Tables become lists, dictionaries and JSON where such are wanted.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

void Push(lua_State* lua, const Value& value);
Value Take(lua_State* lua, int at);
bool TryTake(lua_State* lua, int at, const Storage& wanted, Value& taken);
bool TryTakeEnumerator(const Type& enumeration, double number, Value& taken); // false if it has none of that number

// A result that becomes a table of the script's own, and no view of the game's document.
struct LuaTable {
    static void Describe(DescriptionOf<LuaTable>&) {}
    JsonValue content; // without its nulls
};

constexpr int64_t cWorkOfValue = 20; // that crosses as JSON or in a list, in instructions of a script

enum class Lists : uint8_t { AsArrays, AsObjects };
JsonValue TakeJson(lua_State* lua, int at,
                   Lists lists = Lists::AsArrays); // raises for a function, or a table in itself
void PushJson(lua_State* lua, const JsonValue& value);
Value PlainOf(const JsonValue& value); // a number, text or flag; nothing for the rest

// What the game raises in `work` becomes an error of the script that called it.
int Guarded(lua_State* lua, const std::function<int()>& work);

int ParseJson(lua_State* lua); // json.parse(text) and json.serialize(value) of scripts
int SerializeJson(lua_State* lua);

} // namespace ZodaDerira2
