#pragma once
// Stores downloaded files in a folder, so that each file is downloaded only once:
//
//     packed/<hash>           a bundle or package, as downloaded
//     assets/<hash>           a bundle, ready to be opened
//     meta/unpacked/<hash>    an empty file that marks the bundle or package as complete
//     <path>                  a file from a package, or a copy of a file that is installed with the app
//
//     const auto files = New<AssetFileCache>(playerFolder + "/DownloadableContent");
//     if (!files->IsUnpacked(*bundle)) Download(files->GetCachePath(*bundle, false));
//     files->RequireInCache(*manifest);
//     files->CleanupCache();                      // deletes all files that no manifest lists
//
// Files are written under a temporary name and renamed when they are complete, so it is enough to check their length. A
// key that points outside the folder throws ArgumentException before anything is written.
#include "runtime/collections/HashSet.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

class AssetFileCache final : public Object {
public:
    static constexpr std::string_view PackedCacheKey = "packed/";
    static constexpr std::string_view AssetCacheKey = "assets/";
    static constexpr std::string_view MetaCacheKey = "meta/unpacked/";
    static constexpr int64_t cAnySize = -1; // any size except 0

    explicit AssetFileCache(std::string folder);

    const std::string& GetCacheDir() const noexcept { return _folder; }
    static std::string GetCacheKey(std::string_view address); // the address without "https://"
    static std::string GetCacheKey(const DownloadEntry& entry, bool unpacked);
    std::string GetCachePathForKey(std::string_view key) const;
    std::string GetCachePath(const DownloadEntry& entry, bool unpacked) const {
        return GetCachePathForKey(GetCacheKey(entry, unpacked));
    }

    bool IsCached(std::string_view key, int64_t expectedSize = cAnySize) const;
    bool HasSentinel(const DownloadEntry& entry) const; // whether the entry was ever unpacked; files may be missing now
    bool IsUnpacked(const DownloadEntry& entry) const;  // whether the entry was unpacked and its files still exist
    bool IsReadyToUnpack(const DownloadEntry& entry) const;

    // Marks the entry as complete, and deletes the packed download.
    void OnUnpackRequestComplete(const DownloadEntry& entry);
    void CreateSentinelFileForSuccessfulUnpack(const DownloadEntry& entry) const;

    void Write(std::string_view key, std::span<const uint8_t> content) const;          // can be called on any thread
    void CacheDownloadedAsset(std::string_view key, std::span<const uint8_t> content); // also calls RequireInCache
    void ClearCache() const;

    // Protects the files from CleanupCache() for the lifetime of this object.
    void RequireInCache(std::string_view key) { _required.Add(GetCachePathForKey(key)); }
    void RequireInCache(const DownloadEntry& entry);
    void RequireInCache(const AssetManifest& manifest);
    void CleanupCache(bool isLogged = false) const; // if false, deletions are logged as debug messages

private:
    const std::string _folder;
    HashSet<std::string> _required; // paths of the protected files
};

} // namespace Brackwen::Client
