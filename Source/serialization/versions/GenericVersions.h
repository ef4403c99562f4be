#pragma once
// Adds recorded versions that refer to each other, directly or through instances of generic types.
//
//     TypeRegistry::AddTogether([&] {
//         TypeVersionInfo& box = TypeRegistry::AddVersion(TypeRegistry::FindOrAdd("Game.Box`1"), 1);
//         …                                                             // see ParameterVersion() for its `parameters`
//         player.members[0].version = &TypeRegistry::InstanceVersion(box, {&player}); // `box` may still be empty
//     });
#include "serialization/versions/TypeRegistry.h"

#include <functional>

namespace Qz::Serialization::TypeRegistry {

// Calls `add`. Instances of generic types that it requests are created immediately, but only filled in after it has
// returned.
void AddTogether(const std::function<void()>& add);

// These return the versions of types that serialized data names, even if the program doesn't have them. The number of
// such types is limited. Untrusted data can only use half of the limit. The rest is reserved for players' stored data.
const TypeVersionInfo& ArrayVersion(const TypeVersionInfo& element, bool isUntrusted);
const TypeVersionInfo& InstanceVersion(const TypeVersionInfo& definition,
                                       const std::vector<const TypeVersionInfo*>& parameters, bool isUntrusted);

} // namespace Qz::Serialization::TypeRegistry
