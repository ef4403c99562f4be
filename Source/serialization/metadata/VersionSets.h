#pragma once
// Version sets for the indexed format of metadata documents. Each set contains versions that were current at the same
// time.
//
// The records themselves are stored without versions. A reader goes through the sets and keeps track of the latest
// version of each type. After each set, it fills these versions into the records that the set lists. The first set
// contains all types with only one version. The other sets are ordered so that few versions are repeated.
#include "serialization/metadata/VersionRecord.h"

namespace Qz::Serialization {

struct VersionSet {
    std::unordered_map<std::string, int32_t> versions; // only versions that differ from those in earlier sets
    std::vector<const VersionRecord*> records;
};

// Throws SerializationDataException if a record refers to two versions of the same type.
std::vector<VersionSet> MakeVersionSets(const std::vector<const VersionRecord*>& records);

} // namespace Qz::Serialization
