#include "serialization/metadata/VersionRecord.h"

#include "runtime/text/Collation.h"
#include "serialization/SerializationException.h"
#include "serialization/metadata/DataNode.h"
#include "serialization/transforms/VersionTypeData.h"

#include <algorithm>

namespace Qz::Serialization {

namespace {

// Calls visit(key, field) for each field of a record, in document order.
#define QZ_KEY(NAME)                                                                                                   \
    {                                                                                                                  \
        static const std::string sKey = DataNode::FormatKey(#NAME);                                                    \
        visit(sKey, record.NAME);                                                                                      \
    }
template<class Record, class Visit> void VisitFields(Record& record, const Visit& visit) {
    if constexpr (std::same_as<std::remove_const_t<Record>, MemberRecord>) {
        QZ_KEY(name)
        QZ_KEY(type)
        QZ_KEY(declaringTypeDepth)
        QZ_KEY(typeVersion)
    } else {
        QZ_KEY(typeName)
        QZ_KEY(typeID)
        QZ_KEY(typeVersion)
        QZ_KEY(assemblyQualifiedName)
        QZ_KEY(enum_)
        QZ_KEY(members)
        QZ_KEY(versionTypeData)
        QZ_KEY(nextTypeVersion)
        QZ_KEY(baseTypeVersion)
        QZ_KEY(interfaceTypeVersions)
        QZ_KEY(elementTypeVersion)
        QZ_KEY(isInterface)
        QZ_KEY(isAssignableFromNull)
        QZ_KEY(isCollectionType)
        QZ_KEY(isValueType)
        QZ_KEY(isGenericTypeDefinition)
        QZ_KEY(genericParameterCount)
    }
}
#undef QZ_KEY

// These convert a field to JSON. The result is null if the document omits the field.
JsonValue ToValue(const std::string& text) { return text.empty() ? JsonValue() : JsonValue(text); }
JsonValue ToValue(int32_t number) { return number ? JsonValue(number) : JsonValue(); }
JsonValue ToValue(bool flag) { return flag ? JsonValue(true) : JsonValue(); }
JsonValue ToValue(const JsonValue& data) { return data; }
JsonValue ToValue(const std::optional<int32_t>& number) { return number ? JsonValue(*number) : JsonValue(); }
JsonValue ToValue(const TypeReference& reference) { return ToValue(reference.ToString()); }
JsonValue ToValue(const MemberRecord& member);
JsonValue ToValue(const EnumerationRecord& enumeration) {
    JsonObject data{{"underlying_type", ToValue(enumeration.underlyingType)},
                    {"default_value", enumeration.defaultValue}};
    if (enumeration.flags) data.Set("flags", true);
    JsonObject values;
    for (const auto& [name, value] : enumeration.values) values.Set(name, value);
    data.Set("values", values.IsEmpty() ? JsonValue() : JsonValue(values));
    return data;
}
template<class T> JsonValue ToValue(const std::optional<T>& record) { return record ? ToValue(*record) : JsonValue(); }
template<class T> JsonValue ToValue(const std::vector<T>& records) {
    if (records.empty()) return {};
    JsonArray list;
    for (const T& record : records) list.Add(ToValue(record));
    return list;
}

template<class Record> JsonObject WriteFields(const Record& record) {
    JsonObject data;
    VisitFields(record, [&](const std::string& key, const auto& field) {
        JsonValue value = ToValue(field);
        if (!value.IsNull()) data.Set(key, std::move(value));
    });
    return data;
}
JsonValue ToValue(const MemberRecord& member) { return WriteFields(member); }

void FromValue(const JsonValue& data, std::string& text, const MetadataPlace&) { text = DataNode::ReadText(data); }
void FromValue(const JsonValue& data, int32_t& number, const MetadataPlace&) {
    number = DataNode::ReadNumber(data).value_or(0);
}
void FromValue(const JsonValue& data, bool& flag, const MetadataPlace&) { flag = DataNode::ReadFlag(data); }
void FromValue(const JsonValue& data, JsonValue& to, const MetadataPlace&) {
    if (!data.IsNull()) to = data.As<JsonObject>();
}
void FromValue(const JsonValue& data, std::optional<int32_t>& number, const MetadataPlace&) {
    number = DataNode::ReadNumber(data);
}
void FromValue(const JsonValue& data, TypeReference& reference, const MetadataPlace& place) {
    reference = TypeReference::FromData(data, place);
}
void FromValue(const JsonValue& data, MemberRecord& member, const MetadataPlace& place);
void FromValue(const JsonValue& data, EnumerationRecord& enumeration, const MetadataPlace&) {
    const auto& object = data.As<JsonObject>();
    enumeration.underlyingType = DataNode::ReadText(object["underlying_type"]);
    enumeration.defaultValue = DataNode::ReadNumber(object["default_value"]).value_or(0);
    enumeration.flags = DataNode::ReadFlag(object["flags"]);
    if (object["values"].IsNull()) return;
    for (const auto& [name, value] : object["values"].As<JsonObject>())
        enumeration.values.emplace_back(name, DataNode::ReadNumber(value).value_or(0));
    enumeration.SortValues();
}
template<class T> void FromValue(const JsonValue& data, std::optional<T>& record, const MetadataPlace& place) {
    if (!data.IsNull()) FromValue(data, record.emplace(), place);
}
template<class T> void FromValue(const JsonValue& data, std::vector<T>& records, const MetadataPlace& place) {
    const JsonArray* list = data.TryAs<JsonArray>();
    for (size_t i = 0; list && i < list->Count(); ++i) FromValue((*list)[i], records.emplace_back(), place.Index(i));
}

template<class Record> void ReadFields(const JsonObject& data, Record& record, const MetadataPlace& place) {
    VisitFields(record, [&](const std::string& key, auto& field) { FromValue(data[key], field, place.Key(key)); });
}
void FromValue(const JsonValue& data, MemberRecord& member, const MetadataPlace& place) {
    if (data.IsNull()) throw SerializationDataException(place.FormatError("bad data"));
    ReadFields(data.As<JsonObject>(), member, place);
}

} // namespace

void EnumerationRecord::SortValues() {
    std::sort(values.begin(), values.end(), [](const auto& a, const auto& b) {
        return a.second != b.second ? a.second < b.second : CompareNames(a.first, b.first) < 0;
    });
}

JsonObject VersionRecord::ToData() const { return WriteFields(*this); }

VersionRecord VersionRecord::FromData(const JsonObject& data) {
    const std::string name = DataNode::ReadText(data["type_name"]);
    return FromData(data, MetadataPlace(name, DataNode::ReadNumber(data["type_version"])));
}

VersionRecord VersionRecord::FromData(const JsonObject& data, const MetadataPlace& place) {
    VersionRecord record;
    ReadFields(data, record, place);
    return record;
}

void VersionRecord::ForEachReference(
    const MetadataPlace& place,
    const std::function<void(TypeReference& reference, const MetadataPlace& place)>& change) {
    if (baseTypeVersion) change(*baseTypeVersion, place.Key("base_type_version"));
    if (elementTypeVersion) change(*elementTypeVersion, place.Key("element_type_version"));
    if (!versionTypeData.IsNull())
        versionTypeData = VersionTypeData::ChangeTypes(
            versionTypeData, "version_type_data", [&](const JsonValue& type, const std::string& path) -> JsonValue {
                const MetadataPlace at = place.Key(path);
                TypeReference reference = TypeReference::FromData(type, at);
                change(reference, at);
                return reference.ToString();
            });
    for (size_t i = 0; i < members.size(); ++i)
        if (members[i].typeVersion) change(*members[i].typeVersion, place.Key("members").Index(i).Key("type_version"));
}

void VersionRecord::RemoveVersion() {
    typeVersion.reset();
    if (nextTypeVersion && nextTypeVersion->name == typeName) nextTypeVersion->RemoveVersion();
    ForEachReference({}, [](TypeReference& reference, const MetadataPlace&) { reference.RemoveVersion(); });
}

void VersionRecord::SetVersion(const VersionsByName& versions, const MetadataPlace& place) {
    TypeReference own{.name = typeName};
    own.SetVersion(versions, place);
    typeVersion = own.version;
    ForEachReference(place,
                     [&](TypeReference& reference, const MetadataPlace& at) { reference.SetVersion(versions, at); });
}

} // namespace Qz::Serialization
