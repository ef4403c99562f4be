#include "screens/assets/content/AssetFileCache.h"

#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"

#include <filesystem>

namespace Brackwen::Client {

namespace fs = std::filesystem;
using Utils::LoggingLevel;

static std::optional<int64_t> LengthOf(const std::string& path) {
    std::error_code error;
    const uintmax_t length = fs::file_size(path, error);
    return error ? std::nullopt : std::optional(static_cast<int64_t>(length));
}

static std::string KeyOf(std::string_view folder, const DownloadEntry& entry) {
    return std::string(folder) + entry.hash;
}

AssetFileCache::AssetFileCache(std::string folder) : _folder(fs::path(folder).lexically_normal()) {}

std::string AssetFileCache::GetCacheKey(std::string_view address) {
    const size_t scheme = address.find("://");
    return std::string(scheme == address.npos ? address : address.substr(scheme + 3));
}

std::string AssetFileCache::GetCacheKey(const DownloadEntry& entry, bool unpacked) {
    return KeyOf(unpacked ? AssetCacheKey : PackedCacheKey, entry);
}

std::string AssetFileCache::GetCachePathForKey(std::string_view key) const { return Engine::JoinBelow(_folder, key); }

bool AssetFileCache::IsCached(std::string_view key, int64_t expectedSize) const {
    const auto length = LengthOf(GetCachePathForKey(key));
    return length && (expectedSize == cAnySize ? *length > 0 : *length == expectedSize);
}

bool AssetFileCache::HasSentinel(const DownloadEntry& entry) const { return IsCached(KeyOf(MetaCacheKey, entry), 0); }

bool AssetFileCache::IsUnpacked(const DownloadEntry& entry) const {
    if (!HasSentinel(entry)) return false;
    const auto* package = dynamic_cast<const PackageEntry*>(&entry);
    if (!package) return IsCached(GetCacheKey(entry, true));
    return std::ranges::all_of(package->files, [&](const FileEntry& file) { return IsCached(file.path, file.size); });
}

bool AssetFileCache::IsReadyToUnpack(const DownloadEntry& entry) const {
    return IsCached(GetCacheKey(entry, false), entry.size);
}

void AssetFileCache::CreateSentinelFileForSuccessfulUnpack(const DownloadEntry& entry) const {
    Engine::WriteFileWhole(GetCachePathForKey(KeyOf(MetaCacheKey, entry)), "");
}

void AssetFileCache::OnUnpackRequestComplete(const DownloadEntry& entry) {
    CreateSentinelFileForSuccessfulUnpack(entry);
    const std::string packed = GetCachePath(entry, false);
    _required.Remove(packed);
    std::error_code ignored;
    fs::remove(packed, ignored);
}

void AssetFileCache::Write(std::string_view key, std::span<const uint8_t> content) const {
    Engine::WriteFileWhole(GetCachePathForKey(key), {reinterpret_cast<const char*>(content.data()), content.size()});
}

void AssetFileCache::CacheDownloadedAsset(std::string_view key, std::span<const uint8_t> content) {
    if (content.empty() || key.empty()) return;
    Write(key, content);
    RequireInCache(key);
}

void AssetFileCache::ClearCache() const {
    std::error_code ignored;
    fs::remove_all(_folder, ignored);
}

void AssetFileCache::RequireInCache(const DownloadEntry& entry) {
    RequireInCache(KeyOf(MetaCacheKey, entry));
    const auto* package = dynamic_cast<const PackageEntry*>(&entry);
    if (package)
        for (const FileEntry& file : package->files) RequireInCache(file.path);
    else
        RequireInCache(GetCacheKey(entry, true));
    if (package || !IsUnpacked(entry)) RequireInCache(GetCacheKey(entry, false));
}

void AssetFileCache::RequireInCache(const AssetManifest& manifest) {
    const auto requireAll = [&](const auto& entries) {
        for (const auto& entry : entries) RequireInCache(*entry);
    };
    requireAll(manifest.Bundles());
    requireAll(manifest.Packages());
    requireAll(manifest.DynamicBundles());
    for (const StreamingFileEntry& file : manifest.StreamingFiles()) RequireInCache(file.targetPath);
}

void AssetFileCache::CleanupCache(bool isLogged) const {
    std::error_code error;
    std::vector<fs::path> unneeded;
    for (fs::recursive_directory_iterator file(_folder, error), end; !error && file != end; file.increment(error)) {
        fs::path path = file->path();
        const bool isBeingDownloaded =
            path.extension() == ".part" && _required.Contains(path.replace_extension().string());
        if (!isBeingDownloaded && file->is_regular_file(error) && !_required.Contains(file->path().string()))
            unneeded.push_back(file->path());
    }
    for (const fs::path& path : unneeded) {
        Core::QzLogger::Log("Content", isLogged ? LoggingLevel::Normal : LoggingLevel::Debug,
                            "Deleting {0} from the cache.", path.lexically_relative(_folder).string());
        fs::remove(path, error);
    }
}

} // namespace Brackwen::Client
