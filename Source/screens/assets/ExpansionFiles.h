#pragma once
// Copies content from expansion files ("*<package>.obb") to the cache, so that it needn't be downloaded. The app store
// delivers these files together with the game.
//
//     co_await SaveContentFromExpansionFile(assets, {.folder = folder, .package = "com.example.bingo"}, showProgress);
//
// File format: the bundles (a count, then the hash, size and content of each), the packages (a count, then their
// hashes), and the files of the packages (a count, then the path, size and content of each). Unreadable files are
// skipped. SaveContentFromExpansionFile throws IOException if it can't write to the cache, for instance because the
// disk is full.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

struct ExpansionFiles {
    std::string folder; // empty if there are no expansion files
    std::string package;
};

// Both events are published on the presentation domain, but only if content is missing from the cache and expansion
// files exist.
struct OBBUnpackStartedEvent {
    static void Describe(DescriptionOf<OBBUnpackStartedEvent>& type);
};
struct OBBUnpackCompletedEvent {
    int64_t Bytes = 0; // total size of the content that was missing
    static void Describe(DescriptionOf<OBBUnpackCompletedEvent>& type);
};

Task<> SaveContentFromExpansionFile(Ref<AssetManager> assets, ExpansionFiles files,
                                    std::function<void(float)> reportProgress = nullptr);

} // namespace Brackwen::Client
