#pragma once
// The content of some groups that isn't on the device yet.
//
//     const MissingContent missing = FindMissingContent(*assets->Files, {manifest->GetDownloadGroupByName("All")});
//     for (const Ref<DownloadEntry>& entry : missing.ToDownload) Request(entry);
//
// A package is downloaded as a whole if any of its files are missing, or if at least two missing bundles make up half
// of its size or more. These bundles aren't downloaded separately then.
#include "screens/assets/content/AssetFileCache.h"

namespace Brackwen::Client {

struct MissingContent {
    std::vector<Ref<DownloadEntry>> ToDownload; // the largest first
    std::vector<Ref<DownloadEntry>> ToUnpack;   // downloaded already

    bool IsEmpty() const noexcept { return ToDownload.empty() && ToUnpack.empty(); }
};

MissingContent FindMissingContent(const AssetFileCache& files, const std::vector<Ref<AssetGroup>>& groups);

// Whether to download the whole package instead of these bundles, which are listed by their hashes.
using BundlesByHash = Dictionary<std::string, Ref<BundleEntry>>;
bool IsWorthAllOf(const PackageEntry& package, const BundlesByHash& missing);

} // namespace Brackwen::Client
