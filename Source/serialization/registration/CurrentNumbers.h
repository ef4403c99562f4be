#pragma once
// Decides whether the types of this build still match their last records, and thereby the numbers of their versions.
// For RegisterTypes.cpp.
//
// A type has also changed if its data contains a type that has changed. Types that refer to each other keep their
// versions as long as none of them has changed.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// By type id: the numbers that the next versions of types get, instead of the one after the last recorded.
using VersionOverrides = std::unordered_map<int32_t, int32_t>;

// The last recorded version of each type that has one, by type id.
using LatestRecords = std::unordered_map<int32_t, const VersionRecord*>;

void DecideCurrentNumbers(const LatestRecords& latest, const VersionOverrides& overrides);

} // namespace Qz::Serialization
