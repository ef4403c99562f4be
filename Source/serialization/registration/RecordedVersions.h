#pragma once
// Registers the versions that earlier builds have recorded in metadata documents. Only used by RegisterTypes.cpp.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Sorts the versions of each type in ascending order, and registers the type ids. Throws if a record doesn't identify
// its type and version, or if a version occurs twice.
void CheckAndSortRecords(VersionData& data);
// Must be called after AssignVersionNumbers().
void AddRecordedVersions(const VersionData& data);

} // namespace Qz::Serialization
