#include "screens/assets/ExpansionFiles.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "runtime/io/ByteReader.h"
#include "runtime/io/Files.h"
#include "runtime/text/Strings.h"

#include <filesystem>

namespace Brackwen::Client {

namespace fs = std::filesystem;
using Core::QzLogger;
using Sim::ClientEventDomains::Presentation;

void OBBUnpackStartedEvent::Describe(DescriptionOf<OBBUnpackStartedEvent>&) {}
void OBBUnpackCompletedEvent::Describe(DescriptionOf<OBBUnpackCompletedEvent>&) {}

static std::vector<std::string> FindExpansionFiles(const ExpansionFiles& files) {
    QzLogger::LogNormal("Content", "[Content] searching for expansion files for {0} in path {1}", files.package,
                        files.folder);
    std::vector<std::string> found;
    std::error_code error;
    for (const auto& file : fs::directory_iterator(files.folder, error))
        if (file.path().filename().string().ends_with(files.package + ".obb")) found.push_back(file.path());
    std::ranges::sort(found);
    for (const std::string& path : found) QzLogger::LogNormal("Content", "[Content]   Found obb file: {0}", path);
    if (found.empty() && !error)
        QzLogger::LogNormal("Content", "[Content]   Found no matching obb files matching *{0}.obb", files.package);
    return found;
}

namespace {

// Finds the content that is missing from the cache, and copies it there from one expansion file after another.
class ExpansionReader {
public:
    explicit ExpansionReader(const AssetManager& assets) : _files(assets.Files) {
        if (assets.BuiltinManifest) AddMissingContent(*assets.BuiltinManifest);
        for (const auto& [name, manifest] : assets.RemoteManifest) AddMissingContent(*manifest);
    }

    int64_t TotalBytes() const noexcept { return _totalBytes; }
    int64_t SavedBytes() const noexcept { return _savedBytes; }

    void Read(std::span<const uint8_t> bytes) {
        try {
            ReadEntries(ByteReader(bytes));
        } catch (const EndOfStreamException&) {
            QzLogger::LogError("Content", "[Content] The obb file ends too early");
        } catch (const FormatException&) {
            QzLogger::LogError("Content", "[Content] The obb file is damaged");
        }
    }

    // A package is complete if all of its files are in the cache.
    void MarkCompletePackages() const {
        for (const auto& [hash, package] : _packages)
            if (std::ranges::none_of(package->files,
                                     [&](const FileEntry& file) { return !_files->IsCached(file.path, file.size); }))
                _files->CreateSentinelFileForSuccessfulUnpack(*package);
    }

private:
    void ReadEntries(ByteReader reader) {
        for (auto count = reader.Read<int32_t>(); count > 0; --count) {
            const std::string hash = reader.ReadText();
            const auto content = ReadContent(reader);
            const Ref<BundleEntry>* bundle = _bundles.Find(hash);
            if (!bundle) continue;
            _files->Write(AssetFileCache::GetCacheKey(**bundle, !(*bundle)->packed), content);
            if (!(*bundle)->packed) _files->CreateSentinelFileForSuccessfulUnpack(**bundle);
            _savedBytes += static_cast<int64_t>(content.size());
            _bundles.Remove(hash);
        }
        for (auto count = reader.Read<int32_t>(); count > 0; --count) reader.ReadText(); // skips the packages' hashes
        for (auto count = reader.Read<int32_t>(); count > 0; --count) {
            const std::string file = Replace(reader.ReadText(), "\\", "/"); // as in the manifest
            const auto content = ReadContent(reader);
            if (!_packageFiles.Remove(file)) continue;
            _files->Write(file, content);
            _savedBytes += static_cast<int64_t>(content.size());
        }
    }

    static std::span<const uint8_t> ReadContent(ByteReader& reader) {
        const auto size = reader.Read<int64_t>();
        if (size < 0) throw EndOfStreamException();
        return reader.ReadBytes(static_cast<size_t>(size));
    }

    void AddMissingContent(const AssetManifest& manifest) {
        for (const Ref<BundleEntry>& bundle : manifest.Bundles())
            if (!_files->IsUnpacked(*bundle) && !_files->IsReadyToUnpack(*bundle) &&
                _bundles.TryAdd(bundle->hash, bundle))
                _totalBytes += bundle->size;
        for (const Ref<PackageEntry>& package : manifest.Packages()) {
            if (package->files.empty() || _files->IsUnpacked(*package)) continue;
            _packages.TryAdd(package->hash, package);
            const bool wasComplete = _files->HasSentinel(*package);
            for (const FileEntry& file : package->files) {
                if (wasComplete && _files->IsCached(file.path, file.size)) continue;
                if (_packageFiles.Add(file.path)) _totalBytes += file.size;
            }
        }
    }

    const Ref<AssetFileCache> _files;
    Dictionary<std::string, Ref<BundleEntry>> _bundles;
    Dictionary<std::string, Ref<PackageEntry>> _packages;
    HashSet<std::string> _packageFiles; // paths of the missing package files
    int64_t _totalBytes = 0, _savedBytes = 0;
};

} // namespace

Task<> SaveContentFromExpansionFile(Ref<AssetManager> assets, ExpansionFiles files,
                                    std::function<void(float)> reportProgress) {
    const std::vector<std::string> found =
        files.folder.empty() ? std::vector<std::string>() : FindExpansionFiles(files);
    const auto reader = std::make_shared<ExpansionReader>(*assets);
    if (found.empty() || reader->TotalBytes() == 0) co_return;
    QzLogger::LogNormal("Content", "Starting OBB unpack");
    PublishGlobal(Presentation(), OBBUnpackStartedEvent());
    const auto total = static_cast<float>(reader->TotalBytes());
    for (const std::string& path : found) {
        co_await assets->Content->Worker().Run([reader, path] {
            std::vector<uint8_t> bytes;
            try {
                bytes = ReadBinaryFile(path);
            } catch (const IOException& e) {
                QzLogger::LogError("Content", "[Content] Unable to read obb file: {0}", e.Message());
                return;
            }
            reader->Read(bytes);
        });
        if (reportProgress) reportProgress(static_cast<float>(reader->SavedBytes()) / total);
    }
    reader->MarkCompletePackages();
    QzLogger::LogNormal("Content", "Completed OBB unpack");
    PublishGlobal(Presentation(), OBBUnpackCompletedEvent{reader->TotalBytes()});
}

} // namespace Brackwen::Client
