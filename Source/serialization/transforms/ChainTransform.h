#pragma once
// Converts values from the first version in a chain directly to the last one. A chain is a sequence of successive
// versions of one type, the oldest first.
//
//     ValueTransform transform = MakeChainTransform({&oldest, &older, &current});     // once, under the registry lock
//     ITypeValue& value = transform(stored);
//
// Members are matched by name, and by inheritance depth if several classes have a member of that name:
// - If the type of a member changed, its value is converted from version to version.
// - If a version in between lacks the member, the value is lost.
// - If a version in between added the member, it gets the default value of that version.
// - If only the last version has the member, it keeps the value that the constructor sets.
//
// Enumerators are matched by name. Combined flags are converted one by one.
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

using ValueTransform = std::function<ITypeValue&(ITypeValue& value)>;
using VersionChain = std::span<const TypeVersionInfo* const>;

ValueTransform MakeChainTransform(VersionChain chain);
ValueTransform MakeEnumTransform(VersionChain chain); // the part of MakeChainTransform for enumerations

// Returns a transform between two types that aren't versions of each other: numbers, vectors of numbers or
// enumerations. Returns an empty function if the types can't be converted.
ValueTransform MakeBuiltinTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

} // namespace Qz::Serialization
