#pragma once
// What scripts hold of the game: records and objects of any described type, and the types themselves. There is one kind
// of userdata for all of them; what a script can do with one is what its type describes.
//
//     local place = coin.Transform.Position      -- fields and properties
//     place.x = 5                                -- of a record: the script's own copy
//     coin.Transform.Position = place
//     Lamp:Blink({"5"})                          -- methods; Lamp.Blink({"5"}) is the same
//     local up = Vector3(0, 1, 0) * 2            -- a type makes one; Vector3.__new(0, 1, 0) is the same
//     list[0], list.Count                        -- lists count from 0, as in the game
//
// A type may have another face to scripts: members with names of their own, described by a type apart, as functions of
// the thing that they are about. Faces.cpp lists them.
//
//     type.Method("Find", [](const Ref<SceneObject>& self, const std::string& path) { … }, {"self", "path"});
//
// Scripts don't keep objects of a scene alive, and get an error for one that is gone.
#include "runtime/json/JsonValue.h"
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// A type itself: what makes more of it, and what it has without any.
struct TypeHandle {
    static void Describe(DescriptionOf<TypeHandle>&) {}
    const Type* type;
};

// Takes all further arguments of a call, as the last parameter of a function.
struct Rest {
    static void Describe(DescriptionOf<Rest>&) {}
    std::vector<Value> values;
};

void PushUserdata(lua_State* lua, const Value& value);
void PushGuest(lua_State* lua, const Ref<Object>& object); // of the machine, which also ends it
void PushMember(lua_State* lua, const std::string& name);  // a method of what stands on top, which it replaces
Value TakeUserdata(lua_State* lua, int at);                // raises if it is gone
// What a script would get from `thing:Member(…)`, for the game. Raises if there is no such member.
Value CallMember(lua_State* lua, const Value& thing, const std::string& member, const std::vector<Value>& arguments);
JsonValue JsonOfUserdata(lua_State* lua, int at);

bool Fits(const Value& value, const Type& wanted); // also a base that its type doesn't describe
const Type* FaceOf(const Type& type);              // null if it has none
bool IsForScripts(const Type& type); // those of the machines and of their engine; not the rest of the program

} // namespace ZodaDerira2
