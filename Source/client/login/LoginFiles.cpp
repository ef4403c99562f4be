// The login steps that load files: downloaded assets, texts, content and patches.
#include "client/login/Login.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "runtime/Heap.h"
#include "runtime/io/Files.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/assets/AssetManager.h"
#include "session/GameContent.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/LoginTelemetry.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

Task<> Login::LoadInitialAssets() {
    if (const auto downloads = Find<IAssetDownloads>()) co_await (_initialAssets = downloads->LoadInitialAssets());
}

// Waits until the content has been loaded and patched. If the content can't be loaded, this step ends, but the patches
// keep waiting for the content of the next login attempt.
Task<> Login::InitializePatches() {
    const auto patches = Find<IContentPatches>();
    if (!patches) co_return;
    const Task<> patched = patches->InitializeAsync();
    (void)co_await WhenAny({patched, _content});
    if (!_content.HasFailed()) co_await patched;
}

static std::string KeyOf(const ClientConfig& config, const std::string& version) {
    return AssetFileCache::GetCacheKey(config.AssetUrlBase + "/" + version);
}

// Protects the downloaded content and texts from being removed from the cache, because no asset manifest lists them.
void Login::KeepFilesInCache() {
    const Ref<AssetFileCache> files = Services()->Resolve<AssetManager>()->Files;
    const auto keep = [&](const std::string& version) {
        if (!version.empty() && version != cInstalledVersion) files->RequireInCache(KeyOf(*_config, version));
    };
    keep(_config->ProtoDataVersion);
    for (const auto& [locale, version] : _config->LocVersions) keep(version);
}

// Passes the file with this version to `read`. Downloads it if it isn't cached or if `read` rejects the cached copy.
Task<> Login::ReadVersion(std::string version, ReadContent read) {
    const Ref<AssetFileCache> files = Services()->Resolve<AssetManager>()->Files;
    const std::string key = KeyOf(*_config, version);
    try {
        if (files->IsCached(key) && read(ReadBinaryFile(files->GetCachePathForKey(key)))) co_return;
    } catch (const Exception& e) {
        QzLogger::LogError("LoginFlow", "{0} is fetched again: {1}", key, e.Message());
    }
    const auto http = Services()->Resolve<Engine::IQzHttpClient>();
    const auto reply = co_await StartRequestWithRetryAsync(*Services()->Resolve<IClock>(), http,
                                                           {.Url = _config->AssetUrlBase + "/" + version});
    const std::vector<uint8_t> content(reply.Content.begin(), reply.Content.end());
    if (!read(content)) co_return;
    try {
        files->CacheDownloadedAsset(key, content);
    } catch (const IOException& e) { // the game also works without a cached copy
        QzLogger::LogError("LoginFlow", "{0} can't be kept: {1}", key, e.Message());
    }
}

Task<> Login::LoadTexts() {
    return ReportFetch(Services(), "localization", TelemetryType::LoginTimingEnd, [this] { return FetchTexts(); });
}

// Loads the English texts first, as the fallback for missing translations. Both files are fetched before either is
// loaded, so that the login's first dialogs don't appear in English.
Task<> Login::FetchTexts() {
    const std::string english = co_await FetchTexts(QzLocale::English);
    std::string translation;
    const QzLocale locale = LocalizationUtils::PrefixToLocale(Engine::Device::ThisOne().Language.substr(0, 2));
    if (!_config->LocVersions.Contains(locale))
        QzLogger::LogError("Localization", "Locale '{0}' was not found, defaulting to English.", locale);
    else if (locale != QzLocale::English)
        translation = co_await FetchTexts(locale);
    for (const std::string& texts : {english, translation}) LocalizedString::LoadLocFromCSV(texts);
    BuiltInLocStrings::SynchronizeStrings();
}

Task<std::string> Login::FetchTexts(QzLocale locale) {
    const std::string* version = _config->LocVersions.Find(locale);
    const std::string path = Format("Localization/loc_{0}.txt", LocalizationUtils::LocaleToPrefix(locale));
    const StreamingAssets& files = _game->Files;
    const bool isInstalled =
        !version || *version == cInstalledVersion ||
        (files.Has(path + ".version") && files.LoadStreamingAssetText(path + ".version") == *version);
    if (isInstalled) co_return files.Has(path) ? files.LoadStreamingAssetText(path) : "";
    std::string texts;
    try {
        co_await ReadVersion(*version, [&texts](const std::vector<uint8_t>& content) {
            texts.assign(content.begin(), content.end());
            return texts.find("\",\"") != texts.npos; // every line contains this separator
        });
    } catch (const FetchConfigException&) {
        throw InvalidOperationException(
            Format("failed to download localization text for locale: '{0}', version: {1}", locale, *version),
            std::current_exception());
    }
    co_return texts;
}

Task<> Login::LoadContent() {
    const auto sizes = std::make_shared<FileSizes>();
    _content = ReportFetch(
        Services(), "protodata", TelemetryType::FetchProtodataLoginTimingEnd,
        [this, sizes] { return FetchContent(sizes); },
        [sizes](const std::exception_ptr&) {
            return JsonObject{{"download_size", sizes->downloaded}, {"local_size", sizes->installed}};
        });
    co_await _content.End();
    if (_content.HasFailed()) Services()->Resolve<CrashlyticsDebugger>()->OnFinishLF(ELoginFlowStep::Load_Proto_Data);
    _content.ThrowUnlessSucceeded();
}

Task<> Login::FetchContent(std::shared_ptr<FileSizes> sizes) {
    const std::string version = _config->ProtoDataVersion;
    if (version.empty()) throw InvalidOperationException("No 'app' proto data version was specified");
    const bool isInstalled =
        version == cInstalledVersion || version == _game->Files.LoadStreamingAssetText(cContentVersionFile);
    const std::string location = isInstalled ? "streaming_assets" : _config->AssetUrlBase + "/" + version;
    const std::string notFoundMessage = "failed to download or read Proto APP data '" + version + "' from: " + location;
    const ReadContent load = [&](std::vector<uint8_t> bytes) {
        (isInstalled ? sizes->installed : sizes->downloaded) = std::ssize(bytes);
        if (bytes.empty()) throw ProtoDataLoadException(notFoundMessage);
        try {
            Services()->Resolve<ProtoDataStore>()->SetLoadedData(
                ReadGameContent(std::move(bytes), _game->Environment, isInstalled));
        } catch (...) {
            throw ProtoDataLoadException("Failed to load Proto APP data '" + version + "' from: " + location,
                                         std::current_exception());
        }
        return true;
    };
    try {
        if (isInstalled)
            load(_game->Files.LoadStreamingAssetBytes(cContentFile));
        else
            co_await ReadVersion(version, load);
    } catch (const FetchConfigException&) {
        throw ProtoDataLoadException(notFoundMessage, std::current_exception());
    }
    QzLogger::LogForced("LoginFlow", "POST PROTODATA LOAD: {0} bytes of memory", Heap::Read().used);
}

} // namespace Brackwen::Client
