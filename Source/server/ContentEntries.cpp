// Adds versions of the content before players need them, and removes them when no player uses them any more.
#include "content/patches/Logger.h"
#include "runtime/io/Base64.h"
#include "server/ServerHost.h"

namespace Brackwen::Server {

using DCC::Shared::HashToConfigs;

std::string ServerHost::OnStaticDataChanged(Text compiledContent, Text staticHash) {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        Print("Initializing static data");
        _versions->SetStatic(DecodeBase64(compiledContent), std::string(staticHash));
        Print("Static data initialized");
        return {.data = staticHash};
    });
}

std::string ServerHost::HasDataFor(Text staticHash, Text dynamicHash) {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        const std::string key = ProtoDataStore_Multi::Combine(staticHash, dynamicHash);
        if (_versions->Store->Has(staticHash, dynamicHash)) return {.data = key};
        return {.failure = key};
    });
}

namespace {

// Throws if a file of a patch isn't a JSON object. Players who started a session without the file would lose the
// events, quests and offers that it adds.
void RequireContent(const std::string& name, const std::string& content) {
    try {
        if (JsonValue::Parse(content).Is<JsonObject>()) return;
    } catch (const FormatException&) {
    }
    throw FormatException(Format("'{0}' has to be a JSON object, like each file of a patch", name));
}

struct PatchFiles {
    HashToConfigs byHash;
    Dictionary<std::string, std::string> hashes; // the files' hashes by name

    explicit PatchFiles(const JsonArray& list) {
        for (const JsonValue& file : list) {
            // An entry may be invalid if, for example, its file was encoded twice or couldn't be fetched.
            if (!file.Is<JsonObject>()) throw FormatException("Each file of a patch has to be a JSON object");
            const auto text = [&](std::string_view key) { return file[key].As<std::string>(); };
            RequireContent(text("name"), text("content"));
            if (const DCC::Shared::DCCConfig* other = byHash.Find(text("hash")))
                throw ArgumentException(Format("'{0}' has the same hash as '{1}'", text("name"), other->name));
            byHash.Add(text("hash"), {text("name"), text("hash"), text("content")});
            hashes.Add(text("name"), text("hash"));
        }
    }
};

// Returns the segment that each file was made for, by the file's hash. `json` contains the segments by file name, as in
// {"rooms": ["whales"]}. A file can only have one segment.
ContentVersions::Segments ReadSegments(const JsonValue& json, const PatchFiles& files) {
    ContentVersions::Segments byHash;
    const auto* object = json.TryAs<JsonObject>();
    if (!object) return byHash;
    for (const auto& [name, segments] : *object) {
        const std::string* hash = files.hashes.Find(name);
        if (!hash) throw KeyNotFoundException(Format("[SERVER] Missing {0} in manifest response!", name));
        const auto& list = segments.As<JsonArray>();
        if (list.Count() > 1)
            DCC::Shared::Logger::LogError(
                Format("[SERVER] WARNING: Config file `{0}` should NOT be under {1} overlays. "
                       "This may cause errors in overriding segmented data!",
                       name, list.Count()));
        if (!list.IsEmpty()) byHash.Add(*hash, list[0].As<std::string>());
    }
    return byHash;
}

} // namespace

std::string ServerHost::AddData(Text staticHash, Text dynamicHash, Text configs, Text segments) {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        if (_versions->Store->Has(staticHash, dynamicHash)) return {};
        const JsonValue list = JsonValue::Parse(configs);
        if (!list.Is<JsonArray>())
            throw FormatException(Format("Failed to deserialize configsStr of {0} into a List<object>",
                                         ProtoDataStore_Multi::Combine(staticHash, dynamicHash)));
        const PatchFiles files(list.As<JsonArray>());
        const JsonValue overlays = segments.empty() ? JsonValue() : JsonValue::Parse(segments);
        _versions->Add(std::string(staticHash), std::string(dynamicHash), files.byHash, ReadSegments(overlays, files));
        return {};
    });
}

std::string ServerHost::RemoveDCC(Text staticHash, Text dynamicHash) {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        _versions->Store->Remove(staticHash, dynamicHash);
        return {.data = staticHash};
    });
}

std::string ServerHost::RemoveSegmentTrackerDCC(Text dynamicHash) {
    return Answer("", [&]() -> ResultEnvelope {
        RequireStarted();
        _versions->Trackers->Remove(dynamicHash);
        return {.data = dynamicHash};
    });
}

} // namespace Brackwen::Server
