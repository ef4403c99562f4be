#pragma once
// Maps each version of the game to the hashes of its manifests.
//
//     const VersionMapping versions = VersionMapping::Parse(text);
//     if (const VersionManifests* mine = versions.Find("0.1")) Fetch(mine->StableManifest);
//
//     {"versionManifestMappingDataCollection": {"0.1": {"StableManifest": "a7", "LiveopsManifest": "b2",
//                                                       "GameManifest": "c9"}}}
#include "content/Names.h"
#include "runtime/collections/Dictionary.h"

namespace Brackwen::Client {

struct VersionManifests {
    std::string StableManifest, LiveopsManifest, GameManifest;
};

class VersionMapping {
public:
    // Ignores the case of member names. Throws FormatException if the text is invalid.
    static VersionMapping Parse(std::string_view text);
    static std::string FileName(std::string_view appVersion); // file name of the mapping on the server

    const VersionManifests* Find(std::string_view appVersion) const { return _versions.Find(appVersion); }

private:
    Dictionary<std::string, VersionManifests> _versions;
};

} // namespace Brackwen::Client
