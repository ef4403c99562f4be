#include "client/login/Login.h"

#include "client/login/EarlyLogin.h"
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "core/reflection/EnumTraits.h"
#include "features/consent/AgeVerificationDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "runtime/tasks/Delay.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/assets/manifest/VersionMapping.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/ILoadingScreen.h"
#include "screens/ui/root/UIManager.h"
#include "session/RollingOfferManager.h"
#include "session/accounts/IAuthService.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/LoginTelemetry.h"
#include "session/online/QzNetworkingExtensions.h"

namespace Brackwen::Client {

static constexpr const char* cUnsupportedClient = "UnsupportedClient";

Login::Login(Container& services)
    : _services(RefTo(&services)), _game(services.Resolve<PlayersGame>()),
      _isOnline(services.Resolve<EnginePrefsDrivenConfig>()->ConnectionMode == SessionConnectionMode::Online) {}

static std::string VersionMappingFile(Container& services) {
    return VersionMapping::FileName(services.Resolve<QzConfig>()->GetValue<std::string>("bundleVersion"));
}

Task<> Login::RetrieveClientConfig() {
    if (_isOnline) {
        co_await ReportFetch(
            Services(), "client_config", TelemetryType::ClientConfigLoginTimingEnd,
            [this] { return FetchClientConfig(); },
            [](const std::exception_ptr& failure) {
                const bool isSupported = !failure || MessageOf(failure) != cUnsupportedClient;
                return JsonObject{{"client_supported", isSupported}};
            });
    } else {
        _config = New<ClientConfig>();
        _config->AssetUrlBase = Services()->Resolve<QzConfig>()->GetValue<std::string>("development_asset_url");
        if (!_config->AssetUrlBase.empty())
            _config->AssetManifestPath = _config->AssetUrlBase + "/" + VersionMappingFile(*Services());
        _config->ProtoDataVersion = cInstalledVersion;
        for (const Enumerator& locale : EnumTraits<QzLocale>::Values())
            _config->LocVersions[static_cast<QzLocale>(locale.value)] = cInstalledVersion;
    }
    KeepFilesInCache();
    Services()->Remove<ClientConfig>(); // a failed login attempt may have added one
    Services()->AddInstance(_config);
}

static std::string TextAt(const JsonObject& reply, std::string_view key) {
    const JsonValue value = reply[key];
    return value.IsNull() ? "" : value.As<std::string>();
}

Task<> Login::FetchClientConfig() {
    const auto url = Services()->Resolve<QzConfig>()->GetValue<std::string>("client_config_url");
    const std::string text = co_await FetchClientConfigText(url);
    if (text.empty()) throw FetchConfigException(cUnsupportedClient);
    const auto reply = JsonValue::Parse(text).As<JsonObject>();
    if (!GetAndConvert<bool>(reply, "supported_client")) throw FetchConfigException(cUnsupportedClient);

    auto config = New<ClientConfig>();
    config->AssetUrlBase = TextAt(reply, "asset_url_base_akamai");
    if (config->AssetUrlBase.empty()) config->AssetUrlBase = GetAndConvert<std::string>(reply, "asset_url_base");
    const std::string mapping = VersionMappingFile(*Services());
    std::string folder = TextAt(reply, "version_mapping_path_akamai");
    if (folder.empty()) folder = TextAt(reply, "version_mapping_path");
    config->AssetManifestPath = folder.empty() ? config->AssetUrlBase + mapping : folder + "/" + mapping;
    if (const JsonObject* versions = reply["localization"].TryAs<JsonObject>())
        for (const auto& [prefix, version] : *versions)
            if (QzLocale locale; LocalizationUtils::TryConvertPrefixToLocale(prefix, locale))
                config->LocVersions[locale] = GetAndConvert<std::string>(*versions, prefix);
    config->ProtoDataVersion = GetAndConvert<std::string>(reply, "protodata_app_version");
    _config = config;
}

// Returns whether the service reported an internal error. This version of the game may still be supported in that case.
static bool IsInternalServerError(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const Engine::QzHttpException& e) {
        return e.Response.ResponseCode == 500;
    } catch (...) {
        return false;
    }
}

// Makes up to three attempts. Throws a FetchConfigException if the service never responds or only reports internal
// errors (500). Returns an empty string if it responds without a configuration.
Task<std::string> Login::FetchClientConfigText(std::string url) {
    const auto http = Services()->Resolve<Engine::IQzHttpClient>();
    const auto clock = Services()->Resolve<IClock>();
    bool hasAnswer = false;
    for (int32_t attempts = 0; attempts < 3; ++attempts) {
        const Task<Engine::QzHttpResponse> request = http->StartRequest({.Url = url});
        co_await request.End();
        if (request.HasSucceeded() && !request.Result().Content.empty()) co_return request.Result().Content;
        hasAnswer |=
            request.HasSucceeded() || !(IsWithoutAnswer(request.Failure()) || IsInternalServerError(request.Failure()));
        QzLogger::LogError("RetrieveOnlineClientConfigBlock", "{0} :: attempts {1} :: {2}", url, attempts,
                           request.HasFailed() ? MessageOf(request.Failure()) : "an empty answer");
        co_await Delay(*clock, TimeSpan::FromMilliseconds(500 * attempts));
    }
    if (!hasAnswer) throw FetchConfigException("There is no answer from " + url);
    co_return "";
}

Task<> Login::InitializePurchases() {
    if (const auto purchases = Find<IIAPManager>()) purchases->InitializeQzPurchase();
    return CompletedTask();
}

// Shows or hides a spinning chip on the loading screen. The chip appears after a short delay, so that players don't see
// it if the answer arrives quickly.
void Login::ShowWaiting(bool isWaiting) const {
    const auto ui = Find<UIManager>();
    auto* screen = ui ? dynamic_cast<ILoadingScreen*>(ui->LoadingScreen.Get()) : nullptr;
    if (screen) screen->SetRotateChipActive(isWaiting, isWaiting ? 0.5f : 0);
}

Task<> Login::Authenticate() {
    const auto clock = Services()->Resolve<IClock>();
    const TimeSpan start = clock->Elapsed();
    co_await AskForAge(Services());
    const std::optional<AuthenticationData> chosen = co_await New<EarlyLogin>(Services())->AskForAccount();
    const Task<AuthenticationData> account =
        chosen ? CompletedTask(*chosen) : Services()->Resolve<IAuthService>()->AuthenticateAsync();
    ShowWaiting(true);
    co_await account.End();
    ShowWaiting(false);
    _account = co_await account;
    ReportSessionStep(*Services(), "authenticate", clock->Elapsed() - start);
}

Task<> Login::FetchPassProgress() {
    const auto progress = Find<ISeasonPassProgress>();
    return progress ? progress->FetchZidorUserProgressData() : CompletedTask();
}

Task<> Login::FetchOfferAttributes() {
    return Services()->Resolve<RollingOfferManager>()->GetRollingOfferUserAttribute();
}

Task<> Login::CheckForDeepLink() {
    if (const auto notifications = Find<ISessionNotifications>())
        notifications->CheckForDeeplinkAndCancelLocalNotification();
    return CompletedTask();
}

// Logs when the store's product list has arrived. This can be long after the login.
static Task<> AwaitProducts(Ref<IIAPManager> purchases, Ref<CrashlyticsDebugger> trail) {
    trail->OnStartLF(ELoginFlowStep::Wait_For_API_Products_Action_Block);
    while (purchases && !purchases->ProductsRequestComplete()) co_await Yield();
    trail->OnFinishLF(ELoginFlowStep::Wait_For_API_Products_Action_Block);
}

// Waits briefly for the store's prices, so that they are usually available when the player opens the store.
Task<> Login::WaitForProducts() {
    const Task<> products = AwaitProducts(Find<IIAPManager>(), Services()->Resolve<CrashlyticsDebugger>());
    DeferredClient::ForgetTask(products);
    const auto misc =
        Services()->Resolve<IProtoResolver>()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const TimeSpan limit = misc ? misc->LoadingWaitForIAPsTimeout : TimeSpan::FromSeconds(3);
    const auto clock = Services()->Resolve<IClock>();
    for (const TimeSpan start = clock->Elapsed(); !products.HasEnded(); co_await Yield()) {
        if (clock->Elapsed() - start < limit) continue;
        static constexpr const char* cMessage = "'WaitForIAPProductsActionBlock' step exceeded timeout";
        QzLogger::LogWarning("LoginFlow", "{0}", cMessage);
        Services()->Resolve<CrashlyticsDebugger>()->Raise(LoginDiagnosticsEventSource::ON_WARNING,
                                                          "WaitForIAPProductsActionBlock", cMessage);
        co_return;
    }
}

// Starts the background downloads, unless the initial assets couldn't be downloaded. LoadInitialAssets reports that
// failure.
Task<> Login::StartPreload() {
    if (!_initialAssets) co_return;
    co_await _initialAssets.End();
    if (_initialAssets.HasSucceeded()) Find<IAssetDownloads>()->StartBackgroundDownload();
}

} // namespace Brackwen::Client
