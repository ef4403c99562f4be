#pragma once
// Finds the described methods of types, and calls them.
//
//     const Type* given[] = {&TypeOf<int32_t>()};
//     const Method* set = FindMethod(type, "SetLevel", given);         // the nearest overload, bases included
//     Value result = InvokeWith(*set, player, 5);                      // converts 5 if it takes an int64_t
//     const Method* hook = QzGetMethod<void(int32_t)>(type, "OnLoad"); // the method with exactly this signature
#include "runtime/types/Describe.h"

namespace Qz::Core {

inline const Type& ResultOf(const Method& method) { return method.result ? *method.result->type : TypeOf<void>(); }

using ArgumentTypes = std::span<const Type* const>;

// Lists the methods that the type itself declares, in its order. Conversions are called "op_Implicit" and
// "op_Explicit".
std::vector<const Method*> GetMethods(const Type& type, std::string_view name);
// Lists the type's own methods, then those of its bases and interfaces.
std::vector<const Method*> GetAllMethods(const Type& type, std::string_view name);

// Returns the method that accepts the arguments as they are, or as wider numbers; null if there is none. Of several,
// returns the nearest: each step to a base or to the next wider number counts as one. If two are equally near, returns
// the first.
const Method* FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments);
const Method* FindNearest(std::span<const Method* const> methods, ArgumentTypes arguments);
bool Accepts(const Method& method, ArgumentTypes arguments);

// Whether a method can be called in place of `wanted`: it may return a more derived type and take more general ones,
// unless the types have to be exact.
bool HasSignature(const Method& method, const Method& wanted, bool exactReturn = true, bool exactParameters = true);

// Finds the first method with exactly this signature, of the type or a base.
const Method* QzGetMethod(const Type& type, std::string_view name, const Method& signature);

template<class Signature> const Method* QzGetMethod(const Type& type, std::string_view name) {
    return QzGetMethod(type, name, Qz::Detail::MakeMethod(static_cast<Signature*>(nullptr)));
}

// Calls the method, and first converts arguments of other types where there is an implicit conversion.
Value Invoke(const Method& method, const Place& instance, std::span<Value> arguments);

template<class... Args> Value InvokeWith(const Method& method, const Place& instance, Args&&... args) {
    std::array<Value, sizeof...(Args)> arguments{Value(std::forward<Args>(args))...};
    return Invoke(method, instance, arguments);
}

} // namespace Qz::Core
