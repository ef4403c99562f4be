#include "session/delivery/assets/RunningRequests.h"

#include "core/logging/QzLogger.h"
#include "engine/device/DiskFullException.h"
#include "runtime/IsCausedBy.h"

namespace Brackwen::Client {

using Core::QzLogger;

static constexpr const char* cLogChannel = "Content";

static bool IsDownloadUnderWay(const ContentRequest& request) {
    return request.DownloadRequest && request.DownloadRequest->IsUnderWay();
}

void RunningRequests::StartRequests(const std::vector<Ref<DownloadEntry>>& entries) {
    for (const Ref<DownloadEntry>& entry : entries) _requests.push_back(_assets->Content->RequestContent(entry));
    Update();
}

void RunningRequests::Update() {
    _bytesRemaining = 0;
    _unpackCount = 0;
    _isDownloading = false;
    std::erase_if(_requests, [&](const Ref<ContentRequest>& request) {
        if (request->AsyncTask.HasEnded()) {
            if (request->AsyncTask.Result()) return true;
            _hasFailures = true;
            _isDiskFull |= IsCausedBy<Engine::DiskFullException>(request->Failure());
            if (!_assets->IsShutDown())
                QzLogger::LogError(cLogChannel, "[Content] bundle {0} with hash {1} has error {2}",
                                   request->Entry->name, request->Entry->hash, request->ErrorText());
            return true;
        }
        if (request->IsUnpacking) {
            ++_unpackCount;
        } else if (const auto& download = request->DownloadRequest) {
            _bytesRemaining += std::max<int64_t>(0, download->numBytesExpected - download->NumBytesDownloaded());
            _isDownloading |= download->IsUnderWay();
        } else if (request->State != ContentState::Unpacked) {
            _bytesRemaining += request->Entry->size;
            _isDownloading = true;
        }
        return false;
    });
}

void RunningRequests::RetryDownloads() {
    QzLogger::LogWarning(cLogChannel, "[Content] attempting retry for no bytes downloaded");
    for (Ref<ContentRequest>& request : _requests) {
        if (!IsDownloadUnderWay(*request)) continue;
        const Ref<ContentRequest> stalled = request;
        request = _assets->Content->RequestContent(stalled->Entry); // starts once the stalled request has ended
        stalled->DownloadRequest->Cancel();
    }
}

void RunningRequests::LogStalled() const {
    for (const Ref<ContentRequest>& request : _requests) {
        if (IsDownloadUnderWay(*request))
            QzLogger::LogWarning(cLogChannel, "[Content] timeout attempting to download {0} ({1}/{2})",
                                 request->DownloadRequest->url, request->DownloadRequest->NumBytesDownloaded(),
                                 request->DownloadRequest->numBytesExpected);
        else if (!request->IsUnpacking && !request->DownloadRequest)
            QzLogger::LogWarning(cLogChannel, "[Content] timeout attempting to download {0} ({1})",
                                 request->Entry->hash, NameOf(request->State));
    }
}

} // namespace Brackwen::Client
