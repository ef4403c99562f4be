#pragma once
// Registers the versions of earlier builds that are recorded in metadata documents. For RegisterTypes.cpp.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Throws if a record doesn't say which version of which type it is, or if a version is there twice. Sorts the versions
// of each type in ascending order.
void CheckRecords(VersionData& data);
// To be called once the current versions have their numbers.
void AddRecordedVersions(const VersionData& data);

} // namespace Qz::Serialization
