#pragma once
// Chooses the function that a call means by the types of its arguments: the one that takes them as they are, then the
// one with the nearest base types and wider numbers; among equals, the one that was described first.
//
//     const Method* clamp = FindMethod(TypeOf<Math>(), "Clamp", {int32, int32, int32});
//
// Two marks on described methods belong to this:
//
//     type.Method("Clamp", &Clamp<DateTime>).Mark(GenericOverload{});        // counts only if no other one will do
//     type.Method("Normal", &Normal<Vector3<float>>).Mark(ExtensionMethod{}); // v.Normal() calls it with v
#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

struct GenericOverload {
    static void Describe(DescriptionOf<GenericOverload>& type);
};
struct ExtensionMethod {
    static void Describe(DescriptionOf<ExtensionMethod>& type);
};

using ArgumentTypes = std::span<const Type* const>;

// On the type itself and all that it stands on.
const Method* FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments);
bool Accepts(const Method& method, ArgumentTypes arguments);

// A function of a static global context that is written like a method of its first argument.
const Method* FindExtensionMethod(std::span<const GlobalContext> contexts, std::string_view name,
                                  ArgumentTypes arguments);

} // namespace Qz::Express
