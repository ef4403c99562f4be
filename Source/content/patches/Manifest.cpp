#include "content/patches/Manifest.h"

#include "content/patches/Logger.h"
#include "content/patches/ParseEnumerator.h"
#include "core/helpers/UntypedData.h"
#include "runtime/collections/HashSet.h"
#include "runtime/text/Format.h"
#include "runtime/text/Strings.h"
#include "runtime/types/Describe.h"

namespace DCC::Shared {

QZ_ENUMERATION(Manifest::Source, UNKNOWN, LATEST_ONLINE, LATEST_LOCAL, FALLBACK)

static void AddConfigs(Manifest& manifest, const JsonObject& configs) {
    for (const auto& [name, fileHash] : configs)
        manifest.configs[name] = fileHash.IsNull() ? std::string() : ConvertTo<std::string>(ViewOf(fileHash));
}

Manifest Manifest::From(const JsonObject& configs, std::string hash, Source source, const JsonObject& segmentedData) {
    Manifest manifest{.hash = std::move(hash), .source = source};
    AddConfigs(manifest, configs);
    manifest.AddSegments(segmentedData);
    return manifest;
}

Manifest Manifest::From(const HashToConfigs& configs, std::string hash, Source source,
                        const JsonObject& segmentedData) {
    JsonObject fileHashes;
    for (const auto& [fileHash, config] : configs) fileHashes.Set(config.name, config.hash);
    return From(fileHashes, std::move(hash), source, segmentedData);
}

void Manifest::AddSegments(const JsonObject& segmentedData) {
    if (segmentedData.IsEmpty()) return Logger::Log("Not in any segments.");
    HashSet<std::string> known;
    for (const auto& [name, value] : segmentedData) {
        const std::string* fileHash = configs.Find(name);
        if (!fileHash) throw KeyNotFoundException("Missing " + name + " in manifest response!");
        const JsonArray& names = value.As<JsonArray>();
        if (names.Count() > 1)
            Logger::LogError(Format("WARNING: Config file `{0}` should NOT be under {1} overlays. This may cause "
                                    "errors in overriding segmented data!",
                                    name, names.Count()));
        if (!names.IsEmpty()) fileHashToSegment[*fileHash] = names[0].As<std::string>();
        for (const JsonValue& segment : names)
            if (known.Add(segment.As<std::string>())) segments.push_back(segment.As<std::string>());
    }
}

std::optional<Manifest> Manifest::Deserialize(std::string_view text) {
    if (text.empty()) return {};
    const JsonValue document = JsonValue::Parse(text);
    const auto& json = document.As<JsonObject>();
    Manifest manifest;
    AddConfigs(manifest, GetAndConvert<JsonObject>(json, "configs"));
    manifest.hash = GetAndConvert<std::string>(json, "hash");
    const auto sourceName = GetAndConvert<std::string>(json, "source");
    const auto source = ParseEnumerator<Source>(sourceName);
    if (!source) throw FormatException("A manifest can't come from '" + sourceName + "'.");
    manifest.source = *source;
    for (const JsonValue& segment : GetAndConvert<JsonArray>(json, "segments"))
        manifest.segments.push_back(segment.As<std::string>());
    return manifest;
}

std::string Manifest::ToString() const {
    JsonObject files;
    for (const auto& [name, fileHash] : configs) files.Set(name, fileHash);
    return Format(R"({{"hash":{0},"source":"{1}","configs":{2},"segments":{3}}})", JsonValue(hash), source,
                  JsonValue(std::move(files)), segments.empty() ? "[]" : GetSegmentInSerializeString());
}

bool Manifest::HasFileHash(std::string_view fileHash) const {
    return std::ranges::any_of(configs, [&](const auto& config) { return config.second == fileHash; });
}

std::string Manifest::GetSegmentInString() const { return Join(segments, ","); }
std::string Manifest::GetSegmentInSerializeString() const {
    if (segments.empty()) return {};
    return '[' + Join(std::vector<JsonValue>(segments.begin(), segments.end()), ", ") + ']';
}

void Manifest::Clear() {
    configs.Clear();
    hash.clear();
}

void Manifest::Copy(const Manifest& other) {
    const Source own = source;
    *this = other;
    source = own;
}

void Filter(HashToConfigs& configs, const Manifest& manifest) {
    HashSet<std::string> listed;
    for (const auto& [name, fileHash] : manifest.configs) listed.Add(fileHash);
    configs.RemoveWhere([&](const auto& config) { return !listed.Contains(config.first); });
}

} // namespace DCC::Shared
