#pragma once
// Decides whether the types of this build are still what was recorded of them last, and so the numbers of their
// versions. For RegisterTypes.cpp.
//
// A type has also changed if a type has changed that its data consists of. Types that lead to each other keep their
// versions as long as none of them has changed.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// By type id, the numbers that the next versions of types get in place of the one after the last recorded.
using VersionOverrides = std::unordered_map<int32_t, int32_t>;

// The last recorded version of each type that has one, by type id.
using LatestRecords = std::unordered_map<int32_t, const VersionRecord*>;

void DecideCurrentNumbers(const LatestRecords& latest, const VersionOverrides& overrides);

} // namespace Qz::Serialization
