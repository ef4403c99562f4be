#pragma once
// One version of one type, as metadata documents tell it: what was written once can be read for ever.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     JsonObject data = record.ToData();                   // {"type_name": "Qz.Game.Player", "type_id": …}
//     VersionRecord again = VersionRecord::FromData(data); // equal to `record`
//
// The keys are the names of the fields (DataNode::FormatKey). What a type doesn't have isn't written.
#include "serialization/metadata/TypeReference.h"

namespace Qz::Serialization {

struct MemberRecord {
    std::string name;
    std::string type;                          // "Field" or "Property"; empty if the program's type didn't have it
    std::optional<int32_t> declaringTypeDepth; // how many steps up the base classes
    std::optional<TypeReference> typeVersion;

    bool operator==(const MemberRecord&) const = default;
};

struct EnumerationRecord {
    std::string underlyingType;
    int32_t defaultValue = 0;
    bool flags = false;
    std::vector<std::pair<std::string, int32_t>> values; // by value, then by name

    bool operator==(const EnumerationRecord&) const = default;

    void SortValues();
};

struct VersionRecord {
    std::string typeName;
    std::optional<int32_t> typeID;
    std::optional<int32_t> typeVersion;
    std::string assemblyQualifiedName; // of the program's type; none if the program had no such type
    std::optional<EnumerationRecord> enum_;
    std::vector<MemberRecord> members; // in the order of the bytes
    JsonValue versionTypeData;         // what a new value holds
    std::optional<TypeReference> nextTypeVersion, baseTypeVersion;
    std::vector<TypeReference> interfaceTypeVersions; // which have no versions
    std::optional<TypeReference> elementTypeVersion;
    bool isInterface = false;
    bool isAssignableFromNull = false;
    bool isCollectionType = false;
    bool isValueType = false;
    bool isGenericTypeDefinition = false;
    int32_t genericParameterCount = 0;

    bool operator==(const VersionRecord&) const = default;

    JsonObject ToData() const;
    static VersionRecord FromData(const JsonObject& data);
    static VersionRecord FromData(const JsonObject& data, const MetadataPlace& place);

    // Calls `change` for each reference to what the bytes consist of: those of one record are all to versions that were
    // current together. Not for interfaces, nor for the next version.
    void ForEachReference(const MetadataPlace& place,
                          const std::function<void(TypeReference& reference, const MetadataPlace& place)>& change);
    // Its own version and those of the references. The next version is no longer told if it is one of the same type.
    void RemoveVersion();
    void SetVersion(const VersionsByName& versions, const MetadataPlace& place);
};

} // namespace Qz::Serialization
