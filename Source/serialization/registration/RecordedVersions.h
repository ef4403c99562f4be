#pragma once
// Makes versions of what metadata documents tell of earlier builds. For RegisterTypes.cpp.
#include "serialization/metadata/VersionData.h"

namespace Qz::Serialization {

// Raises unless every record says what it is, and each version of a type is there once. Brings them in ascending order.
void CheckRecords(VersionData& data);
// Once the current versions have their numbers.
void AddRecordedVersions(const VersionData& data);

} // namespace Qz::Serialization
