#pragma once
// Finds the content of asset groups that isn't on the device yet.
//
//     const MissingContent missing = FindMissingContent(*assets->Files, {manifest->GetDownloadGroupByName("All")});
//     for (const Ref<DownloadEntry>& entry : missing.ToDownload) Request(entry);
//
// A package is downloaded as a whole if any of its files are missing, or if at least two of its bundles are missing and
// make up at least half of its size. These bundles are then not downloaded separately.
#include "screens/assets/content/AssetFileCache.h"

namespace Brackwen::Client {

struct MissingContent {
    std::vector<Ref<DownloadEntry>> ToDownload; // largest first
    std::vector<Ref<DownloadEntry>> ToUnpack;   // already downloaded

    bool IsEmpty() const noexcept { return ToDownload.empty() && ToUnpack.empty(); }
};

MissingContent FindMissingContent(const AssetFileCache& files, const std::vector<Ref<AssetGroup>>& groups);

// Returns whether to download the whole package instead of its bundles in `missing`. The keys of `missing` are the
// bundles' hashes.
using BundlesByHash = Dictionary<std::string, Ref<BundleEntry>>;
bool ShouldDownloadWhole(const PackageEntry& package, const BundlesByHash& missing);

} // namespace Brackwen::Client
