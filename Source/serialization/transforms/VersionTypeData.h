#pragma once
// What a new value of some version holds, as data that outlives the code that made it: members that a later version
// added are filled from it when older data is read.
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
// Left out is what equals the default of its type. How a type is written is up to the caller.
#include "runtime/json/JsonValue.h"
#include "serialization/tree/ITypeValue.h"

namespace Qz::Serialization {

struct VersionTypeData {
    const TypeVersionInfo* version = nullptr; // what the value is, which may be more than its place is declared as
    Value value;                              // of a builtin type; of an enumeration the integer
    std::vector<std::unique_ptr<VersionTypeData>> members; // by index, as far as there are any; null: the default
    std::vector<std::unique_ptr<VersionTypeData>> elements;

    using WriteType = std::function<JsonValue(const TypeVersionInfo& version)>;
    using ReadType = std::function<const TypeVersionInfo&(const JsonValue& type, const std::string& path)>;
    using ChangeType = std::function<JsonValue(const JsonValue& type, const std::string& path)>;

    // Null if all of it is the default of the type that its place is declared as.
    static std::unique_ptr<VersionTypeData> Capture(const TypeVersionInfo& declared, const Value& value);

    JsonValue ToJson(const WriteType& writeType) const;
    // `owner` and `path` say in failures where the data comes from.
    static std::unique_ptr<VersionTypeData> FromJson(const JsonValue& data, const TypeVersionInfo& owner,
                                                     const std::string& path, const ReadType& readType);
    // The same data with every "type" changed.
    static JsonValue ChangeTypes(const JsonValue& data, const std::string& path, const ChangeType& change);

    // For what stands at a place that is declared so.
    ITypeValue& Restore(ValueTree& tree, const TypeVersionInfo& declared) const;

    // Null if nothing is known. That of a current version comes from a new value.
    static const VersionTypeData* Of(const TypeVersionInfo& version);
    static const VersionTypeData* OfMember(const TypeVersionInfo& version, size_t index);
    static void Record(const TypeVersionInfo& version, std::function<std::unique_ptr<VersionTypeData>()> read);
};

// What a place of that version holds if nobody says otherwise.
ITypeValue& MakeDefault(ValueTree& tree, const TypeVersionInfo& version);

} // namespace Qz::Serialization
