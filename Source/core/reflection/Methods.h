#pragma once
// Finds and calls the methods that types describe.
//
//     const Type* given[] = {&TypeOf<int32_t>()};
//     const Method* set = FindMethod(type, "SetLevel", given);         // the nearest overload, including bases
//     Value result = InvokeWith(*set, player, 5);                      // converts 5 if the method takes an int64_t
//     const Method* hook = QzGetMethod<void(int32_t)>(type, "OnLoad"); // the method with exactly this signature
#include "runtime/types/Describe.h"

namespace Qz::Core {

inline const Type& ResultOf(const Method& method) { return method.result ? *method.result->type : TypeOf<void>(); }

using ArgumentTypes = std::span<const Type* const>;

// Returns the methods that the type itself declares, in order of declaration. Conversions are named "op_Implicit" and
// "op_Explicit".
std::vector<const Method*> GetMethods(const Type& type, std::string_view name);
// Returns the type's own methods, followed by those of its bases and interfaces.
std::vector<const Method*> GetAllMethods(const Type& type, std::string_view name);

// Returns the method that accepts the arguments, either directly or by widening numbers, or null if there is none. If
// several methods do, returns the nearest one: each step to a base or to the next wider number type counts as one. In a
// tie, returns the first.
const Method* FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments);
const Method* FindNearest(std::span<const Method* const> methods, ArgumentTypes arguments);
bool Accepts(const Method& method, ArgumentTypes arguments);

// Whether a method can be called in place of `wanted`. Unless the types must be exact, the method may return a more
// derived type, and take parameters of more general types.
bool HasSignature(const Method& method, const Method& wanted, bool exactReturn = true, bool exactParameters = true);

// Returns the first method of the type or its bases with exactly this signature.
const Method* QzGetMethod(const Type& type, std::string_view name, const Method& signature);

template<class Signature> const Method* QzGetMethod(const Type& type, std::string_view name) {
    return QzGetMethod(type, name, Qz::Detail::MakeMethod(static_cast<Signature*>(nullptr)));
}

// Calls the method. Arguments of other types are converted first if there is an implicit conversion.
Value Invoke(const Method& method, const Place& instance, std::span<Value> arguments);

template<class... Args> Value InvokeWith(const Method& method, const Place& instance, Args&&... args) {
    std::array<Value, sizeof...(Args)> arguments{Value(std::forward<Args>(args))...};
    return Invoke(method, instance, arguments);
}

} // namespace Qz::Core
