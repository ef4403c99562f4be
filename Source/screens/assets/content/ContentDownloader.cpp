#include "screens/assets/content/ContentDownloader.h"

#include "core/logging/QzLogger.h"
#include "engine/device/DiskFullException.h"
#include "runtime/IsCausedBy.h"
#include "runtime/text/Format.h"
#include "screens/frame/TaskExtensions.h"

#include <filesystem>

namespace Brackwen::Client {

namespace fs = std::filesystem;
using Core::QzLogger;
using Utils::LoggingLevel;

static constexpr std::string_view cFile = "file://";

// Replaces the file at `to` only after the copy is complete.
static void Copy(const std::string& from, const std::string& to) {
    std::error_code error;
    fs::create_directories(fs::path(to).parent_path(), error);
    const std::string part = to + ".part";
    if (fs::copy_file(from, part, fs::copy_options::overwrite_existing, error)) fs::rename(part, to, error);
    if (!error) return;
    std::error_code ignored;
    fs::remove(part, ignored);
    const std::string problem = Format("Unable to start file download {0} -> {1}\n", from, to);
    if (error == std::errc::no_space_on_device) throw Engine::DiskFullException(problem + "Disk full");
    throw IOException(problem + error.message());
}

QZ_EXCEPTION(WrongSizeException, IOException, "The file has the wrong size.");

// Checks the size of the downloaded file at paths[0], and copies it to the other paths.
static void CheckSizeAndCopy(const ContentDownloadRequest& request, const std::vector<std::string>& paths) {
    std::error_code error;
    const auto size = static_cast<int64_t>(fs::file_size(paths[0], error));
    if (error) throw IOException(paths[0] + ": " + error.message());
    if (request.numBytesExpected != 0 && size != request.numBytesExpected)
        throw WrongSizeException(Format("File size mismatch for {0}. Expected:{1} Received:{2}", request.url,
                                        request.numBytesExpected, size));
    for (size_t i = 1; i < paths.size(); ++i) Copy(paths[0], paths[i]);
}

void ContentDownloadRequest::Log(std::string_view event) const {
    QzLogger::Log("Content", _isLogged ? LoggingLevel::Normal : LoggingLevel::Debug, "{0} bundle name {1}", event,
                  bundleName);
}

void ContentDownloadRequest::Finish(Status status, std::exception_ptr exception) {
    if (!IsUnderWay()) return;
    _status = status;
    failure = std::move(exception);
    _cancellation.Cancel();
    if (status == Status::Succeeded) Log("Download succeeded");
    if (status == Status::Failed) QzLogger::LogNormal("Content", "Download failed bundle name {0}", bundleName);
    if (status != Status::Succeeded) {
        std::error_code ignored;
        for (const std::string& path : _outputPaths) fs::remove(path, ignored);
    }
    _end.TrySetResult();
}

Ref<ContentDownloadRequest> ContentDownloader::RequestDownload(const ContentDownload& download) {
    for (const Request& request : _requests) {
        if (request->url != download.url || !request->IsUnderWay()) continue;
        std::vector<std::string>& paths = request->_outputPaths;
        if (std::ranges::find(paths, download.outputPath) == paths.end()) paths.push_back(download.outputPath);
        request->_priority += download.priority;
        return request;
    }
    const Request& request = _requests.emplace_back(New<ContentDownloadRequest>(download));
    request->_isLogged = IsLogging && IsLogging();
    return request;
}

void ContentDownloader::CancelAllDownloads() {
    for (const Request& request : std::vector(_requests)) request->Cancel();
}

size_t ContentDownloader::ActiveRequestCount() const {
    return static_cast<size_t>(std::ranges::count(_requests, ContentDownloadRequestStatus::Started,
                                                  [](const Request& request) { return request->GetStatus(); }));
}

bool ContentDownloader::IsDownloading() const {
    return std::ranges::any_of(_requests, [](const Request& request) { return request->IsUnderWay(); });
}

// Returns the waiting download with the highest priority, or null. A cancelled transfer may continue to write to its
// file for a moment. Until it ends, no other transfer to that file can start.
Ref<ContentDownloadRequest> ContentDownloader::FindNextTransfer() const {
    const auto isBeingWritten = [&](const std::string& path) {
        return std::ranges::any_of(
            _requests, [&](const Request& other) { return other->_isTransferring && other->_outputPaths[0] == path; });
    };
    Request next;
    for (const Request& request : _requests) {
        const bool isWaiting = request->GetStatus() == ContentDownloadRequestStatus::Created;
        if (isWaiting && !request->url.starts_with(cFile) && (!next || request->_priority > next->_priority) &&
            !isBeingWritten(request->_outputPaths[0]))
            next = request;
    }
    return next;
}

void ContentDownloader::Update(float) {
    if (IsPaused) return;
    std::erase_if(_requests,
                  [](const Request& request) { return !request->IsUnderWay() && !request->_isTransferring; });
    std::ranges::stable_sort(_requests, std::greater(), [](const Request& request) { return request->_priority; });
    auto running = std::ranges::count_if(_requests, [](const Request& request) { return request->_isTransferring; });
    for (; running < MaxConcurrentDownloads; ++running)
        if (const Request next = FindNextTransfer()) DeferredClient::ForgetTask(TransferFiles(next));
    const TimeSpan start = _clock.Elapsed();
    int32_t copies = 0;
    for (const Request& request : std::vector(_requests)) {
        if (request->GetStatus() != ContentDownloadRequestStatus::Created || !request->url.starts_with(cFile)) continue;
        if (copies++ >= MinFileCopiesPerUpdate && _clock.Elapsed() - start >= _maxFrameUpdate) continue;
        request->Log("Beginning download");
        try {
            Copy(request->url.substr(cFile.size()), request->_outputPaths[0]);
            CheckSizeAndCopy(*request, request->_outputPaths);
            request->_progress->Received = request->numBytesExpected;
            request->Finish(ContentDownloadRequestStatus::Succeeded);
        } catch (const Exception&) {
            request->Finish(ContentDownloadRequestStatus::Failed, std::current_exception());
        }
    }
}

// Downloads the file, and then other waiting files: if they waited for Update(), each small file would take two frames.
// Stops after a failure, so that a short outage doesn't end all downloads in one frame.
Task<> ContentDownloader::TransferFiles(Request request) {
    while (request) {
        co_await Transfer(request);
        request = request->HasSucceeded() && !IsPaused ? FindNextTransfer() : nullptr;
    }
}

Task<> ContentDownloader::Transfer(Request request) {
    request->_status = ContentDownloadRequestStatus::Started;
    request->_isTransferring = true;
    request->Log("Beginning download");
    for (int32_t retries = cRetries; request->IsUnderWay(); --retries) {
        // Phones block network access for apps in the background, so every attempt would fail.
        while (request->IsUnderWay() && IsPaused) co_await Yield();
        if (!request->IsUnderWay()) break;
        request->_progress->Received = 0;
        try {
            co_await _http->StartRequest({.Url = request->url,
                                          .Target = request->_outputPaths[0],
                                          .MaxSize = request->numBytesExpected ? request->numBytesExpected : INT64_MAX,
                                          .Progress = request->_progress},
                                         request->_cancellation.GetToken());
            if (!request->IsUnderWay()) break;
            CheckSizeAndCopy(*request, request->_outputPaths);
            request->Finish(ContentDownloadRequestStatus::Succeeded);
        } catch (const OperationCanceledException&) {
            request->Cancel();
        } catch (const Exception&) {
            const std::exception_ptr failure = std::current_exception();
            const bool isTooLarge =
                request->numBytesExpected && request->NumBytesDownloaded() > request->numBytesExpected;
            const bool isFinal =
                isTooLarge || IsCausedBy<WrongSizeException>(failure) || IsCausedBy<Engine::DiskFullException>(failure);
            if (retries < 1 || isFinal)
                request->Finish(ContentDownloadRequestStatus::Failed, failure);
            else
                QzLogger::LogNormal("Content", "Retrying download bundle name {0}", request->bundleName);
        }
    }
    request->_isTransferring = false;
    // If the request was cancelled at the last moment, the file may already exist.
    std::error_code ignored;
    if (!request->HasSucceeded()) fs::remove(request->_outputPaths[0], ignored);
}

} // namespace Brackwen::Client
