#pragma once
// For whoever adds recorded versions, which mention one another and one another's instances.
//
//     TypeRegistry::AddTogether([&] {
//         TypeVersionInfo& box = TypeRegistry::AddVersion(TypeRegistry::FindOrAdd("Game.Box`1"), 1);
//         …                                                             // of its `parameters` see ParameterVersion()
//         player.members[0].version = &TypeRegistry::InstanceVersion(box, {&player}); // `box` may still be empty
//     });
#include "serialization/versions/TypeRegistry.h"

#include <functional>

namespace Qz::Serialization::TypeRegistry {

// Instances and arrays that `add` asks for are made at once, and get their content when it is done.
void AddTogether(const std::function<void()>& add);

} // namespace Qz::Serialization::TypeRegistry
