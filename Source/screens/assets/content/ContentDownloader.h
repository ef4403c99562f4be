#pragma once
// Downloads files, a few at a time, and copies files that are installed with the game. Requests for an address that is
// already being downloaded share that download.
//
//     const Ref<ContentDownloadRequest> request = downloader->RequestDownload(
//         {.url = base + "/5f02", .outputPath = files.GetCachePath(*bundle, false), .bundleName = "town", .size = 830});
//     co_await request->End();
//     if (!request->HasSucceeded()) Report(request->failure);
//
// Output files only appear once they are complete. Failed downloads are retried twice, unless the disk is full or the
// size is wrong. The downloader's destructor cancels all requests.
#include "content/Names.h"
#include "engine/device/Http.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/time/Clock.h"
#include "screens/frame/ClientSystemManager.h"

namespace Brackwen::Client {

enum class ContentDownloadRequestStatus : int32_t { Created, Started, Succeeded, Failed, Canceled };

struct ContentDownload {
    std::string url; // "https://…" or "file:///…"
    std::string outputPath;
    std::string bundleName; // used in log messages
    int64_t size = 0;       // in bytes; 0: any size
    int32_t priority = 1;   // higher priorities start first; priorities of requests for the same address add up
};

class ContentDownloadRequest final : public Object {
public:
    using Status = ContentDownloadRequestStatus;

    explicit ContentDownloadRequest(const ContentDownload& download)
        : url(download.url), bundleName(download.bundleName), numBytesExpected(download.size),
          _priority(download.priority), _outputPaths{download.outputPath} {}

    const std::string url, bundleName;
    const int64_t numBytesExpected;
    std::exception_ptr failure; // null unless the download failed

    Status GetStatus() const noexcept { return _status; }
    bool IsUnderWay() const noexcept { return _status <= Status::Started; }
    bool HasSucceeded() const noexcept { return _status == Status::Succeeded; }
    int64_t NumBytesDownloaded() const noexcept { return _progress->Received; }
    Task<> End() const { return _end.GetTask(); } // completes when the request has ended; never throws

    void Cancel() { Finish(Status::Canceled); }

private:
    friend class ContentDownloader;

    void Finish(Status status, std::exception_ptr exception = {});
    void Log(std::string_view event) const;

    int32_t _priority;
    std::vector<std::string> _outputPaths; // the file is downloaded to the first path and copied to the others
    Status _status = Status::Created;
    bool _isLogged = false;
    bool _isTransferring = false; // may stay true for a moment after a cancellation
    const std::shared_ptr<Engine::HttpProgress> _progress = std::make_shared<Engine::HttpProgress>();
    CancellationTokenSource _cancellation;
    const TaskCompletionSource<> _end;
};

class ContentDownloader final : public Object, public DeferredClient::IPerFrameUpdate {
public:
    ContentDownloader(IClock& clock, Ref<Engine::IQzHttpClient> http) : _clock(clock), _http(std::move(http)) {}
    ~ContentDownloader() { CancelAllDownloads(); }

    int32_t MaxConcurrentDownloads = 3;
    int32_t MinFileCopiesPerUpdate = 2; // further copies are only made if there is time left in the frame
    bool IsPaused = false;
    std::function<bool()> IsLogging; // whether the start and end of each download are logged as normal messages

    Ref<ContentDownloadRequest> RequestDownload(const ContentDownload& download);
    void CancelAllDownloads();

    // Limits the time that copies take in each frame to the duration of one frame at this rate.
    void SetTargetDownloadFrameRate(int64_t framesPerSecond) {
        _maxFrameUpdate = TimeSpan::FromSeconds(framesPerSecond ? 1.0 / static_cast<double>(framesPerSecond) : 0);
    }
    void ResetDownloadFrameRate() { _maxFrameUpdate = cDefaultMaxFrameUpdate; }

    size_t ActiveRequestCount() const; // excludes requests that haven't started
    bool IsDownloading() const;

    int32_t Priority() const override { return 0; }
    void Update(float) override; // starts pending requests

private:
    using Request = Ref<ContentDownloadRequest>;
    static constexpr TimeSpan cDefaultMaxFrameUpdate = TimeSpan::FromMilliseconds(32);
    static constexpr int32_t cRetries = 2;

    Ref<ContentDownloadRequest> FindNextTransfer() const;
    Task<> TransferFiles(Request request);
    Task<> Transfer(Request request);

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    std::vector<Request> _requests; // requests that haven't ended
    TimeSpan _maxFrameUpdate = cDefaultMaxFrameUpdate;
};

} // namespace Brackwen::Client
