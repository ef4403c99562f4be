#pragma once
// Converts values from the first version of a chain to its last in one step. A chain is a sequence of versions of one
// type, each followed by the next newer one.
//
//     ValueTransform transform = MakeChainTransform({&oldest, &older, &current});     // once, with the registry's lock
//     ITypeValue& value = transform(stored);
//
// Members are matched by name, and by depth if a base class has one of the same name:
// - If the type of a member changed, its value is converted from version to version.
// - If a version in between lacks the member, the value is lost.
// - If a version in between added the member, it gets the default value of that version.
// - If only the last version has the member, it keeps its value from the constructor.
//
// Enumerators are matched by name, and flags one by one.
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

using ValueTransform = std::function<ITypeValue&(ITypeValue& value)>;
using VersionChain = std::span<const TypeVersionInfo* const>;

ValueTransform MakeChainTransform(VersionChain chain);
ValueTransform MakeEnumTransform(VersionChain chain); // the part of MakeChainTransform for enumerations

// Converts between numbers, vectors of numbers and enumerations that aren't versions of one type. Returns an empty
// function if the types can't be converted.
ValueTransform MakeBuiltinTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

} // namespace Qz::Serialization
