#pragma once
// The default value of one version of a type, kept as data because the code that created it may be gone. Members that a
// later version has added get their values from here when older data is read.
//
//     if (const VersionTypeData* blank = VersionTypeData::Of(version))       // of a recorded version or a current one
//         record.Set("version_type_data", blank->ToJson(writeType));
//     VersionTypeData::Record(version, [=, &version] {                       // read when it is first needed
//         return VersionTypeData::FromJson(data, version, "version_type_data", readType);
//     });
//
// In JSON it has a "type"; then "members" by index or "elements", or the "value" of a builtin type (BuiltinData.h):
//
//     {"type": "Game.Purse:2", "members": {"1": {"type": "System.Int32:1", "value": 5}}}
//
// Members that hold the default of their type are left out. The caller decides how a type is written.
#include "runtime/json/JsonValue.h"
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

struct VersionTypeData {
    const TypeVersionInfo* version = nullptr;              // of the value's type, which may be a derived one
    Value value;                                           // for builtin types; for an enumeration, the integer
    std::vector<std::unique_ptr<VersionTypeData>> members; // by index; null, or beyond the end: the default
    std::vector<std::unique_ptr<VersionTypeData>> elements;

    using WriteType = std::function<JsonValue(const TypeVersionInfo& version)>;
    using ReadType = std::function<const TypeVersionInfo&(const JsonValue& type, const std::string& path)>;
    using ChangeType = std::function<JsonValue(const JsonValue& type, const std::string& path)>;

    // Returns null if the value is the default of its declared type.
    static std::unique_ptr<VersionTypeData> Capture(const TypeVersionInfo& declared, const Value& value);

    JsonValue ToJson(const WriteType& writeType) const;
    // Exceptions name `owner` and `path` as the source of the data.
    static std::unique_ptr<VersionTypeData> FromJson(const JsonValue& data, const TypeVersionInfo& owner,
                                                     const std::string& path, const ReadType& readType);
    // The same data with every "type" changed.
    static JsonValue ChangeTypes(const JsonValue& data, const std::string& path, const ChangeType& change);

    // Creates the value again, for a place of the declared type.
    ITypeValue& Restore(ValueTree& tree, const TypeVersionInfo& declared) const;

    // The data of the version, or null. For a current version, it is taken from a new value.
    static const VersionTypeData* Of(const TypeVersionInfo& version);
    static const VersionTypeData* OfMember(const TypeVersionInfo& version, size_t index);
    static void Record(const TypeVersionInfo& version, std::function<std::unique_ptr<VersionTypeData>()> read);
};

// Creates the default value for a place that is declared with this version.
ITypeValue& MakeDefault(ValueTree& tree, const TypeVersionInfo& version);

} // namespace Qz::Serialization
