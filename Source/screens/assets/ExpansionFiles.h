#pragma once
// Downloads that the app store has delivered with the game, in separate files ("*<package>.obb"). Content that is
// missing in the cache is read from these files, and needn't be downloaded.
//
//     co_await SaveContentFromExpansionFile(assets, {.folder = obbFolder, .package = "com.example.bingo"}, showPart);
//
// The format: the bundles (a count, then the hash, size and content of each), the hashes of packages (after their
// count), and the files of those packages (a count, then the path, size and content of each). A file that can't be read
// is skipped. An IOException means that there is no room for its content.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

struct ExpansionFiles {
    std::string folder; // empty if the app store has delivered none
    std::string package;
};

// These are published on the presentation domain if something is missing.
struct OBBUnpackStartedEvent {
    static void Describe(DescriptionOf<OBBUnpackStartedEvent>& type);
};
struct OBBUnpackCompletedEvent {
    int64_t Bytes = 0; // the size of all files that were missing before
    static void Describe(DescriptionOf<OBBUnpackCompletedEvent>& type);
};

Task<> SaveContentFromExpansionFile(Ref<AssetManager> assets, ExpansionFiles files,
                                    std::function<void(float)> reportProgress = nullptr);

} // namespace Brackwen::Client
