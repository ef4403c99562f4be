#pragma once
// Converts values from the first version of a chain to its last in one step. A chain is a sequence of versions of one
// type, each followed by the next newer one.
//
//     ValueTransform transform = MakeChainTransform({&oldest, &older, &current});     // once, with the registry's lock
//     ITypeValue& value = transform(stored);
//
// Members are matched by name, and by depth if a base class has one of the same name. A member whose type changed is
// converted from version to version. A member that some version lacks loses its value; one that a later version adds
// gets the value that it had in new values of that version; one that only the last version has keeps its value from the
// constructor. Enumerators are matched by name, and flags one by one.
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

using ValueTransform = std::function<ITypeValue&(ITypeValue& value)>;
using VersionChain = std::span<const TypeVersionInfo* const>;

ValueTransform MakeChainTransform(VersionChain chain);
ValueTransform MakeEnumTransform(VersionChain chain); // the part of MakeChainTransform for enumerations

// Converts between numbers, vectors of numbers and enumerations that aren't versions of one type. Returns an empty
// function if there is no way.
ValueTransform MakeBuiltinTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

} // namespace Qz::Serialization
