#pragma once
// Checks that everything that this build stores is recorded in the metadata it ships with. A later build can't read the
// rest.
//
//     TEST(ShippedMetadata, KnowsTheGame) {
//         RegisterMetaTypes();
//         ExpectRecorded({"Brackwen.Sim."});           // how the full names of the layer's types begin
//     }
//
// If types changed on purpose, and the change is about to be shipped, run the tests with QZ_RECORD_VERSIONS=1, which
// adds the new versions to the file. They stay there for ever, so record a change once, when it is ready. If you change
// a type again before anything was stored with it, remove its new record first.
//
// Players lose the content of a member or class that has another name in the new version. A value whose enumerator has
// another name becomes the first enumerator. Members and enumerators can keep their stored names, whatever the code
// calls them: type.Field("_old", &Self::_new), type.Enumerator("Old", Color::New). If a class has a new name, add it to
// the newest record of the old one: "next_type_version": "Game.NewName:1". If a member's new type can't be converted
// from the old one, such as a dictionary from a list, add a function that does it
// (serialization/transforms/TypeDataConverter.h).
//
// A value with an object of a class that the program lacks can't be read at all. So keep the description of a stored
// class even if it is no longer used.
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

// Returns the document with the current version of each of the types added, before the older ones.
inline JsonObject AddVersions(const JsonObject& metadata, const std::vector<std::string>& typeNames) {
    VersionData data = CreateVersionData(metadata);
    for (const std::string& name : typeNames) {
        auto type = std::find_if(data.begin(), data.end(), [&](const auto& each) { return each.first == name; });
        if (type == data.end()) type = data.insert(type, {name, {}});
        const TypeRecord& record = TypeRegistry::FindOrAdd(name);
        type->second.insert(type->second.begin(), DescribeVersion(*record.current, SerializationUtil::IsVersionedType));
        // Records of types that this one has replaced must lead to its newest version: without a custom transform, a
        // change of the name can only be the last step of a conversion.
        for (auto& [former, records] : data)
            for (VersionRecord& each : records)
                if (former != name && each.nextTypeVersion && each.nextTypeVersion->name == name)
                    each.nextTypeVersion->version = record.current->version;
    }
    return ToDocument(data, VersionDataFormat::Verbose);
}

// Whether values of the former version, with everything in them, can be converted to the current version.
inline bool IsKept(const TypeVersionInfo& former, const TypeVersionInfo& now) {
    if (now.IsAssignableFrom(&former)) return true;
    if (!TypeDataConverter::FindTransform(former, now)) return false;
    if (former.element && now.element) return IsKept(*former.element, *now.element);
    if (former.isBuiltin || !former.definition || former.definition != now.definition) return true;
    return std::ranges::equal(former.members, now.members, [](const auto& a, const auto& b) {
        return !a.version || !b.version || IsKept(*a.version, *b.version);
    });
}

// Returns the members and enumerators of the last recorded versions whose content is lost in the new versions.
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
            if (now == members.end() || (now->version && !IsKept(*former.version, *now->version)))
                lost.push_back(name + '.' + former.name);
        }
    }
    return lost;
}

// The test programs of several layers may record at the same time, so they take turns.
struct RecordingLock {
    const int folder = open(std::filesystem::path(ShippedMetadataPath()).parent_path().c_str(), O_RDONLY);
    RecordingLock() { flock(folder, LOCK_EX); }
    ~RecordingLock() { close(folder); }
};

inline void ExpectRecorded(const std::vector<std::string>& beginnings) {
    const RecordingLock lock;
    struct Cleared {
        ~Cleared() { TypeRegistry::Clear(); } // other tests must not see these versions, nor a failure
    } cleared;
    const std::string path = ShippedMetadataPath();
    const JsonValue metadata = JsonValue::Parse(FileExists(path) ? ReadTextFile(path) : "{}");
    TypeRegistry::RegisterSerializedTypes(&metadata.As<JsonObject>());
    std::vector<std::string> missing;
    for (const std::string& version : TypeRegistry::ListNewVersions())
        for (const std::string& beginning : beginnings)
            if (version.starts_with(beginning) &&
                version.find("Test.") == std::string::npos) // types of tests aren't shipped
                missing.push_back(version.substr(0, version.rfind(':')));
    const std::vector<std::string> lost = ListLostMembers(missing);
    const std::string loss =
        lost.empty() ? "" : "Players lose what they have in " + testing::PrintToString(lost) + ". ";
    if (!missing.empty() && std::getenv("QZ_RECORD_VERSIONS")) {
        const JsonValue added = AddVersions(metadata.As<JsonObject>(), missing);
        std::ofstream(path) << added.ToJson(true) << '\n';
        std::cout << loss << '\n';
        missing.clear();
    }
    EXPECT_THAT(missing, testing::IsEmpty())
        << "These types changed, or are new. " << loss
        << "ShippedMetadata.h says what helps. If the change is meant to be shipped, record it: "
           "QZ_RECORD_VERSIONS=1 ./test 'ShippedMetadata.*'. If it was recorded before in an earlier form, take that "
           "back first.";
}

} // namespace Qz::Serialization
