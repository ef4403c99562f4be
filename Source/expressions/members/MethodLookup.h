#pragma once
// Chooses the function that a call means by the types of its arguments: the one that takes them as they are, then the
// one with the nearest base types and wider numbers, then a generic one. Among equals the first one counts.
//
//     const Type* three[] = {&int32, &int32, &int32};
//     ConcreteMethod clamp = FindMethod(TypeOf<Math>(), "Clamp", three);
#include "core/reflection/GenericMethods.h"
#include "expressions/members/InspectionTableRegistry.h"

namespace Qz::Express {

using Core::ConcreteMethod;
using ArgumentTypes = std::span<const Type* const>;

// On the type itself and all that it stands on.
ConcreteMethod FindMethod(const Type& type, std::string_view name, ArgumentTypes arguments);
bool Accepts(const Method& method, ArgumentTypes arguments);

// A function of a static global context that is written like a method of its first argument: `speed.Normal()`.
ConcreteMethod FindExtensionMethod(std::span<const ConfiguredContext> contexts, std::string_view name,
                                   ArgumentTypes arguments);

} // namespace Qz::Express
