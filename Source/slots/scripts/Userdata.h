#pragma once
// Lets scripts use values of the game as Lua userdata: records and objects of any described type, and the types
// themselves. Scripts can access the members that the type describes.
//
//     local place = coin.Transform.Position      -- fields and properties
//     place.x = 5                                -- changes only the script's copy
//     coin.Transform.Position = place
//     Lamp:Blink({"5"})                          -- methods; Lamp.Blink({"5"}) is the same
//     local up = Vector3(0, 1, 0) * 2            -- creates a value of that type, as Vector3.__new(0, 1, 0) does
//     list[0], list.Count                        -- list indexes start at 0, as in the game
//
// A type may also have a face with additional members for scripts (see Members.h).
//
// Scripts don't keep scene objects alive. Using a destroyed object raises an error.
#include "slots/scripts/Members.h"

struct lua_State;

namespace ZodaDerira2 {

// A type as a value, through which scripts use its constructors and static members.
struct TypeHandle {
    static void Describe(DescriptionOf<TypeHandle>&) {}
    const Type* type;
};

void PushUserdata(lua_State* lua, const Value& value);
void PushWeakObject(lua_State* lua, const Ref<Object>& object); // scripts don't keep the object alive
void PushMethod(lua_State* lua, const std::string& name); // replaces the object on top of the stack with its method
Value ReadUserdata(lua_State* lua, int at);               // throws if the object has been destroyed
// Returns the text that tostring() and the log show: an object's name, JSON, or the fields of a record, such as
// "(1, 2, 3)".
std::string TextForScripts(const Value& value);

} // namespace ZodaDerira2
