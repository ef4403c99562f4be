// What the login loads: downloads, texts, content.
#include "client/login/Login.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Device.h"
#include "screens/BuiltInLocStrings.h"
#include "session/GameContent.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/LoginTelemetry.h"
#include "session/online/QzNetworkingExtensions.h"

#include <malloc.h>

namespace Brackwen::Client {

Task<> Login::LoadInitialAssets() {
    if (const auto downloads = Find<IAssetDownloads>()) co_await (_initialAssets = downloads->LoadInitialAssets());
}

Task<> Login::InitializePatches() {
    const auto patches = Find<IContentPatches>();
    return patches ? patches->InitializeAsync() : CompletedTask();
}

Task<std::string> Login::FetchVersion(std::string version) {
    const auto http = Services()->Resolve<Engine::IQzHttpClient>();
    const auto reply = co_await StartRequestWithRetryAsync(*Services()->Resolve<IClock>(), http,
                                                           {.Url = _config->AssetUrlBase + "/" + version});
    co_return reply.Content;
}

Task<> Login::LoadTexts() {
    return ReportFetch(Services(), "localization", TelemetryType::LoginTimingEnd, FetchTexts());
}

Task<> Login::FetchTexts() {
    QzLocale locale = LocalizationUtils::PrefixToLocale(Engine::Device::ThisOne().Language.substr(0, 2));
    const std::string* version = _config->LocVersions.Find(locale);
    if (!version) {
        QzLogger::LogError("Localization", "Locale '{0}' was not found, defaulting to English.", locale);
        version = _config->LocVersions.Find(locale = QzLocale::English);
    }
    const std::string path = Format("Localization/loc_{0}.txt", LocalizationUtils::LocaleToPrefix(locale));
    const StreamingAssets& files = _game->Files;
    const bool isInstalled =
        !version || *version == cInstalledVersion ||
        (files.Has(path + ".version") && files.LoadStreamingAssetText(path + ".version") == *version);
    if (!isInstalled)
        LocalizedString::LoadLocFromCSV(co_await FetchVersion(*version));
    else if (files.Has(path))
        LocalizedString::LoadLocFromCSV(files.LoadStreamingAssetText(path));
    BuiltInLocStrings::SynchronizeStrings();
}

Task<> Login::LoadContent() {
    const auto sizes = std::make_shared<FileSizes>();
    const Task<> loading =
        ReportFetch(Services(), "protodata", TelemetryType::FetchProtodataLoginTimingEnd, FetchContent(sizes),
                    [sizes](const std::exception_ptr&) {
                        return JsonObject{{"download_size", sizes->downloaded}, {"local_size", sizes->installed}};
                    });
    co_await loading.End();
    if (loading.HasFailed()) Services()->Resolve<CrashlyticsDebugger>()->OnFinishLF(ELoginFlowStep::Load_Proto_Data);
    loading.ThrowUnlessSucceeded();
}

Task<> Login::FetchContent(std::shared_ptr<FileSizes> sizes) {
    const std::string& version = _config->ProtoDataVersion;
    if (version.empty()) throw InvalidOperationException("No 'app' proto data version was specified");
    const bool isInstalled =
        version == cInstalledVersion || version == _game->Files.LoadStreamingAssetText(cContentVersionFile);
    const std::string location = isInstalled ? "streaming_assets" : _config->AssetUrlBase + "/" + version;
    std::vector<uint8_t> bytes;
    if (isInstalled) {
        bytes = _game->Files.LoadStreamingAssetBytes(cContentFile);
        sizes->installed = std::ssize(bytes);
    } else {
        const std::string text = co_await FetchVersion(version);
        bytes.assign(text.begin(), text.end());
        sizes->downloaded = std::ssize(bytes);
    }
    if (bytes.empty())
        throw ProtoDataLoadException("failed to download or read Proto APP data '" + version + "' from: " + location);
    try {
        Services()->Resolve<ProtoDataStore>()->SetLoadedData(
            ReadGameContent(std::move(bytes), _game->Environment, isInstalled));
    } catch (...) {
        throw ProtoDataLoadException("Failed to load Proto APP data '" + version + "' from: " + location,
                                     std::current_exception());
    }
    QzLogger::LogNormal("LoginFlow", "POST PROTODATA LOAD: {0} bytes of memory", ::mallinfo2().uordblks);
}

} // namespace Brackwen::Client
