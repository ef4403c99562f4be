#pragma once
// Decides which version numbers the types of this build have: the last recorded number if a type still matches that
// record, and otherwise a new one. For RegisterTypes.cpp.
//
// A type has also changed if its data contains a type that has changed. Types that refer to each other keep their
// versions as long as none of them has changed.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// The minimum version numbers of types that are new or have changed, by type id.
using VersionOverrides = std::unordered_map<int32_t, int32_t>;

// The last recorded version of each type that has one, by type id.
using LatestRecords = std::unordered_map<int32_t, const VersionRecord*>;

void DecideCurrentNumbers(const LatestRecords& latest, const VersionOverrides& overrides);

} // namespace Qz::Serialization
