#pragma once
// Brings stored values up to date: from the version that they were written in to the one that this build knows.
//
//     ITypeValue* current = TypeDataConverter::ToCurrent(old);           // null if this build can't read it any more
//     ITypeValue& level = TypeDataConverter::Convert(old.Item(2), *newer.members[1].version);
//
// Along the history of a type values go by the names of members and enumerators (ChainTransform.h). Types that have
// nothing to do with each other convert where there is a way: numbers and their vectors, enumerations by their
// integers, collections element by element, instances of one generic type member by member, and what is optional or a
// weak reference on one side alone. Otherwise a warning is logged, and the value becomes the default of its new type.
//
// Where that won't do, a function says how, before anything is read:
//
//     TypeDataConverter::AddTransform("Game.Purse:2", "Game.Wallet:1",
//                                     [](ITypeValue& purse, const TypeVersionInfo& wallet) -> ITypeValue& { … });
//
// One is needed where a type was replaced by another, if that one has changed since. May be used from any thread.
#include "serialization/transforms/ChainTransform.h"

namespace Qz::Serialization {

struct VersionTransform {
    ValueTransform run; // none: there is no way
};

namespace TypeDataConverter {

ITypeValue* ToCurrent(ITypeValue& value);
ITypeValue& Convert(ITypeValue& value, const TypeVersionInfo& target);

// From one type to another that isn't a later version of it. Null if there is no way.
const VersionTransform* FindTransform(const TypeVersionInfo& source, const TypeVersionInfo& target);

using CustomTransform = std::function<ITypeValue&(ITypeValue& value, const TypeVersionInfo& target)>;
// Within one history: to the next version, or to the last one. Generic types are named by their definitions.
void AddTransform(std::string_view source, std::string_view target, CustomTransform transform);

} // namespace TypeDataConverter

} // namespace Qz::Serialization
