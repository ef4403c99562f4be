#include "screens/assets/content/ContentRequests.h"

#include "runtime/io/Files.h"
#include "runtime/io/Gzip.h"
#include "runtime/text/Format.h"

#include <filesystem>
#include <fstream>

namespace Brackwen::Client {

using enum ContentState;

static constexpr size_t cMaxBundleBytes = size_t{512} << 20; // limit for the size of an unpacked bundle

std::string_view NameOf(ContentState state) noexcept {
    constexpr std::string_view cNames[]{"Unknown", "NoLocalFile", "ReadyToUnpack", "Unpacked"};
    return cNames[static_cast<size_t>(state)];
}

static bool Includes(ContentRequestType type, ContentRequestType part) noexcept {
    return static_cast<int32_t>(type) & static_cast<int32_t>(part);
}

static void WriteBundle(const AssetFileCache& files, const BundleEntry& bundle, std::span<const uint8_t> content) {
    std::vector<uint8_t> unpacked;
    if (bundle.packed) content = unpacked = DecompressGzip(content, cMaxBundleBytes);
    files.Write(AssetFileCache::GetCacheKey(bundle, true), content);
}

void UnpackBundle(const AssetFileCache& files, const BundleEntry& bundle) {
    WriteBundle(files, bundle, ReadBinaryFile(files.GetCachePath(bundle, false)));
}

namespace {

// Reads the contents of a package sequentially.
class PackageReader {
public:
    PackageReader(const AssetFileCache& files, const PackageEntry& package)
        : _name(package.name), _file(files.GetCachePath(package, false), std::ios::binary), _bytesLeft(package.size) {}

    std::vector<uint8_t> ReadNext(int64_t size) {
        if (size > _bytesLeft) throw FormatException(Format("The package {0} holds less than it should.", _name));
        _bytesLeft -= size;
        std::vector<uint8_t> bytes(static_cast<size_t>(size));
        if (!_file.read(reinterpret_cast<char*>(bytes.data()), size)) throw IOException(_name + " can't be read.");
        return bytes;
    }

private:
    const std::string _name;
    std::ifstream _file;
    int64_t _bytesLeft;
};

} // namespace

static void WritePackage(const AssetFileCache& files, const PackageEntry& package) {
    PackageReader reader(files, package);
    for (const Ref<BundleEntry>& bundle : package.bundles) {
        const std::vector<uint8_t> bytes = reader.ReadNext(bundle->size);
        if (files.IsUnpacked(*bundle)) continue;
        WriteBundle(files, *bundle, bytes);
        files.CreateSentinelFileForSuccessfulUnpack(*bundle);
    }
    for (const FileEntry& file : package.files) files.Write(file.path, reader.ReadNext(file.size));
}

std::exception_ptr ContentRequest::Failure() const {
    return IsUnpacking ? UnpackFailure : DownloadRequest ? DownloadRequest->failure : nullptr;
}

std::string ContentRequest::ErrorText() const {
    const std::exception_ptr failure = Failure();
    const std::string details = failure ? ": " + MessageOf(failure) : "";
    if (IsUnpacking) return details.empty() ? "Unknown unpacking error" : "Unpacking error" + details;
    if (!DownloadRequest) return "Unknown error";
    return details.empty() ? "Unknown download error" : "Download error" + details;
}

Ref<ContentRequest> ContentRequests::RequestContent(const Ref<DownloadEntry>& entry, ContentRequestType type,
                                                    Condition waitToUnpack) {
    const auto request = New<ContentRequest>(entry);
    request->AsyncTask = Perform(request, type, std::move(waitToUnpack));
    return request;
}

ContentState ContentRequests::StateOf(const DownloadEntry& entry) const {
    return _files->IsUnpacked(entry) ? Unpacked : _files->IsReadyToUnpack(entry) ? ReadyToUnpack : NoLocalFile;
}

Task<bool> ContentRequests::Perform(Ref<ContentRequest> request, ContentRequestType type, Condition waitToUnpack) {
    const Ref<DownloadEntry> entry = request->Entry;
    try {
        std::optional<Turn> turn(co_await _turns.Take(entry->hash));
        request->State = StateOf(*entry);
        if (type == ContentRequestType::None) co_return true;
        if (request->State == NoLocalFile)
            if (!Includes(type, ContentRequestType::Download) || !co_await Download(request)) co_return false;
        if (request->State == Unpacked || !Includes(type, ContentRequestType::Unpack)) co_return true;

        while (waitToUnpack && waitToUnpack()) {
            turn.reset();
            co_await Yield();
        }
        if (!turn) {
            turn.emplace(co_await _turns.Take(entry->hash));
            request->State = StateOf(*entry);
        }
        if (request->State == ReadyToUnpack) co_await Unpack(request);
    } catch (const OperationCanceledException&) {
        request->State = Unknown;
    } catch (const Exception&) {
        request->UnpackFailure = std::current_exception();
        request->State = StateOf(*entry);
    }
    co_return request->State == Unpacked;
}

Task<bool> ContentRequests::Download(Ref<ContentRequest> request) {
    const DownloadEntry& entry = *request->Entry;
    const auto* bundle = dynamic_cast<const BundleEntry*>(&entry);
    const bool isPacked = !bundle || bundle->packed;
    request->DownloadRequest = _downloader->RequestDownload({.url = _addressOf(entry.hash),
                                                             .outputPath = _files->GetCachePath(entry, !isPacked),
                                                             .bundleName = entry.name,
                                                             .size = entry.size});
    co_await request->DownloadRequest->End();
    if (!request->DownloadRequest->HasSucceeded()) co_return false;
    if (!isPacked) _files->OnUnpackRequestComplete(entry);
    request->State = isPacked ? ReadyToUnpack : Unpacked;
    co_return true;
}

Task<> ContentRequests::Unpack(Ref<ContentRequest> request) {
    request->IsUnpacking = true;
    const Ref<DownloadEntry> entry = request->Entry;
    try {
        if (const auto package = entry.As<PackageEntry>())
            co_await UnpackPackage(package);
        else
            co_await _worker.Run(
                [files = _files, bundle = entry.Cast<BundleEntry>()] { UnpackBundle(*files, *bundle); });
    } catch (const FormatException&) {
        // Removes the damaged file, so that later requests download it again instead of unpacking it.
        std::error_code ignored;
        std::filesystem::remove(_files->GetCachePath(*entry, false), ignored);
        throw;
    }
    _files->OnUnpackRequestComplete(*entry);
    request->State = Unpacked;
}

Task<> ContentRequests::UnpackPackage(Ref<PackageEntry> package) {
    // Requests all turns at the same time, and each of them only once. That way, a package never waits for itself, and
    // two packages never wait for each other.
    HashSet<std::string> keys;
    for (const Ref<BundleEntry>& bundle : package->bundles) keys.Add(bundle->hash);
    for (const FileEntry& file : package->files) keys.Add(file.path);
    keys.Remove(package->hash); // the request already has the package's own turn
    std::vector<Task<Turn>> waiting;
    for (const std::string& key : keys) waiting.push_back(_turns.Take(key));
    std::vector<Turn> turns;
    for (Task<Turn>& turn : waiting) turns.push_back(co_await std::move(turn));
    co_await _worker.Run([files = _files, package] { WritePackage(*files, *package); });
}

} // namespace Brackwen::Client
