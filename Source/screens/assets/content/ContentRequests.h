#pragma once
// Downloads bundles and packages that aren't on the device yet, and unpacks them on a background thread.
//
//     const Ref<ContentRequest> request = content->RequestContent(bundle);
//     if (co_await request->AsyncTask) Open(files->GetCachePath(*bundle, true));
//     else Report(request->ErrorText());
//
// Requests for the same entry run one after another. Once a request has succeeded, the following ones have nothing left
// to do. If it fails, the next one tries again. An entry only counts as unpacked once it is complete, so the process
// can be killed at any time.
#include "runtime/tasks/ThreadPool.h"
#include "screens/assets/content/AssetFileCache.h"
#include "screens/assets/content/ContentDownloader.h"
#include "screens/assets/content/Turns.h"

namespace Brackwen::Client {

enum class ContentRequestType : int32_t { None, Download, Unpack, DownloadAndUnpack };
enum class ContentState : int32_t { Unknown, NoLocalFile, ReadyToUnpack, Unpacked };
std::string_view NameOf(ContentState state) noexcept;

class ContentRequest final : public Object {
public:
    explicit ContentRequest(Ref<DownloadEntry> entry) : Entry(std::move(entry)) {}

    const Ref<DownloadEntry> Entry;
    ContentState State = ContentState::Unknown;  // state of the entry when it was last checked
    Ref<ContentDownloadRequest> DownloadRequest; // null if no download was needed
    bool IsUnpacking = false;                    // true once unpacking has started
    std::exception_ptr UnpackFailure;
    Task<bool> AsyncTask; // true if the entry has reached the requested state; never throws

    // The reason why the entry isn't in the requested state. Failure() returns null if no exception was thrown.
    std::exception_ptr Failure() const;
    std::string ErrorText() const;
};

class ContentRequests final : public Object {
public:
    using Condition = std::function<bool()>;
    using Addresses = std::function<std::string(const std::string& hash)>;

    ContentRequests(Ref<AssetFileCache> files, Ref<ContentDownloader> downloader, Addresses addressOf)
        : _files(std::move(files)), _downloader(std::move(downloader)), _addressOf(std::move(addressOf)) {}

    // Delays unpacking while `waitToUnpack` returns true. Other requests for the entry may run in the meantime.
    Ref<ContentRequest> RequestContent(const Ref<DownloadEntry>& entry,
                                       ContentRequestType type = ContentRequestType::DownloadAndUnpack,
                                       Condition waitToUnpack = nullptr);

    Turns& Queues() noexcept { return _turns; }       // keyed by entry hashes and file paths
    ThreadPool& Worker() noexcept { return _worker; } // background thread for work that would delay frames
    void Shutdown() noexcept { _turns.Close(); }

private:
    ContentState StateOf(const DownloadEntry& entry) const;
    Task<bool> Perform(Ref<ContentRequest> request, ContentRequestType type, Condition waitToUnpack);
    Task<bool> Download(Ref<ContentRequest> request);
    Task<> Unpack(Ref<ContentRequest> request);
    Task<> UnpackPackage(Ref<PackageEntry> package);

    const Ref<AssetFileCache> _files;
    const Ref<ContentDownloader> _downloader;
    const Addresses _addressOf;
    Turns _turns;
    ThreadPool _worker{1};
};

// Can be called on any thread. Throws FormatException if the bundle doesn't have the format that the manifest
// specifies.
void UnpackBundle(const AssetFileCache& files, const BundleEntry& bundle);

} // namespace Brackwen::Client
