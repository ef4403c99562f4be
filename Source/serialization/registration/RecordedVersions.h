#pragma once
// Makes known the versions that metadata documents have recorded of earlier builds. For RegisterTypes.cpp.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Raises unless every record says which version of which type it is, and no version is there twice. Sorts the versions
// of each type in ascending order.
void CheckRecords(VersionData& data);
// To be called once the current versions have their numbers.
void AddRecordedVersions(const VersionData& data);

} // namespace Qz::Serialization
