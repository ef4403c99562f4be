#pragma once
// Finds generic methods, whose signatures depend on the types of their arguments. Describe such methods with
// Method::Generic.
//
//     type.Method("First", [](const Value& list) { … }).Generic<Param<0>(std::vector<Param<0>>)>();
//
//     const Type* given[] = {&TypeOf<CardList>()};                 // CardList derives from a list of cards
//     ConcreteMethod first = GetGenericMethod(type, "First", given);
//     if (first.method) …                                          // first.result is &TypeOf<Card>()
#include "core/reflection/Methods.h"

namespace Qz::Core {

struct ConcreteMethod {
    const Method* method = nullptr; // null if there is none
    const Type* result = nullptr;   // the return type, with its Params replaced
};

// Finds a generic method of the type or its bases. Prefers methods that accept the arguments without conversion.
ConcreteMethod GetGenericMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Finds the method for a call with arguments of these types: the one that FindMethod returns or, if there is none, a
// generic method.
ConcreteMethod FindConcreteMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Marks a static method that can be called like a member of its first argument.
struct ExtensionMethod {};

// Finds an extension method for `extendedType` among the methods of `provider`.
ConcreteMethod GetExtensionsMethod(const Type& extendedType, const Type& provider, std::string_view name,
                                   ArgumentTypes parameters = {});

} // namespace Qz::Core
