#pragma once
// A metadata record of one version of one type. It allows later builds to read data that was written in this version.
//
//     VersionRecord record = DescribeVersion(TypeRegistry::CurrentVersion(TypeOf<Player>()));
//     JsonObject data = record.ToData();                   // {"type_name": "Qz.Game.Player", "type_id": …}
//     VersionRecord again = VersionRecord::FromData(data); // equal to `record`
//
// The keys in the document are the names of the fields below in snake case (DataNode::FormatKey). Empty fields are
// omitted.
#include "serialization/metadata/TypeReference.h"

namespace Qz::Serialization {

struct MemberRecord {
    std::string name;
    std::string type;                          // "Field" or "Property"; empty if the program's type had no such member
    std::optional<int32_t> declaringTypeDepth; // 0: declared in the type itself, 1: in its base class, …
    std::optional<TypeReference> typeVersion;

    bool operator==(const MemberRecord&) const = default;
};

struct EnumerationRecord {
    std::string underlyingType;
    int32_t defaultValue = 0;
    bool flags = false;
    std::vector<std::pair<std::string, int32_t>> values; // sorted by value, then by name

    bool operator==(const EnumerationRecord&) const = default;

    void SortValues();
};

struct VersionRecord {
    std::string typeName;
    std::optional<int32_t> typeID;
    std::optional<int32_t> typeVersion;
    std::string assemblyQualifiedName; // name of the program's type; empty if the program had no such type
    std::optional<EnumerationRecord> enum_;
    std::vector<MemberRecord> members; // in serialization order
    JsonValue versionTypeData;         // the type's default value (VersionTypeData.h)
    std::optional<TypeReference> nextTypeVersion, baseTypeVersion;
    std::vector<TypeReference> interfaceTypeVersions; // without versions, because interfaces have none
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

    // Calls `change` for each reference that affects the serialized format. Interfaces and `nextTypeVersion` don't. All
    // versions that it visits were current at the same time.
    void ForEachReference(const MetadataPlace& place,
                          const std::function<void(TypeReference& reference, const MetadataPlace& place)>& change);
    // RemoveVersion() and SetVersion() change the version of this record and of its references. `nextTypeVersion` only
    // loses its version, and only if it names the record's own type.
    void RemoveVersion();
    void SetVersion(const VersionsByName& versions, const MetadataPlace& place);
};

} // namespace Qz::Serialization
