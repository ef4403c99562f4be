#include "screens/assets/DynamicAssetDownloads.h"

#include "screens/frame/TaskExtensions.h"

#include <numeric>

namespace Brackwen::Client {

using Bundles = DynamicAssetDownloadRequest::Bundles;

static int64_t SizeOf(const Bundles& bundles) {
    return std::accumulate(bundles.begin(), bundles.end(), int64_t{0},
                           [](int64_t sum, const Ref<BundleEntry>& bundle) { return sum + bundle->size; });
}

// Compares names, because several manifests may list the same bundle.
static bool ContainsBundle(const Bundles& bundles, const Ref<BundleEntry>& bundle) {
    return std::ranges::any_of(bundles, [&](const Ref<BundleEntry>& each) { return each->name == bundle->name; });
}

int64_t DynamicAssetDownloadRequest::DownloadSize() const { return SizeOf(_bundles); }

bool DynamicAssetDownloadRequest::ContainsAllBundles(const Bundles& bundles) const {
    return std::ranges::all_of(bundles,
                               [&](const Ref<BundleEntry>& bundle) { return ContainsBundle(_bundles, bundle); });
}

float DynamicAssetDownloadRequest::Progress() const noexcept {
    return _bundles.empty() ? 0 : static_cast<float>(_successCount) / static_cast<float>(_bundles.size());
}

void DynamicAssetDownloadRequest::StartDownloading() {
    if (!NeedsDownload()) return;
    _state = RequestState::Downloading;
    _successCount = 0;
    ++_attempt;
    Changed.Invoke();
    for (const Ref<BundleEntry>& bundle : _bundles) DeferredClient::ForgetTask(Load(bundle->name, _attempt));
}

// Ignores the result if StartDownloading has been called again in the meantime.
Task<> DynamicAssetDownloadRequest::Load(std::string bundle, int32_t attempt) {
    const Task<OpenBundles> loading = _assets->LoadAssetBundle(bundle);
    co_await loading.End();
    const std::exception_ptr failure = loading.Failure();
    if (attempt != _attempt) co_return;
    if (failure)
        _state = RequestState::Error;
    else if (++_successCount == _bundles.size())
        _state = RequestState::Finished;
    Changed.Invoke();
}

Bundles DynamicAssetDownloadManager::GetBundlesForTemplates(const Names& assets) const {
    Bundles bundles;
    for (const std::string& asset : assets)
        for (const auto& [name, manifest] : _assets->RemoteManifest) {
            const Ref<BundleEntry> bundle = manifest->GetBundleEndingWithAsset(asset);
            if (!bundle) continue;
            if (!ContainsBundle(bundles, bundle)) bundles.push_back(bundle);
            break;
        }
    return bundles;
}

Bundles DynamicAssetDownloadManager::GetMissingBundles(Bundles bundles) const {
    std::erase_if(bundles, [&](const Ref<BundleEntry>& bundle) { return _assets->Files->IsUnpacked(*bundle); });
    return bundles;
}

Ref<DynamicAssetDownloadRequest> DynamicAssetDownloadManager::FindOrCreateDynamicDownloadRequest(const Names& assets) {
    // Excludes bundles that have been downloaded in the background since an earlier request.
    const Bundles missing = GetMissingBundles(_assets->WithDependencies(GetBundlesForTemplates(assets)));
    if (missing.empty()) return New<Request>(_assets, missing);
    std::erase_if(_requests,
                  [](const Ref<Request>& request) { return request->State() == Request::RequestState::Finished; });
    for (const Ref<Request>& request : _requests)
        if (request->ContainsAllBundles(missing)) return request;
    return _requests.emplace_back(New<Request>(_assets, missing));
}

bool DynamicAssetDownloadManager::DownloadsNeeded(const Names& assets) const {
    return !GetMissingBundles(_assets->WithDependencies(GetBundlesForTemplates(assets))).empty();
}

int64_t DynamicAssetDownloadManager::GetAssetBundleDownloadSize(const Names& assets) const {
    return SizeOf(_assets->WithDependencies(GetBundlesForTemplates(assets)));
}

bool DynamicAssetDownloadManager::FinishedToDownloadBundlesForTemplates(const Names& assets) const {
    return std::ranges::all_of(GetBundlesForTemplates(assets),
                               [&](const Ref<BundleEntry>& bundle) { return _assets->BundleDownloaded(*bundle); });
}

} // namespace Brackwen::Client
