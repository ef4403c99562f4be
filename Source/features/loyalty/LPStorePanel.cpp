#include "features/loyalty/LPStorePanel.h"

#include "core/config/QzConfig.h"
#include "core/logging/QzLogger.h"
#include "features/MetaServices.h"
#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "features/services/engagement/WyCorvathManager.h"
#include "game/HardCodedProtoIDs.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "loyalty/store/Purchases.h"
#include "loyalty/store/ViewManager.h"
#include "screens/frame/TaskExtensions.h"
#include "session/MetaSessionProvider.h"
#include "session/PlayerFolder.h"
#include "session/accounts/PhoneSdks.h"
#include "session/accounts/SecureStorage.h"
#include "session/online/OnlineSession.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Orvenna::AwardsStoreCloseReason;
using Orvenna::Tessorin;

static constexpr const char* cDeclinedKey = "QzHasDeclinedLocation";

// The access token that the store sends with each request. It is the same for all players, because another header
// identifies the player.
static constexpr const char* cTokenOfTheGame = "game";

void LPStorePanel::Describe(DescriptionOf<LPStorePanel>& type) {
    using Self = LPStorePanel;
    type.Base<BrackwenStackedPanel>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, StoreTemplate, Place, LocationPermissionPromptInitial,
            LocationPermissionPromptFirstDecline, LocationPermissionPromptSecondDecline)
    type.Injects(&Self::_container);
}

void LPStoreReturn::SignInAndReopenStore() {
    const MetaServices services(*_container.Lock());
    _actions.UnsubscribeAll();
    _actions.On(services.Actions, "close_authentication_panel", this, [](LPStoreReturn& self) {
        self._actions.UnsubscribeAll();
        MetaServices(*self._container.Lock())
            .Actions->TryTriggerAction("view_lp_store", ActionParams{DataKey{"show_store"}});
    });
    AskForName(services.Panels(), {.IsAuthenticationOnly = true});
}

// The configuration section "loyalty_store" provides "api_key". For players without an account on the game's server, it
// also provides "server_path", "access_token" and "demo_key".
static Orvenna::TessorinSettings MakeSettings(Container& services, const MetaSimulation& player) {
    const auto config = services.Resolve<Config::QzConfig>();
    const auto text = [&](std::string_view key) { return config->GetValue<std::string>(key); };
    Orvenna::TessorinSettings settings;
    settings.pictureFolder = services.Resolve<PlayerFolder>()->Path + "/ImageCache/";
    settings.apiKey = text("loyalty_store.api_key");
    if (player.Player()->QzID() == -1) {
        settings.serverPath = text("loyalty_store.server_path");
        settings.accessTokenOverride = text("loyalty_store.access_token");
        settings.additionalHeaders = {{"tessorinDemo", text("loyalty_store.demo_key")}};
        return settings;
    }
    settings.accessTokenOverride = cTokenOfTheGame;
    settings.serverPath = text("appUrl") + "/play/store/";
    settings.additionalParams = {{"platform", text("appPlatform")}, {"version", text("bundleVersion")}};
    settings.additionalHeaders = {{"qz-client", text("client")}};
    if (const Ref<IMetaServerSession> session = services.Resolve<MetaSessionProvider>()->Session()) {
        settings.additionalHeaders["qz-version"] = session->Configuration().ServerVersion;
        settings.additionalHeaders["qze-access-token"] = session->AuthData().AccessToken;
    }
    return settings;
}

static Orvenna::StoreHost MakeHost(Container& services) {
    const auto preferences = services.Resolve<Engine::Preferences>();
    const auto device = services.Resolve<Orvenna::DeviceSystem>(); // also stores the player's last known location
    device->AdvertisingId = services.Resolve<AdjustSDKManager>()->GetGoogleAdId();
    return {.http = services.Resolve<Engine::IQzHttpClient>(),
            .credentials = services.Resolve<SecureStorage>(),
            .preferences = preferences,
            .device = device,
            .purchases = services.Resolve<Orvenna::Purchases>(),
            .clientVersion = services.Resolve<Config::QzConfig>()->GetValue<std::string>("bundleVersion"),
            .deviceId = InstallId(*preferences)};
}

void LPStorePanel::Show() {
    BrackwenStackedPanel::Show();
    Container& container = *_container.Lock();
    const MetaServices services(container);
    if (!services.Player->HasSeenLPStore) services.Commands->Dispatch(New<SeenLPStoreCmd>());

    _actions.UnsubscribeAll();
    _actions.On(_uiActionReg, "lp_store_ask_location", this,
                [](LPStorePanel& self) { ForgetTask(self.PromptPermissionsAndShowAwards()); });
    _actions.On(_uiActionReg, "lp_store_without_location", this, &LPStorePanel::ShowStore);
    const auto permission = container.TryResolve<ICoarseLocationPermission>();
    const bool hasDeclined = container.Resolve<Engine::Preferences>()->GetInt(cDeclinedKey) != 0;
    if (!permission || permission->IsGranted() || hasDeclined)
        ShowStore();
    else
        ShowPrompt(LocationPermissionPromptInitial);
}

void LPStorePanel::ReleaseAll() {
    _actions.UnsubscribeAll();
    BrackwenStackedPanel::ReleaseAll();
}

void LPStorePanel::ShowPrompt(const Handle<SceneObject>& shown) {
    for (const auto& prompt :
         {LocationPermissionPromptInitial, LocationPermissionPromptFirstDecline, LocationPermissionPromptSecondDecline})
        if (prompt) prompt->SetActive(prompt.Get() == shown.Get());
}

Task<> LPStorePanel::PromptPermissionsAndShowAwards() {
    Container& container = *_container.Lock();
    const bool isGranted = co_await container.Resolve<ICoarseLocationPermission>()->RequestPermission();
    if (IsDestroyed()) co_return;
    if (isGranted) {
        ShowStore();
    } else if (std::exchange(_deniedOnce, true)) {
        container.Resolve<Engine::Preferences>()->SetInt(cDeclinedKey, 1);
        ShowPrompt(LocationPermissionPromptSecondDecline);
    } else {
        ShowPrompt(LocationPermissionPromptFirstDecline);
    }
}

void LPStorePanel::ShowStore() {
    ShowPrompt({});
    ForgetTask(ShowAwardsAsync());
}

Task<> LPStorePanel::ShowAwardsAsync() {
    Container& container = *_container.Lock();
    const MetaServices services(container);
    const Ref<MetaSimulation> player = services.Player;
    _loyalty.reset();
    _store = New<Tessorin>(MakeSettings(container, *player), MakeHost(container), *StoreTemplate);
    _store->OnLoyaltyUpdateEvent.Add({this, &LPStorePanel::OnLoyaltyUpdated});
    _store->OnAnalyticsEvent.Add({player, [](MetaSimulation& sim, const Tessorin::AnalyticsData& data) {
                                      JsonObject fields;
                                      for (const auto& [name, value] : data) fields.Set(name, value);
                                      BrackwenTelemetry::Emit(sim.TelemetryReceiver(),
                                                              TelemetryType::TessorinAnalyticsEvent, fields);
                                  }});

    // The loyalty points of players without an account are only known to the game.
    Orvenna::AwardsService::LoyaltyFunc localPoints;
    if (player->Loyalty()->IsAnonymousAccount())
        localPoints = [weak = WeakTo(player.Get())]() -> std::optional<double> {
            const auto sim = weak.Lock();
            if (!sim) return std::nullopt;
            return sim->Resources()->At(Sim::Proto::HardCodedProtoIDs::Resources::LP)->Current();
        };
    const auto closed = _store->ShowAwards(_store->Settings.accessTokenOverride, "", RefTo(Place.Get()), localPoints);
    co_await closed.End();
    if (!IsDestroyed()) CloseWithoutAction(); // the panel is empty once the store has closed or failed
    const std::optional<Orvenna::AwardsViewState> last = closed.Result();
    // Fetches the balance, because the store may have closed before the response to a purchase arrived.
    if (last) container.Resolve<WyCorvathManager>()->FetchPlayerState();
    if (last && last->View != Orvenna::AwardsView::None)
        QzLogger::LogWarning("Loyalty", "Need to relaunch the awards store to show view: {0} {1}", last->Name(),
                             last->ID);
    if (last && last->CloseReason == AwardsStoreCloseReason::AuthenticationRequired)
        container.Resolve<LPStoreReturn>()->SignInAndReopenStore();
}

// A changed balance means that the player has bought or returned something in the store, so the game fetches the new
// balance.
void LPStorePanel::OnLoyaltyUpdated(double balance) {
    if (std::exchange(_loyalty, balance).value_or(balance) == balance) return;
    _container.Lock()->Resolve<WyCorvathManager>()->FetchPlayerState();
}

void LPStorePanel::OnBackButtonPressed() {
    if (auto* manager = Place->GetBelow<Orvenna::AwardsStoreViewManager>())
        manager->BackButtonClicked();
    else
        CloseWithoutAction();
}

} // namespace Brackwen::Client
