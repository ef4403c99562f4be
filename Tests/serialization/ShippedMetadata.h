#pragma once
// Checks that the metadata shipped with this build contains all type versions that this build writes. Later builds
// can't read data in versions that aren't recorded.
//
//     TEST(ShippedMetadata, ContainsAllTypesOfTheGame) {
//         RegisterMetaTypes();
//         ExpectTypesAreRecorded({"Brackwen.Sim."});           // prefixes of the full names of the layer's types
//     }
//
// If you changed types on purpose and are about to ship the change, run the tests with QZ_RECORD_VERSIONS=1. This adds
// the new versions to the metadata file. Recorded versions are kept forever, so record each change only once, when it
// is final. If you change a type again before any data was written in its new version, remove the new record first. If
// two branches have recorded the same version of a type, keep only the record that was shipped, and record again.
//
// Renaming loses data. Players lose the content of renamed members and classes, and a renamed enumerator is read as the
// first one. To rename a member or an enumerator, only change its name in the code, and keep its serialized name:
// type.Field("_old", &Self::_new), type.Enumerator("Old", Color::New). To rename a class, add the new name to the
// newest record of the old one: "next_type_version": "Game.NewName:1". If the type of a member changes and the old type
// can't be converted to the new one, for example a list to a dictionary, add a conversion function
// (serialization/transforms/TypeDataConverter.h).
//
// A value can't be read at all if it contains an object of a class that no longer exists. Keep the description of every
// class that players' data may contain, even if the class is no longer used.
#include "runtime/io/Files.h"
#include "serialization/Versioning.h"
#include "serialization/metadata/VersionData.h"
#include "serialization/registration/RegisterTypes.h"
#include "serialization/transforms/TypeDataConverter.h"

#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <sys/file.h>
#include <unistd.h>

namespace Qz::Serialization {

inline std::string ShippedMetadataPath() {
    return std::filesystem::path(__FILE__).parent_path() / "../../Source/serialization/data/serialization.json";
}

// Returns the metadata with the current versions of the given types added in front of the older ones.
inline JsonObject AddVersions(const JsonObject& metadata, const std::vector<std::string>& typeNames) {
    VersionData data = CreateVersionData(metadata);
    for (const std::string& name : typeNames) {
        auto type = std::find_if(data.begin(), data.end(), [&](const auto& each) { return each.first == name; });
        if (type == data.end()) type = data.insert(type, {name, {}});
        const TypeRecord& record = TypeRegistry::FindOrAdd(name);
        type->second.insert(type->second.begin(), DescribeVersion(*record.current, SerializationUtil::IsVersionedType));
        // If this type has replaced others, their records must refer to its newest version. Without a custom transform,
        // a type can only be replaced in the last step of a conversion.
        for (auto& [former, records] : data)
            for (VersionRecord& each : records)
                if (former != name && each.nextTypeVersion && each.nextTypeVersion->name == name)
                    each.nextTypeVersion->version = record.current->version;
    }
    return ToDocument(data, VersionDataFormat::Verbose);
}

// Returns whether values of the former version, including their content, can be converted to the current version.
inline bool ConvertsWithoutLoss(const TypeVersionInfo& former, const TypeVersionInfo& now) {
    if (now.IsAssignableFrom(&former)) return true;
    if (!TypeDataConverter::FindTransform(former, now)) return false;
    if (former.element && now.element) return ConvertsWithoutLoss(*former.element, *now.element);
    if (former.isBuiltin || !former.definition || former.definition != now.definition) return true;
    return std::ranges::equal(former.members, now.members, [](const auto& a, const auto& b) {
        return !a.version || !b.version || ConvertsWithoutLoss(*a.version, *b.version);
    });
}

// Returns the members and enumerators that the new versions lose compared to the last recorded ones.
inline std::vector<std::string> ListLostMembers(const std::vector<std::string>& typeNames) {
    std::vector<std::string> lost;
    for (const std::string& name : typeNames) {
        const TypeRecord& record = TypeRegistry::FindOrAdd(name);
        if (record.versions.empty()) continue;
        if (const EnumerationData *now = record.current->enumeration.get(),
            *former = record.versions.back()->enumeration.get();
            now && former)
            for (const auto& [word, number] : former->values)
                if (!now->FindValue(word)) lost.push_back(name + '.' + word);
        const std::vector<MemberVersionInfo>& members = record.current->members;
        for (const MemberVersionInfo& former : record.versions.back()->members) {
            const auto now = std::ranges::find(members, former.name, &MemberVersionInfo::name);
            if (now == members.end() || (now->version && !ConvertsWithoutLoss(*former.version, *now->version)))
                lost.push_back(name + '.' + former.name);
        }
    }
    return lost;
}

// Prevents the test programs of several layers from recording versions at the same time.
struct RecordingLock {
    const int folder = open(std::filesystem::path(ShippedMetadataPath()).parent_path().c_str(), O_RDONLY);
    RecordingLock() { flock(folder, LOCK_EX); }
    ~RecordingLock() { close(folder); }
};

inline void ExpectTypesAreRecorded(const std::vector<std::string>& beginnings) {
    const RecordingLock lock;
    struct Cleared {
        ~Cleared() { TypeRegistry::Clear(); } // other tests must see neither these versions nor a failed registration
    } cleared;
    const std::string path = ShippedMetadataPath();
    const JsonValue metadata = JsonValue::Parse(FileExists(path) ? ReadTextFile(path) : "{}");
    TypeRegistry::RegisterSerializedTypes(&metadata.As<JsonObject>());
    std::vector<std::string> missing;
    for (const std::string& version : TypeRegistry::ListNewVersions())
        for (const std::string& beginning : beginnings)
            if (version.starts_with(beginning) &&
                version.find("Test.") == std::string::npos) // test types aren't shipped
                missing.push_back(version.substr(0, version.rfind(':')));
    const std::vector<std::string> lost = ListLostMembers(missing);
    const std::string loss =
        lost.empty() ? "" : "Players would lose the content of " + testing::PrintToString(lost) + ". ";
    if (!missing.empty() && std::getenv("QZ_RECORD_VERSIONS")) {
        const JsonValue added = AddVersions(metadata.As<JsonObject>(), missing);
        std::ofstream(path) << added.ToJson(true) << '\n';
        std::cout << loss << '\n';
        missing.clear();
    }
    EXPECT_THAT(missing, testing::IsEmpty())
        << "The metadata must contain these types, which are new or have changed. " << loss
        << "See ShippedMetadata.h. If you are about to ship the change, record it: "
           "QZ_RECORD_VERSIONS=1 ./test 'ShippedMetadata.*'. If an earlier form of the change is already recorded, "
           "remove that record first.";
}

} // namespace Qz::Serialization
