#pragma once
// Brings bundles and packages onto the device, ready to be opened: downloads what is missing, and unpacks it on another
// thread.
//
//     const Ref<ContentRequest> request = content->RequestContent(bundle);
//     if (co_await request->AsyncTask) Open(files->GetCachePath(*bundle, true));
//     else Report(request->ErrorText());
//
// Requests for the same entry take turns: the first one does the work, and the others find it done, or try themselves.
// An entry counts as unpacked only once it is complete, so the process may end at any moment.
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
    ContentState State = ContentState::Unknown;  // the entry's state when it was last checked
    Ref<ContentDownloadRequest> DownloadRequest; // null if nothing had to be downloaded
    bool IsUnpacking = false;                    // stays true afterwards
    std::exception_ptr UnpackFailure;
    Task<bool> AsyncTask; // whether the entry is now in the requested state; never fails

    // Why the entry isn't in the requested state. Failure() is null if no exception is known.
    std::exception_ptr Failure() const;
    std::string ErrorText() const;
};

class ContentRequests final : public Object {
public:
    using Condition = std::function<bool()>;
    using Addresses = std::function<std::string(const std::string& hash)>;

    ContentRequests(Ref<AssetFileCache> files, Ref<ContentDownloader> downloader, Addresses addressOf)
        : _files(std::move(files)), _downloader(std::move(downloader)), _addressOf(std::move(addressOf)) {}

    // Unpacking waits for as long as `waitToUnpack` returns true; other requests may have their turn in the meantime.
    Ref<ContentRequest> RequestContent(const Ref<DownloadEntry>& entry,
                                       ContentRequestType type = ContentRequestType::DownloadAndUnpack,
                                       Condition waitToUnpack = nullptr);

    Turns& Queues() noexcept { return _turns; }       // by the hashes of entries and the paths of files
    ThreadPool& Worker() noexcept { return _worker; } // for work that would hold up the frames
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

// Can be called on any thread. Throws FormatException if the bundle isn't in the format that the manifest states.
void UnpackBundle(const AssetFileCache& files, const BundleEntry& bundle);

} // namespace Brackwen::Client
