#pragma once
// Finds the members that scripts can use on a value: those that its type describes, and those of its face, which take
// precedence. A face is a separate type whose functions take the value as their first argument. Faces.cpp lists them.
//
//     if (const Property* place = FindProperty(coin->GetType(), "Position", 0)) Value now = ReadProperty(*place, coin);
//     auto [method, arguments] = FindCall(lua, type, coin, "SetActive", 2);    // with the arguments from 2, converted
//     Value routine = CallMember(lua, coin, "LocalRotateToLoop", {turn, 2.0, 0.0});
#include "slots/Names.h"

struct lua_State;

namespace ZodaDerira2 {

// Takes all further arguments of a call, as the last parameter of a function.
struct Rest {
    static void Describe(DescriptionOf<Rest>&) {}
    std::vector<Value> values;
};

const Type* FaceOf(const Type& type);              // null if it has none
bool IsForScripts(const Type& type);               // false for types of the program around the machines
bool Fits(const Value& value, const Type& wanted); // also true for a base class that the type's description omits

const Property* FindProperty(const Type& type, std::string_view name, size_t indexes); // null if there is none
Value ReadProperty(const Property& property, Value self, std::vector<Value> indexes = {});

bool HasMethod(const Type& type, std::string_view name);
struct FoundCall {
    const Method* method;
    std::vector<Value> arguments;
    Value Run(Value self) { return method->Invoke(method->isStatic ? Place() : Place(self), arguments); }
};
// Finds the first method of that name that takes the arguments from `at` on. Throws if there is none.
FoundCall FindCall(lua_State* lua, const Type& type, const Value& self, std::string_view name, int at);
// Returns what a script would get from `thing:Member(…)`.
Value CallMember(lua_State* lua, const Value& thing, const std::string& member, const std::vector<Value>& arguments);

} // namespace ZodaDerira2
