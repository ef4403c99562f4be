#include "session/delivery/assets/PreloadQueue.h"

#include "session/delivery/assets/MissingContent.h"

namespace Brackwen::Client {

static constexpr std::array cHighPriorityBundles{"UI_Events_New_Player", "UI_Events_New_Player_Load_Immediate"};
static constexpr TimeSpan cMinRetryDelay = TimeSpan::FromSeconds(10), cMaxRetryDelay = TimeSpan::FromMinutes(10);

void PreloadQueue::Fill(const std::vector<Ref<AssetGroup>>& groups) {
    BundlesByHash bundles;
    const auto add = [&](const std::vector<Ref<BundleEntry>>& list) {
        for (const Ref<BundleEntry>& bundle : list)
            if (bundle && !_assets->Files->IsUnpacked(*bundle)) bundles.TryAdd(bundle->hash, bundle);
    };
    if (_assets->BuiltinManifest)
        for (const char* name : cHighPriorityBundles) add({_assets->BuiltinManifest->GetBundleByName(name)});

    Dictionary<std::string, Ref<PackageEntry>> packages;
    for (const Ref<AssetGroup>& group : groups) {
        add(group->bundles);
        for (const Ref<PackageEntry>& package : group->packages) add(package->bundles);
    }
    for (const Ref<AssetGroup>& group : groups)
        for (const Ref<PackageEntry>& package : group->packages) {
            if (_assets->Files->IsReadyToUnpack(*package)) continue;
            const bool lacksFiles = !package->files.empty() && !_assets->Files->IsUnpacked(*package);
            if (!lacksFiles && !ShouldDownloadWhole(*package, bundles)) continue;
            packages.TryAdd(package->hash, package);
            for (const Ref<BundleEntry>& bundle : package->bundles)
                if (bundle) bundles.Remove(bundle->hash);
        }
    for (const auto& [hash, package] : packages) _entries.emplace_back(package);
    for (const auto& [hash, bundle] : bundles) _entries.emplace_back(bundle);
}

void PreloadQueue::Update() {
    if (_running && !_running->AsyncTask.HasEnded()) return;
    if (_running) FinishRequest();
    if (_entries.empty() || _clock.Elapsed() < _nextTry || _assets->Downloader->IsDownloading()) return;
    const Ref<DownloadEntry> next = _entries.front();
    _entries.erase(_entries.begin());
    if (!_assets->Files->IsUnpacked(*next)) _running = _assets->Content->RequestContent(next);
}

void PreloadQueue::FinishRequest() {
    const Ref<ContentRequest> ended = std::exchange(_running, nullptr);
    if (ended->AsyncTask.Result()) {
        _retryDelay = TimeSpan::Zero;
        return;
    }
    _entries.push_back(ended->Entry);
    _retryDelay = std::clamp(_retryDelay + _retryDelay, cMinRetryDelay, cMaxRetryDelay);
    _nextTry = _clock.Elapsed() + _retryDelay;
}

} // namespace Brackwen::Client
