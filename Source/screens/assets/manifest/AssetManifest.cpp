#include "screens/assets/manifest/AssetManifest.h"

#include <numeric>

namespace Brackwen::Client {

namespace {

template<class Entry, class Condition>
Ref<Entry> FindWhere(const std::vector<Ref<Entry>>& entries, const Condition& condition) {
    for (const Ref<Entry>& entry : entries)
        if (entry && condition(*entry)) return entry;
    return {};
}
template<class Entry> Ref<Entry> FindByName(const std::vector<Ref<Entry>>& entries, std::string_view name) {
    return FindWhere(entries, [&](const Entry& entry) { return entry.name == name; });
}
template<class Table> typename Table::value_type::second_type FindOrNull(const Table& table, std::string_view key) {
    const auto* found = table.Find(key);
    return found ? *found : nullptr;
}
bool Contains(const PackageEntry& package, const Ref<BundleEntry>& bundle) {
    return std::ranges::find(package.bundles, bundle) != package.bundles.end();
}

} // namespace

Ref<BundleEntry> AssetGroup::GetBundleByName(std::string_view bundle) const {
    return FindByName(dynamicBundles, bundle) ? nullptr : FindByName(bundles, bundle);
}

Ref<BundleEntry> AssetGroup::GetBundleContainingAsset(std::string_view asset) const {
    return FindWhere(bundles, [&](const BundleEntry& bundle) {
        return std::ranges::find(bundle.assets, asset) != bundle.assets.end();
    });
}

Ref<PackageEntry> AssetGroup::GetPackageByName(std::string_view package) const { return FindByName(packages, package); }

Ref<PackageEntry> AssetGroup::GetPackageContainingBundle(const Ref<BundleEntry>& bundle) const {
    return FindWhere(packages, [&](const PackageEntry& package) { return Contains(package, bundle); });
}

std::vector<Ref<DownloadEntry>> AssetGroup::FindDownloadEntries(const Predicate& isWanted) const {
    std::vector<Ref<DownloadEntry>> found;
    for (const auto& package : packages)
        if (package && (!isWanted || isWanted(*package))) found.emplace_back(package);
    const size_t packageCount = found.size();
    const auto isInFoundPackage = [&](const Ref<BundleEntry>& bundle) {
        return std::any_of(found.begin(), found.begin() + static_cast<std::ptrdiff_t>(packageCount),
                           [&](const auto& package) { return Contains(*package.template As<PackageEntry>(), bundle); });
    };
    for (const auto& bundle : bundles)
        if (bundle && (!isWanted || isWanted(*bundle)) && !isInFoundPackage(bundle)) found.emplace_back(bundle);
    return found;
}

Ref<BundleEntry> AssetManifest::GetBundleByName(std::string_view name) const {
    return FindOrNull(_bundlesByName, name);
}

Ref<BundleEntry> AssetManifest::GetBundleContainingAsset(std::string_view asset) const {
    return FindOrNull(_assetNameToBundle, asset);
}

Ref<BundleEntry> AssetManifest::GetBundleEndingWithAsset(std::string_view asset) const {
    for (const auto& [name, bundle] : _assetNameToBundle)
        if (name.ends_with(asset)) return bundle;
    return {};
}

Ref<AssetGroup> AssetManifest::GetDownloadGroupByName(std::string_view name) const { return FindOrNull(_groups, name); }

Ref<DownloadEntry> AssetManifest::GetDownloadEntryByHash(std::string_view hash) const {
    return FindOrNull(_downloadsByHash, hash);
}

size_t AssetManifest::NumAssets() const {
    return std::accumulate(Bundles().begin(), Bundles().end(), size_t{0},
                           [](size_t sum, const auto& bundle) { return sum + bundle->assets.size(); });
}

int64_t AssetManifest::CalculateTotalSize(const AssetGroup::Predicate& isCounted) const {
    int64_t total = 0;
    for (const auto& bundle : Bundles())
        if (!isCounted || isCounted(*bundle)) total += bundle->size;
    return total;
}

} // namespace Brackwen::Client
