#pragma once
// Finds generic methods, whose types depend on their arguments. Such methods are described with Method::Generic.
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
    const Type* result = nullptr;   // with its Params replaced
};

// Finds a generic method among those of the type and its bases. Prefers a method that takes the arguments as they are
// to one that would have to convert them.
ConcreteMethod GetGenericMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Finds the method for a call with such arguments: the one that FindMethod returns, or else a generic one.
ConcreteMethod FindConcreteMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Marks a static method that can be called like a member of its first argument.
struct ExtensionMethod {};

// Searches the extension methods of `provider`.
ConcreteMethod GetExtensionsMethod(const Type& extendedType, const Type& provider, std::string_view name,
                                   ArgumentTypes parameters = {});

} // namespace Qz::Core
