#pragma once
// Turns versions of types into records for metadata documents, and references in such records into versions.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     TypeReference reference = ReferTo(*member.version, owner.parameters);
//     const TypeVersionInfo& version = FindVersion(reference, owner.parameters);
#include "serialization/metadata/VersionRecord.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// Whether a type is versioned. References to unversioned types are written without a version. If the function is empty,
// all types are versioned.
using IsVersioned = std::function<bool(const Type& type)>;

// `parameters` are those of the generic definition in whose record the reference is.
TypeReference ReferTo(const TypeVersionInfo& version, const std::vector<const TypeVersionInfo*>& parameters = {},
                      const IsVersioned& isVersioned = {});
VersionRecord DescribeVersion(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});
// The same record without `versionTypeData`.
VersionRecord DescribeLayout(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});

// The version that the reference names. Throws SerializationException or SerializationDataException if there is no such
// type, and SerializedVersionNotFoundException if the type has no such version.
const TypeVersionInfo& FindVersion(const TypeReference& reference,
                                   const std::vector<const TypeVersionInfo*>& parameters = {});

} // namespace Qz::Serialization
