#pragma once
// Downloads that a store has brought along with the game, in files of its own ("*<package>.obb"): what of them is
// missing in the cache is taken from there, and needn't be fetched.
//
//     co_await SaveContentFromExpansionFile(assets, {.folder = obbFolder, .package = "com.example.bingo"}, showPart);
//
// The file: the bundles (a count; then of each its hash, its size and its content), the hashes of packages (a count
// first), and the files of those packages (a count; then of each its path, its size and its content). One that can't be
// read is passed over; an IOException means that there is no room for what it has.
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

struct ExpansionFiles {
    std::string folder; // empty where stores bring none
    std::string package;
};

// These are published on the presentation domain if something is missing.
struct OBBUnpackStartedEvent {
    static void Describe(DescriptionOf<OBBUnpackStartedEvent>& type);
};
struct OBBUnpackCompletedEvent {
    int64_t Bytes = 0; // that were missing
    static void Describe(DescriptionOf<OBBUnpackCompletedEvent>& type);
};

Task<> SaveContentFromExpansionFile(Ref<AssetManager> assets, ExpansionFiles files,
                                    std::function<void(float)> reportProgress = nullptr);

} // namespace Brackwen::Client
