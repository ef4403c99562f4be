#pragma once
// Assigns version numbers to the types of this build. A type that still matches its last recorded version keeps that
// number. Any other type gets a new one. Only used by RegisterTypes.cpp.
//
// A type also counts as changed if it contains a type that has changed. Types that refer to each other keep their
// versions as long as none of them has changed.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Minimum version numbers for types that are new or have changed, by type id.
using VersionOverrides = std::unordered_map<int32_t, int32_t>;

// The last recorded version of each type, by type id.
using LatestRecords = std::unordered_map<int32_t, const VersionRecord*>;

void AssignVersionNumbers(const LatestRecords& latest, const VersionOverrides& overrides);

} // namespace Qz::Serialization
