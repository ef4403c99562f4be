#pragma once
// Decides whether the types of this build are still what was recorded of them last, and so the numbers of their
// versions. For RegisterTypes.cpp.
//
// What a type consists of counts: if one changed, all that hold it in their data did. Types that lead to each other
// stay as they are as long as none of them changed.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Versions that types are to get next, by type id, in place of the one after the last recorded.
using VersionOverrides = std::unordered_map<int32_t, int32_t>;

// The last recorded version of each type that has one, by type id.
using LatestRecords = std::unordered_map<int32_t, const VersionRecord*>;

void DecideCurrentNumbers(const LatestRecords& latest, const VersionOverrides& overrides);

} // namespace Qz::Serialization
