#pragma once
// Converts type versions to records for metadata documents, and finds the versions that such records refer to.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     TypeReference reference = ReferTo(*member.version, owner.parameters);
//     const TypeVersionInfo& version = FindVersion(reference, owner.parameters);
#include "serialization/metadata/VersionRecord.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// Returns whether a type is versioned. References to unversioned types omit the version. An empty function means that
// all types are versioned.
using IsVersioned = std::function<bool(const Type& type)>;

// `parameters` are the type parameters of the generic definition whose record contains the reference.
TypeReference ReferTo(const TypeVersionInfo& version, const std::vector<const TypeVersionInfo*>& parameters = {},
                      const IsVersioned& isVersioned = {});
VersionRecord DescribeVersion(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});
// Like DescribeVersion(), but without `versionTypeData`.
VersionRecord DescribeLayout(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});

// Returns the version that the reference names. Throws SerializationException or SerializationDataException if the type
// doesn't exist, and SerializedVersionNotFoundException if the type has no such version.
const TypeVersionInfo& FindVersion(const TypeReference& reference,
                                   const std::vector<const TypeVersionInfo*>& parameters = {});

} // namespace Qz::Serialization
