#pragma once
// Moves values along the versions of their type, all at once: from the first version of the chain to its last.
//
//     ValueTransform transform = MakeChainTransform({&oldest, &older, &current});     // once, with the registry's lock
//     ITypeValue& value = transform(stored);
//
// Members keep their values by name, and by depth where a base class has one of the same name. Those that changed their
// type are converted from version to version. What some version lacks is lost, and what a later one adds starts as it
// did in new values of that version. Members that only the last one has are left to the new value. Enumerators keep
// their names, of flags each by itself.
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

using ValueTransform = std::function<ITypeValue&(ITypeValue& value)>;
using VersionChain = std::span<const TypeVersionInfo* const>;

ValueTransform MakeChainTransform(VersionChain chain);
ValueTransform MakeEnumTransform(VersionChain chain); // where all are enumerations: for the one above

// Between numbers, vectors of numbers and enumerations that have no history in common. Empty: there is no way.
ValueTransform MakeBuiltinTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

} // namespace Qz::Serialization
