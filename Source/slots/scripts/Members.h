#pragma once
// Finds the members that scripts can use on a value. They are described by the value's type and by its face. A face is
// a separate type whose functions take the value as their first argument. Members of the face take precedence.
// Faces.cpp lists all faces.
//
//     if (const Property* place = FindProperty(coin->GetType(), "Position", 0)) Value now = ReadProperty(*place, coin);
//     auto [method, arguments] = FindCall(lua, type, coin, "SetActive", 2);    // the arguments start at stack index 2
//     Value routine = CallMember(lua, coin, "LocalRotateToLoop", {turn, 2.0, 0.0});
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// As the last parameter of a function, receives all remaining arguments of a call.
struct VariadicArguments {
    static void Describe(DescriptionOf<VariadicArguments>&) {}
    std::vector<Value> values;
};

const Type* FaceOf(const Type& type);              // null if the type has no face
bool IsForScripts(const Type& type);               // false for types of the program outside of the machines
bool Fits(const Value& value, const Type& wanted); // also true for a base class that the type's description omits

const Property* FindProperty(const Type& type, std::string_view name, size_t indexes); // null if not found
Value ReadProperty(const Property& property, Value self, std::vector<Value> indexes = {});

bool HasMethod(const Type& type, std::string_view name);
struct FoundCall {
    const Method* method;
    std::vector<Value> arguments;
    Value Run(Value self) { return method->Invoke(method->isStatic ? Place() : Place(self), arguments); }
};
// Finds the first method with that name that accepts the arguments on the stack, from index `at` on. Throws if there is
// none.
FoundCall FindCall(lua_State* lua, const Type& type, const Value& self, std::string_view name, int at);
// Calls a member as `thing:member(…)` would in a script, and returns its result.
Value CallMember(lua_State* lua, const Value& thing, const std::string& member, const std::vector<Value>& arguments);

} // namespace ZodaDerira2
