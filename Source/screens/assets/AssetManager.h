#pragma once
// Assets that don't come with the game: which ones can be downloaded, and which of them are on the device.
//
//     const auto assets = New<AssetManager>(AssetManager::Services{…});
//     assets->AssetUrlBase = "https://cdn.example.com/assets/";
//     assets->RemoteManifest["stableManifest"] = AssetManifest::Create(text);
//     assets->ProvideAssets();
//
//     const OpenBundles town = co_await assets->LoadAssetBundle("town");   // downloaded if need be
//     Show(templates.Get("UI/Harbour"));                                   // a screen of that bundle
//     const Ref<DataAsset> rules = co_await assets->LoadData("rules");
//
// Assets in the bundles on the device replace those of the same name that came with the game, except for the names in
// AssetOverrides. In bundles the names of sounds and animations begin with their folder, as in
// "sounds/harbour/Play_gulls" and "animations/Harbour/Wave"; those of templates and pictures don't. Packages may have
// sound files: "sounds/harbour/Play_gulls.ogg". The AssetManager is a service of the container.
#include "screens/assets/DataAsset.h"
#include "screens/assets/Pref.h"
#include "screens/assets/StreamingAssets.h"
#include "screens/assets/content/AssetBundle.h"
#include "screens/assets/content/ContentRequests.h"
#include "screens/assets/content/Places.h"

namespace Qz::Engine {
class AnimationFiles;
class Assets;
class Templates;
} // namespace Qz::Engine

namespace Brackwen::Client {

// The requested bundle, and those that it depends on.
using OpenBundles = std::vector<Ref<AssetBundle>>;

class AssetManager final : public Object {
public:
    struct Services {
        IClock& Clock;
        Ref<Engine::IQzHttpClient> Http;
        std::string PlayerFolder;
        std::string BuiltinFolder;              // bundles that come with the game, and their manifest
        Engine::Templates* Templates = nullptr; // where screens look for their templates; may be null
        Engine::Assets* Media = nullptr;        // pictures and sounds
        Engine::AnimationFiles* Animations = nullptr;
        Ref<Engine::Preferences> Preferences = {}; // may be null
    };
    explicit AssetManager(Services services);

    static constexpr int64_t MaxLoadingBytes = 8 << 20;  // for all bundles that are unpacked at the same time
    static constexpr int64_t cMaxPictureBytes = 2 << 20; // for a picture from the web
    static constexpr int cMaxPictureSide = 1024;         // pixels; a small file may hold a huge picture
    static constexpr int32_t cMaxWebFiles = 4;           // how many LoadData fetches at the same time
    static constexpr TimeSpan TimeOutDownload = TimeSpan::FromSeconds(120);
    static constexpr std::string_view cSounds = "sounds/", cAnimations = "animations/"; // folders in names

    const Ref<AssetFileCache> Files;
    const Ref<ContentDownloader> Downloader; // to be updated once a frame
    const Ref<ContentRequests> Content;

    bool DisableAssetBundles = false; // true if the game needs no downloaded bundles
    std::string AssetUrlBase;
    Ref<AssetManifest> BuiltinManifest; // may be null
    Dictionary<std::string, Ref<AssetManifest>> RemoteManifest;
    HashSet<std::string> AssetOverrides; // names that bundles can't replace: "asset_overrides" in config.json
    // From now on screens find the assets in these manifests' bundles, as soon as those are on the device.
    void ProvideAssets();

    static bool IsInWeb(std::string_view asset);      // whether `asset` is a web address
    bool IsBuiltinAsset(std::string_view hash) const; // false for dynamic bundles, which are always downloaded
    std::string AssetUrlForHash(const std::string& hash) const;

    // These search the builtin manifest, and then the remote ones.
    Ref<BundleEntry> GetBundleEntryByName(std::string_view bundle) const;
    Ref<BundleEntry> GetBundleEntryByAssetName(std::string_view asset) const;
    std::vector<Ref<BundleEntry>> WithDependencies(std::vector<Ref<BundleEntry>> bundles) const; // each once
    bool BundleDownloaded(const BundleEntry& bundle) const; // also checks its dependencies

    // Throws IOException if there is no such bundle, or it can't be downloaded. Missing dependencies are left out.
    Task<OpenBundles> LoadAssetBundle(std::string name);
    // These never fail: what can't be downloaded is logged.
    Task<> BringAsset(std::string asset); // downloads the asset's bundle, or a picture if `asset` is its address
    Task<> BringSounds(std::string bank); // downloads all bundles and packages with sounds in "sounds/<bank>"
    // These block the thread, for TimeOutDownload at most.
    Ref<AssetBundle> LoadImmediate(const BundleEntry& bundle);
    void FetchImmediate(const DownloadEntry& entry); // downloads the file, but doesn't unpack it
    // Returns the whole file of the bundle with that name, or the file at that address.
    Task<Ref<DataAsset>> LoadData(std::string nameOrAddress, int64_t maxSize = INT64_MAX);

    void CleanupCacheFromManifest(); // deletes what no manifest needs
    // Checks the files of the manifest's bundles, and returns each fault as a sentence: "town:5f02 not found".
    std::vector<std::string> Validate(const AssetManifest& manifest) const;

    // The requested assets, and when each was first requested: "UI/Harbour - 1520" in milliseconds, one per line. They
    // are recorded while the device's preference "QzAssetManagerEnableContentLog" is on. With
    // "QzAssetManagerEnableLog", each request is also written to the game's log.
    void NoteRequest(const std::string& asset);
    std::string GetContentRequestLog() const;
    void ClearContentRequestLog() { _firstRequests.Clear(); }

    void Shutdown(); // cancels all requests, and those that are made later

private:
    bool IsOn(const char* preference) const;
    void LogRequest(const char* what, const std::string& name) const;
    std::vector<Ref<BundleEntry>> AllBundles() const;
    void Provide(const std::string& asset, const std::function<std::optional<std::string>()>& read);
    Task<> BringPicture(std::string address);
    Task<Ref<AssetBundle>> Open(Ref<BundleEntry> entry);
    Ref<AssetBundle> OpenFile(const BundleEntry& entry);

    const Services _services;
    Dictionary<std::string, WeakRef<AssetBundle>> _open; // by hash
    int64_t _loadingBytes = 0;
    Places _webFiles{cMaxWebFiles};
    Dictionary<std::string, Task<>> _webPictures; // by address
    Dictionary<std::string, TimeSpan> _firstRequests;
};

} // namespace Brackwen::Client
