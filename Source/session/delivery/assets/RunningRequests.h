#pragma once
// Tracks the running requests of a download, and their remaining bytes.
//
//     RunningRequests running(assets);
//     running.StartRequests(missing.ToDownload);
//     while (running.IsDownloading()) { co_await Yield(); running.Update(); }
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

class RunningRequests {
public:
    explicit RunningRequests(Ref<AssetManager> assets) : _assets(std::move(assets)) {}

    void StartRequests(const std::vector<Ref<DownloadEntry>>& entries);
    void Update();         // call once per frame; removes finished requests, and logs failures
    void RetryDownloads(); // restarts the downloads that are in progress
    void LogStalled() const;

    bool IsEmpty() const noexcept { return _requests.empty(); }
    size_t RequestCount() const noexcept { return _requests.size(); }
    bool IsDownloading() const noexcept { return _isDownloading; }
    int64_t BytesRemaining() const noexcept { return _bytesRemaining; }
    int32_t UnpackCount() const noexcept { return _unpackCount; }
    bool HasFailures() const noexcept { return _hasFailures; }
    bool IsDiskFull() const noexcept { return _isDiskFull; }

private:
    const Ref<AssetManager> _assets;
    std::vector<Ref<ContentRequest>> _requests;
    int64_t _bytesRemaining = 0;
    int32_t _unpackCount = 0;
    bool _isDownloading = false, _hasFailures = false, _isDiskFull = false;
};

} // namespace Brackwen::Client
