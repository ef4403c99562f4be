#pragma once
// The sets at the start of a metadata document's indexed form. A set has versions that were current at the same time.
//
// The records themselves are stored without versions. A reader iterates over the sets, and remembers the last version
// of each type. At the end of a set, it puts the remembered versions into the records whose indexes the set lists.
// Types with only one version are in the first set. The other sets are ordered so that few versions are repeated.
#include "serialization/metadata/VersionRecord.h"

namespace Qz::Serialization {

struct VersionSet {
    std::unordered_map<std::string, int32_t> versions; // only those that a reader doesn't remember yet
    std::vector<const VersionRecord*> records;
};

// Throws SerializationDataException for a record that refers to two versions of a type.
std::vector<VersionSet> MakeVersionSets(const std::vector<const VersionRecord*>& records);

} // namespace Qz::Serialization
