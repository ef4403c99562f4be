#pragma once
// What of some groups isn't on the device yet.
//
//     const MissingContent missing = FindMissingContent(*assets->Files, {manifest->GetDownloadGroupByName("All")});
//     for (const Ref<DownloadEntry>& entry : missing.ToDownload) Request(entry);
//
// A package is downloaded whole if it has files that are missing, or if its missing bundles are several, and half of it
// at least. Its bundles aren't downloaded by themselves then.
#include "screens/assets/content/AssetFileCache.h"

namespace Brackwen::Client {

struct MissingContent {
    std::vector<Ref<DownloadEntry>> ToDownload; // the largest first
    std::vector<Ref<DownloadEntry>> ToUnpack;   // which were downloaded already

    bool IsEmpty() const noexcept { return ToDownload.empty() && ToUnpack.empty(); }
};

MissingContent FindMissingContent(const AssetFileCache& files, const std::vector<Ref<AssetGroup>>& groups);

// Whether it is worth while to download the package for the sake of these bundles, by their hashes.
using BundlesByHash = Dictionary<std::string, Ref<BundleEntry>>;
bool IsWorthAllOf(const PackageEntry& package, const BundlesByHash& missing);

} // namespace Brackwen::Client
