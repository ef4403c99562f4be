#pragma once
// Adds several recorded versions together, since they may mention each other, and generic instances of each other.
//
//     TypeRegistry::AddTogether([&] {
//         TypeVersionInfo& box = TypeRegistry::AddVersion(TypeRegistry::FindOrAdd("Game.Box`1"), 1);
//         …                                                             // for its `parameters` see ParameterVersion()
//         player.members[0].version = &TypeRegistry::InstanceVersion(box, {&player}); // `box` may still be empty
//     });
#include "serialization/versions/TypeRegistry.h"

#include <functional>

namespace Qz::Serialization::TypeRegistry {

// Generic instances that `add` requests exist immediately, but are only filled when `add` has returned.
void AddTogether(const std::function<void()>& add);

// For types that data names. Untrusted data may only use half of the limit for types that the program doesn't have. The
// rest is for players' stored data.
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element, bool isUntrusted);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters, bool isUntrusted);

} // namespace Qz::Serialization::TypeRegistry
