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

// Instances and arrays that `add` requests exist immediately, but are only filled when `add` has returned.
void AddTogether(const std::function<void()>& add);

// For types that data names. What strangers send only gets half of the room: players' stored data may need the rest,
// for types that the program no longer has.
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element, bool isOfStranger);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters, bool isOfStranger);

} // namespace Qz::Serialization::TypeRegistry
