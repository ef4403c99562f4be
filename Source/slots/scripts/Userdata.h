#pragma once
// The game's values in scripts: records and objects of any described type, and the types themselves. All of them are
// the same kind of userdata; scripts can use what the type describes.
//
//     local place = coin.Transform.Position      -- fields and properties
//     place.x = 5                                -- of a record: the script's own copy
//     coin.Transform.Position = place
//     Lamp:Blink({"5"})                          -- methods; Lamp.Blink({"5"}) is the same
//     local up = Vector3(0, 1, 0) * 2            -- creates a value of that type, as Vector3.__new(0, 1, 0) does
//     list[0], list.Count                        -- lists count from 0, as in the game
//
// A type may have a face for scripts, with other members: Members.h.
//
// Scripts don't keep objects of a scene alive, and get an error for one that has been destroyed.
#include "slots/scripts/Members.h"

struct lua_State;

namespace ZodaDerira2 {

// A type itself, for its constructors and static members.
struct TypeHandle {
    static void Describe(DescriptionOf<TypeHandle>&) {}
    const Type* type;
};

void PushUserdata(lua_State* lua, const Value& value);
void PushGuest(lua_State* lua, const Ref<Object>& object); // an object of the machine; scripts don't keep it alive
void PushMember(lua_State* lua, const std::string& name);  // replaces the object on top of the stack with its method
Value TakeUserdata(lua_State* lua, int at);                // throws if it has been destroyed

} // namespace ZodaDerira2
