#pragma once
// One version of one type, as metadata documents keep it. Thanks to these records, later builds can read what was
// written in this version.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     JsonObject data = record.ToData();                   // {"type_name": "Qz.Game.Player", "type_id": …}
//     VersionRecord again = VersionRecord::FromData(data); // equal to `record`
//
// The keys of the document are the names of the fields below (DataNode::FormatKey). Fields without content are left
// out.
#include "serialization/metadata/TypeReference.h"

namespace Qz::Serialization {

struct MemberRecord {
    std::string name;
    std::string type;                          // "Field" or "Property"; empty if the program's type didn't have it
    std::optional<int32_t> declaringTypeDepth; // 0: the type's own member, 1: its base class's, …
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
    std::string assemblyQualifiedName; // names the program's type; empty if the program had no such type
    std::optional<EnumerationRecord> enum_;
    std::vector<MemberRecord> members; // in the order in which they are stored
    JsonValue versionTypeData;         // the type's default value (VersionTypeData.h)
    std::optional<TypeReference> nextTypeVersion, baseTypeVersion;
    std::vector<TypeReference> interfaceTypeVersions; // interfaces have no versions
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

    // Calls `change` for each reference to a version that affects the bytes, so not for interfaces and the next
    // version. All these versions were current at the same time.
    void ForEachReference(const MetadataPlace& place,
                          const std::function<void(TypeReference& reference, const MetadataPlace& place)>& change);
    // These remove or set the record's own version and those of its references. `nextTypeVersion` only loses its
    // version, and only if it names the record's own type.
    void RemoveVersion();
    void SetVersion(const VersionsByName& versions, const MetadataPlace& place);
};

} // namespace Qz::Serialization
