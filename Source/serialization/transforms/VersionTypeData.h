#pragma once
// The default value of one version of a type. It is recorded as data, because later builds may lack the code that
// created it. When older data is converted, members that this version added get their values from here.
//
//     if (const VersionTypeData* blank = VersionTypeData::Of(version))       // for recorded and current versions
//         record.Set("version_type_data", blank->ToJson(writeType));
//     VersionTypeData::SetLoader(version, [=, &version] {
//         return VersionTypeData::FromJson(data, version, "version_type_data", readType);
//     });
//
// The JSON form contains the "type". In addition, it contains "members" by index and "elements", or the "value" of a
// builtin type (BuiltinData.h):
//
//     {"type": "Game.Purse:2", "members": {"1": {"type": "System.Int32:1", "value": 5}}}
//
// Members with the default value of their type are omitted. The caller decides how types are written.
#include "runtime/json/JsonValue.h"
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

struct VersionTypeData {
    const TypeVersionInfo* version = nullptr;              // version of the value's actual type
    Value value;                                           // only for builtin types and enumerations (as an integer)
    std::vector<std::unique_ptr<VersionTypeData>> members; // by index; missing and null members have the default value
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
    // Returns the same data with each "type" replaced with the result of `change`.
    static JsonValue ChangeTypes(const JsonValue& data, const std::string& path, const ChangeType& change);

    // Recreates the value for a place of the declared type.
    ITypeValue& Restore(ValueTree& tree, const TypeVersionInfo& declared) const;

    // Returns the default value of the version, or null if it has none. For a current version, this is captured from a
    // newly created value.
    static const VersionTypeData* Of(const TypeVersionInfo& version);
    static const VersionTypeData* OfMember(const TypeVersionInfo& version, size_t index);
    // Sets the function that loads the version's default value. `read` is called when the value is first needed.
    static void SetLoader(const TypeVersionInfo& version, std::function<std::unique_ptr<VersionTypeData>()> read);
};

// Creates the default value for a place that is declared with this version.
ITypeValue& MakeDefault(ValueTree& tree, const TypeVersionInfo& version);

} // namespace Qz::Serialization
