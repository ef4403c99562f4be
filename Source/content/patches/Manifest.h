#pragma once
// Lists the files that make up one version of a content patch, and the player segments that they were made for.
//
//     Manifest manifest = Manifest::From(reply["configs"], reply["hash"], Manifest::Source::LATEST_ONLINE, segments);
//     if (manifest.HasFileHash("a1b2")) …
//     WriteFile(path, manifest.ToString());
//     std::optional<Manifest> last = Manifest::Deserialize(ReadTextFile(path));
#include "content/patches/DCCConfig.h"
#include "runtime/json/JsonValue.h"

namespace DCC::Shared {

struct Manifest {
    enum class Source : int32_t { UNKNOWN, LATEST_ONLINE, LATEST_LOCAL, FALLBACK };
    using Texts = Dictionary<std::string, std::string>;

    // `segmentedData` lists the segments of each file that isn't for all players: {"rooms": ["whales"]}. Throws
    // KeyNotFoundException if a listed file isn't in `configs`.
    static Manifest From(const JsonObject& configs, std::string hash, Source source, const JsonObject& segmentedData);
    static Manifest From(const HashToConfigs& configs, std::string hash, Source source,
                         const JsonObject& segmentedData);
    // Parses the output of ToString(). Returns nullopt for an empty string, and throws for any other text. The segments
    // of the files aren't stored.
    static std::optional<Manifest> Deserialize(std::string_view text);
    std::string ToString() const;

    bool HashFileName(std::string_view name) const { return configs.Contains(name); }
    bool HasFileHash(std::string_view fileHash) const;
    std::string GetSegmentInString() const;          // for example: a,b
    std::string GetSegmentInSerializeString() const; // for example: ["a", "b"], or an empty string

    void Clear();                     // removes the files and the hash
    void Copy(const Manifest& other); // copies everything except the source

    Texts configs; // the hash of each file, by file name
    std::string hash;
    Source source = Source::UNKNOWN;
    std::vector<std::string> segments;
    Texts fileHashToSegment;

private:
    void AddSegments(const JsonObject& segmentedData);
};

void Describe(DescriptionOf<Manifest::Source>& type);

} // namespace DCC::Shared
