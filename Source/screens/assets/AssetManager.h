#pragma once
// Finds assets in the bundles that the manifests list, and downloads the bundles that aren't on the device yet.
//
//     const auto assets = New<AssetManager>(AssetManager::Services{…});
//     assets->AssetUrlBase = "https://cdn.example.com/assets/";
//     assets->RemoteManifest["stableManifest"] = AssetManifest::Create(text);
//     assets->ProvideAssets();
//
//     const OpenBundles town = co_await assets->LoadAssetBundle("town");   // downloads it if necessary
//     Show(templates.Get("UI/Harbour"));                                   // a screen from that bundle
//     const Ref<DataAsset> rules = co_await assets->LoadData("rules");
//
// Assets in the bundles on the device override the installed assets of the same name, except for the names in
// AssetOverrides. In bundles, the names of sounds and animations start with their folder, as in
// "sounds/harbour/Play_gulls" and "animations/Harbour/Wave". The names of templates and pictures don't. Packages may
// contain sound files, such as "sounds/harbour/Play_gulls.ogg". The AssetManager is a service in the container.
#include "screens/assets/DataAsset.h"
#include "screens/assets/Pref.h"
#include "screens/assets/StreamingAssets.h"
#include "screens/assets/content/AssetBundle.h"
#include "screens/assets/content/AsyncSemaphore.h"
#include "screens/assets/content/ContentRequests.h"

namespace Qz::Engine {
class AnimationFiles;
class Assets;
class Templates;
} // namespace Qz::Engine

namespace Brackwen::Client {

// The requested bundle and its dependencies.
using OpenBundles = std::vector<Ref<AssetBundle>>;

class AssetManager final : public Object {
public:
    struct Services {
        IClock& Clock;
        Ref<Engine::IQzHttpClient> Http;
        std::string PlayerFolder;
        std::string BuiltinFolder;              // folder of the installed bundles and their manifest
        Engine::Templates* Templates = nullptr; // the templates that screens use; may be null
        Engine::Assets* Media = nullptr;        // pictures and sounds; may be null
        Engine::AnimationFiles* Animations = nullptr;
        Ref<Engine::Preferences> Preferences = {}; // may be null
    };
    explicit AssetManager(Services services);

    static constexpr int64_t MaxLoadingBytes = 8 << 20;  // limit for the total size of bundles being unpacked
    static constexpr int64_t cMaxPictureBytes = 2 << 20; // limit for pictures from the web
    static constexpr int cMaxPictureSide = 1024;         // pixels; even a small file can contain a huge picture
    static constexpr int32_t cMaxWebDownloads = 4;       // maximum number of parallel downloads in LoadData()
    static constexpr TimeSpan TimeOutDownload = TimeSpan::FromSeconds(120);
    static constexpr std::string_view cSounds = "sounds/",
                                      cAnimations = "animations/"; // prefixes of asset names

    const Ref<AssetFileCache> Files;
    const Ref<ContentDownloader> Downloader; // must be updated once a frame
    const Ref<ContentRequests> Content;

    bool DisableAssetBundles = false; // true if the game needs no downloaded bundles
    std::string AssetUrlBase;
    Ref<AssetManifest> BuiltinManifest; // may be null
    Dictionary<std::string, Ref<AssetManifest>> RemoteManifest;
    HashSet<std::string> AssetOverrides; // assets that bundles can't override; "asset_overrides" in config.json
    // Makes the assets in the manifests' bundles available to screens, as soon as the bundles are on the device.
    void ProvideAssets();

    static bool IsWebAddress(std::string_view asset);
    bool IsBuiltinAsset(std::string_view hash) const; // false for dynamic bundles, because they are always downloaded
    std::string AssetUrlForHash(const std::string& hash) const;

    // Both functions search the built-in manifest first, and then the remote ones.
    Ref<BundleEntry> GetBundleEntryByName(std::string_view bundle) const;
    Ref<BundleEntry> GetBundleEntryByAssetName(std::string_view asset) const;
    std::vector<Ref<BundleEntry>> WithDependencies(std::vector<Ref<BundleEntry>> bundles) const; // without duplicates
    bool BundleDownloaded(const BundleEntry& bundle) const; // also checks its dependencies

    // Throws IOException if the bundle doesn't exist or can't be downloaded. Missing dependencies are omitted from the
    // result.
    Task<OpenBundles> LoadAssetBundle(std::string name);
    // FetchAsset() and FetchSounds() log failed downloads instead of throwing. Shutdown() cancels FetchAsset().
    Task<> FetchAsset(std::string asset); // downloads the asset's bundle, or the picture if `asset` is a web address
    Task<> FetchSounds(std::string bank); // downloads all bundles and packages with sounds in "sounds/<bank>"
    // LoadImmediate() and FetchImmediate() block the thread, for up to TimeOutDownload.
    Ref<AssetBundle> LoadImmediate(const BundleEntry& bundle);
    void FetchImmediate(const DownloadEntry& entry); // downloads the file, but doesn't unpack it
    // Returns the contents of a file. `nameOrAddress` is the name of a bundle, or the address of any other file.
    Task<Ref<DataAsset>> LoadData(std::string nameOrAddress, int64_t maxSize = INT64_MAX);

    void CleanupCacheFromManifest(); // deletes downloaded files that no manifest lists
    // Checks the files of the manifest's bundles, and returns a description of each problem: "town:5f02 not found".
    std::vector<std::string> Validate(const AssetManifest& manifest) const;

    // The log has one line for each requested asset, such as "UI/Harbour - 1520", with the time of its first request in
    // milliseconds. Requests are only recorded while the preference "QzAssetManagerEnableContentLog" is on. If the
    // preference "QzAssetManagerEnableLog" is on, each request is also written to the game's log.
    void RecordRequest(const std::string& asset);
    std::string GetContentRequestLog() const;
    void ClearContentRequestLog() { _firstRequests.Clear(); }

    void Shutdown();                                         // cancels all current and later requests
    bool IsShutDown() const noexcept { return _isShutDown; } // if true, failed requests aren't logged as errors

private:
    bool IsPreferenceOn(const char* preference) const;
    void LogRequest(const char* what, const std::string& name) const;
    std::vector<Ref<BundleEntry>> AllBundles() const;
    void Provide(const std::string& asset, const std::function<std::optional<std::string>()>& read);
    Task<> FetchPicture(std::string address);
    Task<Ref<AssetBundle>> DownloadAndOpen(Ref<BundleEntry> entry);
    Ref<AssetBundle> OpenUnpackedBundle(const BundleEntry& entry);

    const Services _services;
    bool _isShutDown = false;
    Dictionary<std::string, WeakRef<AssetBundle>> _openBundles; // keyed by hash
    Ref<AssetBundle> _lastProvider; // stays open, because screens usually need several assets of a bundle
    int64_t _loadingBytes = 0;
    AsyncSemaphore _webDownloads{cMaxWebDownloads};
    Dictionary<std::string, Task<>> _webPictures; // keyed by address
    Dictionary<std::string, TimeSpan> _firstRequests;
};

} // namespace Brackwen::Client
