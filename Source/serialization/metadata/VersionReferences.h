#pragma once
// From versions of types to what metadata documents say of them, and back.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     TypeReference reference = ReferTo(*member.version, owner.parameters);
//     const TypeVersionInfo& version = FindVersion(reference, owner.parameters);
#include "serialization/metadata/VersionRecord.h"
#include "serialization/versions/TypeRegistry.h"

namespace Qz::Serialization {

// Whether a type is written with versions; references to others go without. Empty: all are.
using IsVersioned = std::function<bool(const Type& type)>;

// `parameters` are those of the generic definition that the reference is for.
TypeReference ReferTo(const TypeVersionInfo& version, const std::vector<const TypeVersionInfo*>& parameters = {},
                      const IsVersioned& isVersioned = {});
VersionRecord DescribeVersion(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});
// The same without what a new value holds.
VersionRecord DescribeLayout(const TypeVersionInfo& version, const IsVersioned& isVersioned = {});

// Raises SerializationException or SerializationDataException if there is no such type, and
// SerializedVersionNotFoundException if it has no such version.
const TypeVersionInfo& FindVersion(const TypeReference& reference,
                                   const std::vector<const TypeVersionInfo*>& parameters = {});

} // namespace Qz::Serialization
