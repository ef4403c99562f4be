#pragma once
// Assets that are downloaded when the player wants them: a card of the room selection shows a button until its room is
// on the device.
//
//     const auto room = downloads->FindOrCreateDynamicDownloadRequest({"UI/Rooms/Harbour", "UI/Rooms/HarbourBalls"});
//     if (room->NeedsDownload()) Offer(room->DownloadSize());
//     room->Changed.Add({this, &Card::ShowDownload});       // its State and its Progress
//     room->StartDownloading();                             // again, if it failed
//
// Rooms that need the same bundles share a request until it is finished, and all their cards are told about it.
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
    // Whether something is missing and isn't being downloaded.
    bool NeedsDownload() const noexcept {
        return !_bundles.empty() && (_state == RequestState::Created || _state == RequestState::Error);
    }
    float Progress() const noexcept; // the part that is done, from 0 to 1
    int64_t DownloadSize() const;
    bool ContainsAllBundles(const Bundles& bundles) const;

    void StartDownloading(); // unless it is on its way, or done

    Core::WeakEvent<> Changed;

private:
    Task<> Load(std::string bundle, int32_t run);

    const Ref<AssetManager> _assets;
    const Bundles _bundles;
    size_t _successCount = 0;
    RequestState _state = RequestState::Created;
    int32_t _run = 0;
};

class DynamicAssetDownloadManager final : public Object {
public:
    using Request = DynamicAssetDownloadRequest;
    using Names = std::vector<std::string>; // templates and pictures

    explicit DynamicAssetDownloadManager(Ref<AssetManager> assets) : _assets(std::move(assets)) {}

    Ref<Request> FindOrCreateDynamicDownloadRequest(const Names& assets);
    bool DownloadsNeeded(const Names& assets) const;
    int64_t GetAssetBundleDownloadSize(const Names& assets) const; // including what is already on the device
    // True also if no bundle has any of them.
    bool FinishedToDownloadBundlesForTemplates(const Names& assets) const;

private:
    Request::Bundles GetBundlesForTemplates(const Names& assets) const;
    Request::Bundles WithoutLocal(Request::Bundles bundles) const;

    const Ref<AssetManager> _assets;
    std::vector<Ref<Request>> _requests;
};

} // namespace Brackwen::Client
