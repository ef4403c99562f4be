#pragma once
// Brings stored values up to date: from the version that they were written in to the one that this build knows.
//
//     ITypeValue* current = TypeDataConverter::ToCurrent(old);           // null if this build can't read it any more
//     ITypeValue& level = TypeDataConverter::Convert(old.Item(2), *newer.members[1].version);
//
// From one version of a type to the next, members and enumerators are matched by name (ChainTransform.h). Values can
// also be converted between some types that aren't versions of each other: numbers and their vectors, enumerations by
// their integers, collections element by element, instances of one generic type member by member, and values that are
// optional or weak references on one side alone. Everything else becomes the default of its new type, with a warning in
// the log.
//
// If that isn't enough, add a function that does it. It has to be added before anything is read:
//
//     TypeDataConverter::AddTransform("Game.Purse:2", "Game.Wallet:1",
//                                     [](ITypeValue& purse, const TypeVersionInfo& wallet) -> ITypeValue& { … });
//
// Such a function is needed if a type was replaced by another one that has changed since. All of this may be used from
// any thread.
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
// `target` is the next version of `source`, or the last one. Generic types are named by their definitions.
void AddTransform(std::string_view source, std::string_view target, CustomTransform transform);

} // namespace TypeDataConverter

} // namespace Qz::Serialization
