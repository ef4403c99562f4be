#include "screens/assets/AssetManager.h"

#include "core/logging/QzLogger.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/assets/Assets.h"
#include "engine/device/Files.h"
#include "engine/render/PixelFiles.h"
#include "engine/templates/Templates.h"
#include "runtime/io/Files.h"
#include "runtime/tasks/Delay.h"
#include "runtime/text/Format.h"
#include "screens/EnginePrefsDrivenConfig.h"

#include <filesystem>

namespace Brackwen::Client {

using Core::QzLogger;

static constexpr const char* cChannel = "Content";
static constexpr const char* cEnableLog = "QzAssetManagerEnableLog";
static constexpr std::string_view cFile = "file://";

AssetManager::AssetManager(Services services)
    : Files(New<AssetFileCache>(services.PlayerFolder + "/DownloadableContent")),
      Downloader(New<ContentDownloader>(services.Clock, services.Http)),
      Content(New<ContentRequests>(
          Files, Downloader,
          [self = WeakTo(this)](const std::string& hash) { return self.Lock()->AssetUrlForHash(hash); })),
      _services(std::move(services)) {
    Downloader->IsLogging = [weak = WeakTo(this)] {
        const Ref<AssetManager> self = weak.Lock();
        return self && self->IsPreferenceOn(cEnableLog);
    };
    const std::string path = _services.BuiltinFolder + "/builtin_manifest.txt";
    try {
        if (FileExists(path)) BuiltinManifest = AssetManifest::CreateFromFile(path);
    } catch (const Exception& e) { // the game also works without this manifest
        QzLogger::LogError("Initialization", "Failed to load built-in manifest: {0}", e.Message());
    }
}

void AssetManager::Shutdown() {
    _isShutDown = true;
    Content->Shutdown();
    Downloader->CancelAllDownloads();
    _webDownloads.Close();
}

// The loader ignores a leading slash, so "/https://…" is a web address, too.
bool AssetManager::IsWebAddress(std::string_view asset) {
    asset.remove_prefix(std::min(asset.find_first_not_of('/'), asset.size()));
    return asset.starts_with("https://") || asset.starts_with("http://");
}

bool AssetManager::IsBuiltinAsset(std::string_view hash) const {
    const auto has = [hash](const auto& entries) {
        return std::ranges::any_of(entries, [hash](const auto& entry) { return entry->hash == hash; });
    };
    return BuiltinManifest && (has(BuiltinManifest->Bundles()) || has(BuiltinManifest->Packages()));
}

std::string AssetManager::AssetUrlForHash(const std::string& hash) const {
    return IsBuiltinAsset(hash) ? std::string(cFile) + Engine::JoinBelow(_services.BuiltinFolder, hash)
                                : AssetUrlBase + hash;
}

Ref<BundleEntry> AssetManager::GetBundleEntryByName(std::string_view bundle) const {
    Ref<BundleEntry> entry = BuiltinManifest ? BuiltinManifest->GetBundleByName(bundle) : nullptr;
    for (const auto& [name, manifest] : RemoteManifest)
        if (!entry) entry = manifest->GetBundleByName(bundle);
    return entry;
}

Ref<BundleEntry> AssetManager::GetBundleEntryByAssetName(std::string_view asset) const {
    Ref<BundleEntry> entry = BuiltinManifest ? BuiltinManifest->GetBundleContainingAsset(asset) : nullptr;
    for (const auto& [name, manifest] : RemoteManifest)
        if (!entry) entry = manifest->GetBundleContainingAsset(asset);
    return entry;
}

std::vector<Ref<BundleEntry>> AssetManager::WithDependencies(std::vector<Ref<BundleEntry>> bundles) const {
    for (size_t i = 0; i < bundles.size(); ++i)
        for (const std::string& name : std::vector(bundles[i]->dependencies)) {
            const Ref<BundleEntry> dependency = GetBundleEntryByName(name);
            if (!dependency)
                QzLogger::LogError(cChannel, "unable to request asset bundle dependency {0}", name);
            else if (std::ranges::find(bundles, dependency) == bundles.end())
                bundles.push_back(dependency);
        }
    return bundles;
}

bool AssetManager::BundleDownloaded(const BundleEntry& bundle) const {
    const auto isOnDevice = [&](const BundleEntry& entry) {
        return Files->IsUnpacked(entry) || Files->IsReadyToUnpack(entry);
    };
    return RemoteManifest.IsEmpty() ||
           (isOnDevice(bundle) && std::ranges::all_of(bundle.dependencies, [&](const std::string& name) {
                const Ref<BundleEntry> dependency = GetBundleEntryByName(name);
                return dependency && isOnDevice(*dependency);
            }));
}

Task<OpenBundles> AssetManager::LoadAssetBundle(std::string name) {
    const Ref<BundleEntry> entry = GetBundleEntryByName(name);
    if (!entry) throw IOException("There is no bundle " + name + ".");
    LogRequest("asset bundle", name);
    std::vector<Task<Ref<AssetBundle>>> loading;
    for (const Ref<BundleEntry>& each : WithDependencies({entry})) loading.push_back(DownloadAndOpen(each));
    for (const Task<Ref<AssetBundle>>& each : loading) co_await each.End();
    OpenBundles bundles;
    for (const Task<Ref<AssetBundle>>& each : loading)
        if (!each.Failure()) bundles.push_back(each.Result());
    loading[0].ThrowUnlessSucceeded();
    co_return bundles;
}

bool AssetManager::IsPreferenceOn(const char* preference) const {
    return _services.Preferences && Engine::PlayerPrefBool(_services.Preferences, preference, false);
}

void AssetManager::LogRequest(const char* what, const std::string& name) const {
    if (IsPreferenceOn(cEnableLog))
        QzLogger::LogNormal(cChannel, "Requesting {0} {1} - {2}", what, name,
                            static_cast<int64_t>(_services.Clock.Elapsed().TotalMilliseconds()));
}

void AssetManager::RecordRequest(const std::string& asset) {
    LogRequest("asset", asset);
    if (IsPreferenceOn("QzAssetManagerEnableContentLog")) _firstRequests.TryAdd(asset, _services.Clock.Elapsed());
}

std::string AssetManager::GetContentRequestLog() const {
    std::string log; // in the order of the first requests
    for (const auto& [asset, time] : _firstRequests)
        log += Format("{0} - {1}\n", asset, static_cast<int64_t>(time.TotalMilliseconds()));
    return log;
}

Task<> AssetManager::FetchAsset(std::string asset) {
    RecordRequest(asset);
    try {
        if (IsWebAddress(asset)) {
            Task<>& picture = _webPictures[asset];
            if (!picture || picture.HasFailed()) picture = FetchPicture(asset);
            co_await Task<>(picture);
        } else if (const auto entry = GetBundleEntryByAssetName(asset); entry && !AssetOverrides.Contains(asset)) {
            co_await LoadAssetBundle(entry->name);
        }
    } catch (const Exception&) { // the failure has already been logged
        // After the shutdown, the asset mustn't be reported as missing.
        if (_isShutDown) throw OperationCanceledException();
    }
}

// Doesn't store the picture on the device. No manifest lists it, so the next startup would delete it.
Task<> AssetManager::FetchPicture(std::string address) {
    try {
        const Ref<DataAsset> file = co_await LoadData(address, cMaxPictureBytes);
        const std::string content(file->bytes.begin(), file->bytes.end());
        if (!Engine::IsPixels(content)) throw FormatException("It isn't a picture.");
        const int side = Engine::LongestSideOf(content);
        if (side == 0 || side > cMaxPictureSide) throw FormatException("It is damaged, or too large.");
        if (_services.Media) _services.Media->Provide(address, [content] { return content; });
    } catch (const Exception& e) {
        if (!_isShutDown) QzLogger::LogError(cChannel, "Failed to load asset: {0}\n{1}", address, e.Message());
        throw;
    }
}

Task<> AssetManager::FetchSounds(std::string bank) {
    const auto isInside = [folder = std::string(cSounds) + bank + "/"](const std::string& name) {
        return name.starts_with(folder);
    };
    std::vector<Task<bool>> downloads;
    for (const Ref<BundleEntry>& bundle : AllBundles())
        if (std::ranges::any_of(bundle->assets, isInside))
            downloads.push_back(Content->RequestContent(bundle)->AsyncTask);
    for (const auto& [name, manifest] : RemoteManifest)
        for (const Ref<PackageEntry>& package : manifest->Packages())
            if (std::ranges::any_of(package->files, isInside, &FileEntry::path))
                downloads.push_back(Content->RequestContent(package)->AsyncTask);
    for (const Task<bool>& each : downloads) co_await each.End();
}

void AssetManager::Provide(const std::string& asset, const std::function<std::optional<std::string>()>& read) {
    if (asset.starts_with(cSounds)) {
        if (_services.Media) _services.Media->ProvideSound(asset.substr(cSounds.size()), read);
    } else if (asset.starts_with(cAnimations)) {
        if (_services.Animations) _services.Animations->Provide(asset.substr(cAnimations.size()), read);
    } else {
        if (_services.Templates) _services.Templates->Provide(asset, read);
        if (_services.Media) _services.Media->Provide(asset, read);
    }
}

static std::vector<Ref<BundleEntry>> BundlesOf(const AssetManifest& manifest) {
    std::vector<Ref<BundleEntry>> bundles = manifest.Bundles();
    bundles.insert(bundles.end(), manifest.DynamicBundles().begin(), manifest.DynamicBundles().end());
    return bundles;
}

// ProvideAssets() lets later bundles override earlier ones, so the built-in bundles come last.
std::vector<Ref<BundleEntry>> AssetManager::AllBundles() const {
    std::vector<Ref<AssetManifest>> manifests;
    for (const auto& [name, manifest] : RemoteManifest) manifests.insert(manifests.begin(), manifest);
    if (BuiltinManifest) manifests.push_back(BuiltinManifest);
    std::vector<Ref<BundleEntry>> all;
    for (const Ref<AssetManifest>& manifest : manifests)
        for (const Ref<BundleEntry>& bundle : BundlesOf(*manifest)) all.push_back(bundle);
    return all;
}

void AssetManager::ProvideAssets() {
    if (_services.Media) _services.Media->ExtraSoundFolder = Files->GetCachePathForKey("sounds");
    const auto provide = [&](const Ref<BundleEntry>& entry, const std::string& asset) {
        if (AssetOverrides.Contains(asset)) {
            QzLogger::LogNormal(cChannel, "Asset \"{0}\" was overridden", asset);
            return;
        }
        Provide(asset, [weak = WeakTo(this), entry, asset]() -> std::optional<std::string> {
            const Ref<AssetManager> self = weak.Lock();
            if (!self || !self->Files->IsUnpacked(*entry)) return std::nullopt;
            self->_lastProvider = self->OpenUnpackedBundle(*entry);
            return self->_lastProvider->Load(asset);
        });
    };
    for (const Ref<BundleEntry>& entry : AllBundles())
        for (const std::string& asset : entry->assets) provide(entry, asset);
}

namespace {

// Limits how many bundles are unpacked at the same time. A bundle has to wait while the total size of the bundles being
// unpacked is MaxLoadingBytes or more.
class LoadingSlot {
public:
    LoadingSlot(int64_t& loadingBytes, int64_t size) : _loadingBytes(loadingBytes), _size(size) {}
    ~LoadingSlot() {
        if (_isTaken) _loadingBytes -= _size;
    }
    bool TryTake() {
        if (_isTaken || _loadingBytes >= AssetManager::MaxLoadingBytes) return _isTaken;
        _loadingBytes += _size;
        return _isTaken = true;
    }

private:
    int64_t& _loadingBytes;
    const int64_t _size;
    bool _isTaken = false;
};

} // namespace

Task<Ref<AssetBundle>> AssetManager::DownloadAndOpen(Ref<BundleEntry> entry) {
    if (const auto open = _openBundles[entry->hash].Lock()) co_return open;
    if (const int32_t delay =
            _services.Preferences ? _services.Preferences->GetInt(EnginePrefsDrivenConfig::cDebugLoadDelay) : 0)
        co_await Delay(_services.Clock, TimeSpan::FromMilliseconds(delay));
    LoadingSlot slot(_loadingBytes, entry->size);
    const auto request =
        Content->RequestContent(entry, ContentRequestType::DownloadAndUnpack, [&slot] { return !slot.TryTake(); });
    if (!co_await request->AsyncTask) {
        const std::string problem = "Failed to load asset: " + entry->name + "\n" + request->ErrorText();
        if (!_isShutDown) QzLogger::LogError(cChannel, problem);
        throw IOException(problem, request->Failure());
    }
    co_return OpenUnpackedBundle(*entry);
}

Ref<AssetBundle> AssetManager::OpenUnpackedBundle(const BundleEntry& entry) {
    WeakRef<AssetBundle>& known = _openBundles[entry.hash];
    if (const auto open = known.Lock()) return open;
    const std::string path = Files->GetCachePath(entry, true);
    try {
        const auto bundle = New<AssetBundle>(entry.name, path);
        known = bundle;
        return bundle;
    } catch (const FormatException& e) { // deletes the damaged file, so that the next request downloads it again
        QzLogger::LogError(cChannel, "Failed to load asset: {0}\n{1}", entry.name, e.Message());
        std::error_code ignored;
        std::filesystem::remove(path, ignored);
        throw;
    }
}

Ref<AssetBundle> AssetManager::LoadImmediate(const BundleEntry& bundle) {
    if (!Files->IsUnpacked(bundle)) {
        FetchImmediate(bundle);
        UnpackBundle(*Files, bundle);
        Files->OnUnpackRequestComplete(bundle);
    }
    return OpenUnpackedBundle(bundle);
}

void AssetManager::FetchImmediate(const DownloadEntry& entry) {
    if (Files->IsReadyToUnpack(entry)) return;
    const std::string address = AssetUrlForHash(entry.hash);
    std::string content;
    if (address.starts_with(cFile)) {
        content = ReadTextFile(address.substr(cFile.size()));
    } else {
        // HTTP requests run on the network thread, so it is safe to block this one.
        const auto reply =
            _services.Http->StartRequest({.Url = address, .Timeout = TimeOutDownload, .MaxSilence = TimeOutDownload});
        reply.Wait();
        content = reply.Result().Content;
    }
    if (static_cast<int64_t>(content.size()) != entry.size)
        throw IOException("Unable to load " + entry.name + ": its download has the wrong size.");
    Engine::WriteFileWhole(Files->GetCachePath(entry, false), content);
}

Task<Ref<DataAsset>> AssetManager::LoadData(std::string nameOrAddress, int64_t maxSize) {
    if (const Ref<BundleEntry> entry = GetBundleEntryByName(nameOrAddress)) {
        const auto request = Content->RequestContent(entry);
        if (!co_await request->AsyncTask)
            throw IOException(entry->name + ": " + request->ErrorText(), request->Failure());
        co_return New<DataAsset>(ReadBinaryFile(Files->GetCachePath(*entry, true)));
    }
    if (nameOrAddress.starts_with(cFile)) co_return New<DataAsset>(ReadBinaryFile(nameOrAddress.substr(cFile.size())));
    const Ref<AssetManager> self = RefTo(this); // keeps _webDownloads alive until the permit is released
    const AsyncSemaphore::Permit permit = co_await _webDownloads.Acquire();
    for (int32_t retries = 2;; --retries) try {
            const auto reply =
                co_await _services.Http->StartRequest({.Url = std::string(Trim(nameOrAddress)), .MaxSize = maxSize});
            co_return New<DataAsset>(std::vector<uint8_t>(reply.Content.begin(), reply.Content.end()));
        } catch (const Engine::QzHttpException&) {
            if (retries == 0) throw;
        }
}

std::vector<std::string> AssetManager::Validate(const AssetManifest& manifest) const {
    std::vector<std::string> faults;
    for (const Ref<BundleEntry>& entry : BundlesOf(manifest)) {
        const std::string name = entry->name + ":" + entry->hash;
        const std::string path = Files->GetCachePath(*entry, true);
        if (!FileExists(path)) {
            faults.push_back(name + " not found");
            continue;
        }
        try {
            const auto bundle = New<AssetBundle>(entry->name, path);
            for (const std::string& asset : entry->assets)
                if (!bundle->Contains(asset)) faults.push_back(name + " does not contain " + asset);
        } catch (const Exception&) {
            faults.push_back(name + " could not be loaded");
        }
    }
    return faults;
}

void AssetManager::CleanupCacheFromManifest() {
    for (const auto& [name, manifest] : RemoteManifest) Files->RequireInCache(*manifest);
    if (BuiltinManifest) Files->RequireInCache(*BuiltinManifest);
    Files->CleanupCache(IsPreferenceOn(cEnableLog));
}

} // namespace Brackwen::Client
