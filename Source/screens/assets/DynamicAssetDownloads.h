#pragma once
// Downloads assets when the player asks for them. For example, the room selection shows a download button for each room
// that isn't on the device yet.
//
//     const auto room = downloads->FindOrCreateDynamicDownloadRequest({"UI/Rooms/Harbour", "UI/Rooms/HarbourBalls"});
//     if (room->NeedsDownload()) Offer(room->DownloadSize());
//     room->Changed.Add({this, &Card::ShowDownload});       // State() or Progress() has changed
//     room->StartDownloading();                             // call it again to retry after a failure
//
// Rooms that need the same bundles share a request until it is finished, so each of them shows its progress.
#include "core/weak/WeakEvent.h"
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class DynamicAssetDownloadRequest final : public Object {
public:
    enum class RequestState : int32_t { Created, Downloading, Finished, Error };
    using Bundles = std::vector<Ref<BundleEntry>>;

    DynamicAssetDownloadRequest(Ref<AssetManager> assets, Bundles bundles)
        : _assets(std::move(assets)), _bundles(std::move(bundles)) {}

    RequestState State() const noexcept { return _state; }
    // Returns whether bundles are missing and aren't being downloaded.
    bool NeedsDownload() const noexcept {
        return !_bundles.empty() && (_state == RequestState::Created || _state == RequestState::Error);
    }
    float Progress() const noexcept; // fraction of the bundles that have been downloaded, from 0 to 1
    int64_t DownloadSize() const;
    bool ContainsAllBundles(const Bundles& bundles) const;

    void StartDownloading(); // does nothing if the download is running or finished

    Core::WeakEvent<> Changed;

private:
    Task<> Load(std::string bundle, int32_t attempt);

    const Ref<AssetManager> _assets;
    const Bundles _bundles;
    size_t _successCount = 0;
    RequestState _state = RequestState::Created;
    int32_t _attempt = 0;
};

class DynamicAssetDownloadManager final : public Object {
public:
    using Request = DynamicAssetDownloadRequest;
    using Names = std::vector<std::string>; // names of templates and pictures

    explicit DynamicAssetDownloadManager(Ref<AssetManager> assets) : _assets(std::move(assets)) {}

    Ref<Request> FindOrCreateDynamicDownloadRequest(const Names& assets);
    bool DownloadsNeeded(const Names& assets) const;
    int64_t GetAssetBundleDownloadSize(const Names& assets) const; // includes bundles that are already on the device
    // Assets that aren't in any bundle count as downloaded.
    bool FinishedToDownloadBundlesForTemplates(const Names& assets) const;

private:
    Request::Bundles GetBundlesForTemplates(const Names& assets) const;
    Request::Bundles GetMissingBundles(Request::Bundles bundles) const;

    const Ref<AssetManager> _assets;
    std::vector<Ref<Request>> _requests;
};

} // namespace Brackwen::Client
