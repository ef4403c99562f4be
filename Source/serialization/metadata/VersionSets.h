#pragma once
// The sets of versions that were current at the same time, with which the indexed form of a metadata document begins.
//
// Records are stored there without versions. A reader goes through the sets, remembers the last version of each type,
// and puts these versions into a record when it reaches the set that lists the record with its number. So the sets are
// chosen such that the versions remembered at the end of that set are the ones with which the record was made, and that
// few sets repeat versions from others: types with only one version come first, and are listed once.
#include "serialization/metadata/VersionRecord.h"

namespace Qz::Serialization {

struct VersionSet {
    std::unordered_map<std::string, int32_t> versions; // the versions that change
    std::vector<const VersionRecord*> records;
};

// Throws SerializationDataException for a record that refers to two versions of a type.
std::vector<VersionSet> MakeVersionSets(const std::vector<const VersionRecord*>& records);

} // namespace Qz::Serialization
