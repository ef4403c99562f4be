#pragma once
// The progress of a download. Content can display it with texts and progress bars (game/downloads).
#include "game/downloads/DownloadContext.h"

namespace Brackwen::Client {

enum class DownloadError : int32_t { None, FileCopyTimeout, ConnectionFailed, DiskFull, Unknown };
std::string_view NameOf(DownloadError error) noexcept;

class ProgressStatus final : public Object, public IDownloadStatus {
public:
    ProgressStatus(int64_t remote, int64_t local)
        : RemoteBytesLeft(remote), LocalBytesLeft(local), _totalRemoteBytes(remote), _totalLocalBytes(local) {}

    int64_t RemoteBytesLeft, LocalBytesLeft; // to load from the network, and from files that ship with the game
    int32_t BundlesRemainingToUnpack = 0;

    void SetCurrentState(DownloadState state) { // also sets the previous state's remaining bytes to 0
        if (_state == DownloadState::LocalDownload) LocalBytesLeft = 0;
        if (_state == DownloadState::RemoteDownload) RemoteBytesLeft = 0;
        _state = state;
    }

    DownloadState State() const override { return _state; }
    int64_t TotalRemoteBytes() const override { return _totalRemoteBytes; }
    int64_t TotalLocalBytes() const override { return _totalLocalBytes; }
    int64_t RemoteBytesRemaining() const override { return RemoteBytesLeft; }
    int64_t LocalBytesRemaining() const override { return LocalBytesLeft; }
    int32_t UnpackRequestsRemaining() const override { return BundlesRemainingToUnpack; }

private:
    const int64_t _totalRemoteBytes, _totalLocalBytes;
    DownloadState _state = DownloadState::None;
};

using ProgressCallback = std::function<void(const Ref<ProgressStatus>&)>; // called with the same object each time

} // namespace Brackwen::Client
