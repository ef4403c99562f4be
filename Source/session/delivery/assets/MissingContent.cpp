#include "session/delivery/assets/MissingContent.h"

namespace Brackwen::Client {

bool ShouldDownloadWhole(const PackageEntry& package, const BundlesByHash& missing) {
    int32_t count = 0;
    int64_t size = 0;
    for (const Ref<BundleEntry>& bundle : package.bundles) {
        if (!bundle || !missing.Contains(bundle->hash)) continue;
        ++count;
        size += bundle->size;
    }
    return count >= 2 && size >= package.size / 2;
}

MissingContent FindMissingContent(const AssetFileCache& files, const std::vector<Ref<AssetGroup>>& groups) {
    BundlesByHash missing;
    Dictionary<std::string, Ref<DownloadEntry>> toUnpack, packages;
    const auto classify = [&](const std::vector<Ref<BundleEntry>>& bundles) {
        for (const Ref<BundleEntry>& bundle : bundles) {
            if (!bundle || files.IsUnpacked(*bundle)) continue;
            if (files.IsReadyToUnpack(*bundle))
                toUnpack.TryAdd(bundle->hash, bundle);
            else
                missing.TryAdd(bundle->hash, bundle);
        }
    };
    // Packages can only be chosen once the missing bundles of all groups are known.
    std::vector<Ref<PackageEntry>> candidates;
    for (const Ref<AssetGroup>& group : groups) {
        if (!group) continue;
        classify(group->bundles);
        for (const Ref<PackageEntry>& package : group->packages) {
            classify(package->bundles);
            candidates.push_back(package);
        }
    }
    for (const Ref<PackageEntry>& package : candidates) {
        const bool isReady = files.IsReadyToUnpack(*package);
        const bool lacksFiles = !package->files.empty() && !files.IsUnpacked(*package);
        if (!isReady && !lacksFiles && !ShouldDownloadWhole(*package, missing)) continue;
        (isReady ? toUnpack : packages).TryAdd(package->hash, package);
        for (const Ref<BundleEntry>& bundle : package->bundles)
            if (bundle) missing.Remove(bundle->hash);
    }

    MissingContent content;
    for (const auto& [hash, bundle] : missing) content.ToDownload.emplace_back(bundle);
    for (const auto& [hash, package] : packages) content.ToDownload.push_back(package);
    for (const auto& [hash, entry] : toUnpack) content.ToUnpack.push_back(entry);
    std::ranges::stable_sort(content.ToDownload, std::greater(), [](const auto& entry) { return entry->size; });
    return content;
}

} // namespace Brackwen::Client
