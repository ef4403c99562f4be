#pragma once
// Brings files onto the device: it downloads a few at a time, and copies those that came with the game. Requests for an
// address that is already being downloaded share that download.
//
//     const Ref<ContentDownloadRequest> request = downloader->RequestDownload(
//         {.url = base + "/5f02", .outputPath = files.GetCachePath(*bundle, false), .bundleName = "town", .size = 830});
//     co_await request->End();
//     if (!request->HasSucceeded()) Report(request->failure);
//
// A file is there whole, or not at all. A download is tried three times, but only once if the disk is full or the size
// is wrong. When the downloader is destroyed, its requests are cancelled.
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
    std::string bundleName; // for the log
    int64_t size = 0;       // 0: any size
    int32_t priority = 1;   // the highest begins first; priorities of requests for the same address add up
};

class ContentDownloadRequest final : public Object {
public:
    using Status = ContentDownloadRequestStatus;

    explicit ContentDownloadRequest(const ContentDownload& download)
        : url(download.url), bundleName(download.bundleName), numBytesExpected(download.size),
          _priority(download.priority), _outputPaths{download.outputPath} {}

    const std::string url, bundleName;
    const int64_t numBytesExpected;
    std::exception_ptr failure; // null unless it failed

    Status GetStatus() const noexcept { return _status; }
    bool IsUnderWay() const noexcept { return _status <= Status::Started; }
    bool HasSucceeded() const noexcept { return _status == Status::Succeeded; }
    int64_t NumBytesDownloaded() const noexcept { return _progress->Received; }
    Task<> End() const { return _end.GetTask(); } // ends with any outcome, and never throws

    void Cancel() { Finish(Status::Canceled); }

private:
    friend class ContentDownloader;

    void Finish(Status status, std::exception_ptr why = {});
    void Log(std::string_view event) const;

    int32_t _priority;
    std::vector<std::string> _outputPaths; // the downloaded file is copied to each
    Status _status = Status::Created;
    bool _isLogged = false;
    bool _isTransferring = false; // stays true for a moment after a cancellation
    const std::shared_ptr<Engine::HttpProgress> _progress = std::make_shared<Engine::HttpProgress>();
    CancellationTokenSource _cancellation;
    const TaskCompletionSource<> _end;
};

class ContentDownloader final : public Object, public DeferredClient::IPerFrameUpdate {
public:
    ContentDownloader(IClock& clock, Ref<Engine::IQzHttpClient> http) : _clock(clock), _http(std::move(http)) {}
    ~ContentDownloader() { CancelAllDownloads(); }

    int32_t MaxConcurrentDownloads = 3;
    int32_t MinFileCopiesPerUpdate = 2; // more only while there is time in the frame
    bool IsPaused = false;
    std::function<bool()> IsLogging; // whether the start and end of each download are logged as normal messages

    Ref<ContentDownloadRequest> RequestDownload(const ContentDownload& download);
    void CancelAllDownloads();

    // Limits how long copies may hold up a frame, to the length of a frame at this rate.
    void SetTargetDownloadFrameRate(int64_t framesPerSecond) {
        _maxFrameUpdate = TimeSpan::FromSeconds(framesPerSecond ? 1.0 / static_cast<double>(framesPerSecond) : 0);
    }
    void ResetDownloadFrameRate() { _maxFrameUpdate = cDefaultMaxFrameUpdate; }

    size_t ActiveRequestCount() const; // only those that have begun
    bool IsDownloading() const;

    int32_t Priority() const override { return 0; }
    void Update(float) override; // begins waiting requests

private:
    using Request = Ref<ContentDownloadRequest>;
    static constexpr TimeSpan cDefaultMaxFrameUpdate = TimeSpan::FromMilliseconds(32);
    static constexpr int32_t cRetries = 2;

    bool MayBegin(const ContentDownloadRequest& request) const;
    Task<> Transfer(Request request);

    IClock& _clock;
    const Ref<Engine::IQzHttpClient> _http;
    std::vector<Request> _requests; // those that haven't ended
    TimeSpan _maxFrameUpdate = cDefaultMaxFrameUpdate;
};

} // namespace Brackwen::Client
