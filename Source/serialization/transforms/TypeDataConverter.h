#pragma once
// Converts stored values from the version in which they were written to the current one.
//
//     ITypeValue* current = TypeDataConverter::ToCurrent(old);           // null if this build can't read the value
//     ITypeValue& level = TypeDataConverter::Convert(old.Item(2), *newer.members[1].version);
//
// Between versions of the same type, members and enumerators are matched by name (ChainTransform.h). Some types can be
// converted even if they aren't versions of each other: numbers and vectors of numbers, enumerations by their integers,
// collections element by element, and instances of the same generic type member by member. Optional values and weak
// references can be converted to plain ones and back. Any other value is replaced with the default of the new type, and
// a warning is logged.
//
// For all other conversions, add a custom function before anything is read:
//
//     TypeDataConverter::AddTransform("Game.Purse:2", "Game.Wallet:1",
//                                     [](ITypeValue& purse, const TypeVersionInfo& wallet) -> ITypeValue& { … });
//
// A custom function is required if a type was replaced with another one that has changed since. These functions may be
// called from any thread.
#include "serialization/transforms/ChainTransform.h"

namespace Qz::Serialization {

struct VersionTransform {
    ValueTransform run; // empty if the types can't be converted
};

namespace TypeDataConverter {

ITypeValue* ToCurrent(ITypeValue& value);
ITypeValue& Convert(ITypeValue& value, const TypeVersionInfo& target);

// Returns the transform between two types that aren't versions of each other, or null if they can't be converted.
const VersionTransform* FindTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

using CustomTransform = std::function<ITypeValue&(ITypeValue& value, const TypeVersionInfo& target)>;
// `target` is either the next version of `source` or the last one. Generic types are named by their definitions.
void AddTransform(std::string_view source, std::string_view target, CustomTransform transform);

} // namespace TypeDataConverter

} // namespace Qz::Serialization
