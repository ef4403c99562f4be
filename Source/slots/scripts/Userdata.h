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
// A type may have another face to scripts, with members of other names: Members.h.
//
// Scripts don't keep objects of a scene alive, and get an error for one that is gone.
#include "slots/scripts/Members.h"

struct lua_State;

namespace ZodaDerira2 {

// A type itself: what makes more of it, and what it has without any.
struct TypeHandle {
    static void Describe(DescriptionOf<TypeHandle>&) {}
    const Type* type;
};

void PushUserdata(lua_State* lua, const Value& value);
void PushGuest(lua_State* lua, const Ref<Object>& object); // of the machine, which also ends it
void PushMember(lua_State* lua, const std::string& name);  // a method of what stands on top, which it replaces
Value TakeUserdata(lua_State* lua, int at);                // raises if it is gone

} // namespace ZodaDerira2
