#pragma once
// Which versions of all types were current together: what the indexed form of a metadata document begins with.
//
// Records are kept there without versions. A reader walks the sets, remembers the last version of each type, and puts
// those into a record when it comes to the set that lists it with its number. So the sets are chosen in such a way that
// the versions remembered at the end of that set are the ones the record was made with, and that few of them repeat
// what stands in others: types that have one version come first, once for all.
#include "serialization/metadata/VersionRecord.h"

namespace Qz::Serialization {

struct VersionSet {
    std::unordered_map<std::string, int32_t> versions; // those that change
    std::vector<const VersionRecord*> records;
};

// Raises SerializationDataException for a record that refers to two versions of a type.
std::vector<VersionSet> MakeVersionSets(const std::vector<const VersionRecord*>& records);

} // namespace Qz::Serialization
