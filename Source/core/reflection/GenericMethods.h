#pragma once
// Finds the methods whose types depend on what they are given, described with Method::Generic.
//
//     type.Method("First", [](const Value& list) { … }).Generic<Param<0>(std::vector<Param<0>>)>();
//
//     const Type* given[] = {&TypeOf<CardList>()};                 // which derives from a list of cards
//     ConcreteMethod first = GetGenericMethod(type, "First", given);
//     if (first.method) …                                          // first.result is &TypeOf<Card>()
#include "core/reflection/Methods.h"

namespace Qz::Core {

struct ConcreteMethod {
    const Method* method = nullptr; // none
    const Type* result = nullptr;   // with what stands for its Params here
};

// Finds a generic method among those of the type and its bases. A method that takes the arguments as they are goes
// before one that would have to convert them.
ConcreteMethod GetGenericMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Finds the method that a call with such arguments means: what FindMethod gives, or else a generic one.
ConcreteMethod FindConcreteMethod(const Type& type, std::string_view name, ArgumentTypes arguments);

// Marks a static method that can be called on its first argument as if it belonged to that one's type.
struct ExtensionMethod {};

// Searches the extension methods of `provider`.
ConcreteMethod GetExtensionsMethod(const Type& extendedType, const Type& provider, std::string_view name,
                                   ArgumentTypes parameters = {});

} // namespace Qz::Core
