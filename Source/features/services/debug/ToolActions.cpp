// Debug actions that change the client, not the player's data.
#include "core/logging/QzLogger.h"
#include "engine/device/Preferences.h"
#include "features/ads/AdMonetizationManager.h"
#include "features/news/MOTDDataProvider.h"
#include "features/services/debug/DebugActions.h"
#include "features/services/debug/DebugMenus.h"
#include "features/store/ShopPurchase.h"
#include "game/pass/ZidorPassMetaData.h"
#include "game/player/ABMetaData.h"
#include "game/player/Player.h"
#include "game/store/IAPPersistence.h"
#include "game/store/Shop.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "runtime/tasks/Delay.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/IGameRestart.h"
#include "screens/binding/BinderServices.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/UIManager.h"
#include "session/accounts/QzManualAuthService.h"
#include "session/commands/CommandBatch.h"
#include "session/delivery/patches/DCCFetcher.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

void DebugTools::ShowMessage(const std::string& title, const std::string& message) const {
    Game.Panels().ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, title, message, true,
                                            StackInsertPosition::Active,
                                            {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
}

template<int32_t Minutes> static void AddOffset(DebugTools& tools) {
    tools.Game.Actions->TriggerAction("DEBUG_time_offset_changed_data_provider", TimeSpan::FromMinutes(Minutes));
}

// Toggles between online and offline mode, and restarts the game. The configuration may override the mode.
static Task<> ToggleConnection(Ref<DebugTools> tools) {
    const auto preferences = tools->Get<Engine::Preferences>();
    constexpr const char* cMode = "session_connection_mode";
    preferences->SetInt(cMode, preferences->GetInt(cMode) == 1 ? 0 : 1);
    co_await tools->Get<CommandBatch>()->FlushPendingBatchAsync();
    tools->Get<IGameRestart>()->RestartApp();
}

static void AskForRestart(DebugTools& tools) {
    tools.Game.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, "Restart", "Restart session?", true, StackInsertPosition::Active,
        {{.ButtonText = TextOf(BuiltInLocStrings::RESET),
          .ButtonCallback = [services = WeakRef<Container>(tools.Services())] {
              services.Lock()->Resolve<IGameRestart>()->RestartApp();
          }}});
}

// QzManualAuthService asks the player to confirm the logout. The preferences are deleted regardless of the answer. The
// credentials are stored elsewhere.
static void Logout(DebugTools& tools) {
    tools.Get<QzManualAuthService>()->Logout();
    tools.Get<Engine::Preferences>()->DeleteAll();
}

// Toggles whether downloads of content patches ignore the cached manifest.
static void IgnoreCachedManifest(DebugTools& tools) {
    bool& isIgnored = DCCFetcher::DEBUG_IGNORE_CACHED_MANIFEST;
    isIgnored = !isIgnored;
    tools.Get<Engine::Preferences>()->SetInt("DEBUG_ignore_cached_manifest", isIgnored ? 1 : 0);
    QzLogger::LogNormal("DebugDialog", "IgnoreCachedManifest is now {0}", isIgnored);
    tools.ShowMessage("Cached manifest", isIgnored ? "Ignored from now on" : "Used again");
}

static void ToggleTutorialSteps(DebugTools& tools) {
    if (SceneObject* const steps = tools.Get<UIManager>()->FTUEDisplay.Get()) steps->SetActive(!steps->IsActiveSelf());
}

static void ShowNews(DebugTools& tools) { tools.Game.Panels().Open<MOTDDataProvider>(New<MOTDIntent>()); }

static void ShowPass(DebugTools& tools) {
    tools.Game.Actions->TryTriggerAction("close_debug_dialog");
    tools.Get<IDeepLinks>()->OpenLink("internal://intent/zidor_pass", {});
}

static Task<> Buy(Ref<DebugTools> tools, std::string item) {
    const StoreServices store(*tools->Services());
    const ShopReceipt receipt =
        co_await BuyShopItem(store, {.Item = store.Shop()->TryGetItemByID(item), .Source = "debug"});
    tools->ShowMessage("Purchase", receipt.Result == ShopResult::Bought ? "Bought" : "Not bought");
}

static Task<> Acknowledge(Ref<IInAppPurchases> store, std::string product) {
    if (co_await store->Acknowledge({.ProductId = product}))
        QzLogger::LogNormal("DebugDialog", "Acknowledge complete for IAP: {0}", product);
    else
        QzLogger::LogError("DebugDialog", "Acknowledge failed for IAP: {0}", product);
}

// Acknowledges the latest test purchase. Searches the player's data for it, because the debug dialog is created anew
// after each message.
static void AcknowledgeLast(DebugTools& tools) {
    std::string last;
    for (const auto& [product, paid] : tools.Game.Player->IAPPersistence()->GetVerifiedTransactions())
        if (paid.StoreItem.starts_with("shop_items.test_item")) last = product;
    if (last.empty() || !tools.Services()->Has<IInAppPurchases>())
        return QzLogger::LogError("DebugDialog", "No transactions to verify");
    ForgetTask(Acknowledge(tools.Get<IInAppPurchases>(), last));
}

static void ShowIfPayer(DebugTools& tools) {
    const char* const isPayer = tools.Game.Player->IAPPersistence()->TotalTransactionCount() > 0 ? "True" : "False";
    QzLogger::LogNormal("Debug", "[DEBUG] Player isPayer: {0}", isPayer);
    tools.ShowMessage("Player Is Payer", isPayer);
}

static void ShowAdvertisingId(DebugTools& tools) {
    const std::string id = tools.Get<AdjustSDKManager>()->GetGoogleAdId();
    if (id.empty())
        QzLogger::LogError("Debug", "[DEBUG] DEBUG_Display_Advertising_ID: Failed! Advertising ID is unsupported!");
    else
        QzLogger::LogNormal("Debug", "[DEBUG] DEBUG_Display_Advertising_ID: Success!");
    tools.ShowMessage("Advertising ID", id.empty() ? "Unsupported" : id);
}

static void SendLog(DebugTools& tools) {
    const auto exceptions = tools.Get<ExceptionManager>();
    exceptions->SendDebugState("player sent state");
    exceptions->SendDebugLog("player sent log");
}

static void LogMisc(DebugTools& tools) {
    const MetaSimulation& player = *tools.Game.Player;
    if (const auto test = player.AbMetaData())
        QzLogger::LogWarning("debug", "ABINFO: groupname {0} modvalue: {1}", test->GroupName(), test->AbValue());
    if (const auto pass = player.ZidorPass()->GetTelemetryEventData())
        QzLogger::LogError("debug", "BattlePassTelemetryData: {0}",
                           JsonValue(JsonObject{{"PassSeason", pass->PassSeason},
                                                {"PassUserSegment", pass->PassUserSegment},
                                                {"PassPurchaseTimestamp", pass->PassPurchaseTimestamp},
                                                {"IsPremium", pass->IsPremium},
                                                {"IsExtraMilestone", pass->IsExtraMilestone},
                                                {"CurrentPassLevel", pass->CurrentPassLevel},
                                                {"NextLevelGoal", pass->NextLevelGoal},
                                                {"CurrentProgress", pass->CurrentProgress}})
                               .ToJson(true));
    QzLogger::LogError("XP_Progression", "XP Progression: {0}", player.Player()->XPProgression());
    Sim::BrackwenTelemetry::Emit(player.TelemetryReceiver(), TelemetryType::DebugLog,
                                 {{"message", "test"}, {"qzid", "-1"}});
}

static Task<> FloodTelemetry(Ref<DebugTools> tools) {
    QzLogger::LogError("debug", "Sending DEBUG TO WY");
    for (int32_t sent = 0; sent < 500; ++sent) {
        co_await Delay(*tools->Game.Clock, TimeSpan::FromMilliseconds(sent % 10));
        Sim::BrackwenTelemetry::Emit(tools->Game.Player->TelemetryReceiver(), TelemetryType::Chat,
                                     {{"player_action", "sent"}});
    }
    QzLogger::LogError("debug", "Finish Sending DEBUG TO WY");
}

static void ReportTestFailure(DebugTools& tools) {
    tools.Get<ExceptionManager>()->HandleException(std::make_exception_ptr(Exception("DebugDialog invoked error")),
                                                   ExceptionPresentation::Minor);
}

static void SignIn(DebugTools& tools) {
    ForgetTask(tools.Get<QzManualAuthService>()->Login("facebook", tools.Game.Player->Player()->QzID()));
}

std::span<const DebugAction> ToolActions() {
    static constexpr DebugAction cActions[] = {
        {"DEBUG_add_offset_1m", "+ 1 minute", &AddOffset<1>},
        {"DEBUG_add_offset_1h", "+ 1 hour", &AddOffset<60>},
        {"DEBUG_add_offset_1d", "+ 1 day", &AddOffset<60 * 24>},
        {"DEBUG_time_offset_submit", "Set the clock",
         [](DebugTools& tools) { tools.Game.Actions->TriggerAction("DEBUG_time_submit_data_provider"); }},
        {"DEBUG_time_offset_reset", "Leave the clock",
         [](DebugTools& tools) { tools.Game.Actions->TriggerAction("DEBUG_time_reset_data_provider"); }},
        {"DEBUG_toggle_connection", "Online or offline",
         [](DebugTools& tools) { ForgetTask(ToggleConnection(RefTo(&tools))); }},
        {"DEBUG_restart_session", "Restart", &AskForRestart},
        {"DEBUG_logout", "Log out", &Logout},
        {"DEBUG_sign_in_with_facebook", "Sign in", &SignIn, "DEBUG_SignInWithFacebook"},
        {"DEBUG_toggle_fps", "Frame time", [](DebugTools& tools) { tools.Get<DebugMenus>()->ToggleFPS(); }},
        {"DEBUG_toggle_ftue", "Tutorial steps", &ToggleTutorialSteps},
        {"DEBUG_ignore_cached_manifest", "Cached manifest", &IgnoreCachedManifest},
        {"DEBUG_show_motd", "Announcements", &ShowNews},
        {"DEBUG_Show_Zidor_Pass_Popup", "Season pass", &ShowPass},
        {"DEBUG_show_log_viewer", "Log", [](DebugTools& tools) { tools.Get<DebugMenus>()->DEBUG_ShowLogViewer(); }},
        {"DEBUG_purchase_product_1", "Buy for $5",
         [](DebugTools& tools) { ForgetTask(Buy(RefTo(&tools), "shop_items.test_item")); }},
        {"DEBUG_purchase_product_2", "Buy for $10",
         [](DebugTools& tools) { ForgetTask(Buy(RefTo(&tools), "shop_items.test_item_10")); }},
        {"DEBUG_acknowledge_last_transaction", "Acknowledge purchase", &AcknowledgeLast},
        {"DEBUG_check_if_player_is_payer", "Paying player?", &ShowIfPayer, "[DEBUG] DEBUG_Check_If_Player_Is_Payer"},
        {"DEBUG_admonetization_rewarded_video_play", "Play a video ad",
         [](DebugTools& tools) {
             tools.Get<AdMonetizationManager>()->RequestVideoPlay(AdMonetizationManager::cPlacement);
         },
         "[DEBUG] DEBUG_AdMonetization_RewardedVideoPlay"},
        {"DEBUG_admonetization_mock_rewardedvideo", "Reward for an ad",
         [](DebugTools& tools) { tools.Get<AdMonetizationManager>()->Mock_RewardedVideo(); },
         "[DEBUG] DEBUG_AdMonetization_Mock_RewardedVideo"},
        {"DEBUG_admonetization_set_rewarded_video_availability_true", "Offer video ads",
         [](DebugTools& tools) { tools.Get<AdMonetizationManager>()->OnAvailabilityChanged(true); },
         "[DEBUG] DEBUG_AdMonetization_Mock_RewardedVideo_Availability_true"},
        {"DEBUG_admonetization_set_rewarded_video_availability_false", "Offer no ads",
         [](DebugTools& tools) { tools.Get<AdMonetizationManager>()->OnAvailabilityChanged(false); },
         "[DEBUG] DEBUG_AdMonetization_Mock_RewardedVideo_Availability_false"},
        {"DEBUG_display_advertising_id", "Advertising ID", &ShowAdvertisingId, "[DEBUG] DEBUG_Display_Advertising_ID"},
        {"DEBUG_send_log", "Send log and state", &SendLog},
        {"DEBUG_LOG_MISC", "Log some facts", &LogMisc},
        {"DEBUG_spam_event_to_wy", "500 records", [](DebugTools& tools) { ForgetTask(FloodTelemetry(RefTo(&tools))); }},
        {"DEBUG_cycle_load_delay", "Report a failure", &ReportTestFailure},
        {"DEBUG_firebase_test_exception", "Raise a failure",
         [](DebugTools&) { throw Exception("test exception please ignore"); }},
        {"Debug_Show_NRE", "Miss an object", [](DebugTools&) { throw NullReferenceException(); }},
    };
    return cActions;
}

} // namespace Brackwen::Client
