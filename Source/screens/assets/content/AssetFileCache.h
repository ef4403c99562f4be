#pragma once
// The files that were downloaded, below one folder, so that each is fetched once:
//
//     packed/<hash>           a bundle or package as it came
//     assets/<hash>           a bundle, ready to be opened
//     meta/unpacked/<hash>    empty: that bundle or package is complete
//     <path>                  a file out of a package, or a copy of one that came with the app
//
//     const auto files = New<AssetFileCache>(playerFolder + "/DownloadableContent");
//     if (!files->IsUnpacked(*bundle)) Download(files->GetCachePath(*bundle, false));
//     files->RequireInCache(*manifest);
//     files->CleanupCache();                      // deletes all that no manifest needs
//
// A file gets its name only once it is complete, so only its length is checked. A key that leads out of the folder
// throws an ArgumentException, before anything is written.
#include "runtime/collections/HashSet.h"
#include "screens/assets/manifest/AssetManifest.h"

namespace Brackwen::Client {

class AssetFileCache final : public Object {
public:
    static constexpr std::string_view PackedCacheKey = "packed/";
    static constexpr std::string_view AssetCacheKey = "assets/";
    static constexpr std::string_view MetaCacheKey = "meta/unpacked/";
    static constexpr int64_t cAnySize = -1; // any size but 0

    explicit AssetFileCache(std::string folder);

    const std::string& GetCacheDir() const noexcept { return _folder; }
    static std::string GetCacheKey(std::string_view address); // for a file from that address, without "https://"
    static std::string GetCacheKey(const DownloadEntry& entry, bool unpacked);
    std::string GetCachePathForKey(std::string_view key) const;
    std::string GetCachePath(const DownloadEntry& entry, bool unpacked) const {
        return GetCachePathForKey(GetCacheKey(entry, unpacked));
    }

    bool IsCached(std::string_view key, int64_t expectedSize = cAnySize) const;
    bool HasSentinel(const DownloadEntry& entry) const; // it was unpacked, and may have been damaged since
    bool IsUnpacked(const DownloadEntry& entry) const;  // it was unpacked, and its files are still there
    bool IsReadyToUnpack(const DownloadEntry& entry) const;

    // Marks the entry as complete, and deletes its download, which is no longer needed.
    void OnUnpackRequestComplete(const DownloadEntry& entry);
    void CreateSentinelFileForSuccessfulUnpack(const DownloadEntry& entry) const;

    void Write(std::string_view key, std::span<const uint8_t> content) const;          // on any thread
    void CacheDownloadedAsset(std::string_view key, std::span<const uint8_t> content); // kept even without a manifest
    void ClearCache() const;

    // Required files are kept for as long as this object exists.
    void RequireInCache(std::string_view key) { _required.Add(GetCachePathForKey(key)); }
    void RequireInCache(const DownloadEntry& entry);
    void RequireInCache(const AssetManifest& manifest);
    void CleanupCache(bool isLogged = false) const; // if false, logs deletions as debug messages

private:
    const std::string _folder;
    HashSet<std::string> _required; // paths
};

} // namespace Brackwen::Client
