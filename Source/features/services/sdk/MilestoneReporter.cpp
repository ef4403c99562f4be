#include "features/services/sdk/MilestoneReporter.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureEvents.h"
#include "game/adventures/AdventurePoint.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "game/store/IAPCommands.h"
#include "game/store/IAPLists.h"
#include "screens/frame/TaskExtensions.h"
#include "session/AppStateChangedEvent.h"
#include "session/MetaSessionProvider.h"

#include <algorithm>

namespace Brackwen::Client {

namespace AdventurePoints = HardCodedProtoIDs::AdventurePoints;

static constexpr const char* cChannel = "FirebaseSDKManager";

namespace {

struct StatMilestone {
    std::string_view stat;
    const char *analyticsEvent, *attributionEvent, *accountEvent;
};
constexpr StatMilestone cStats[] = {
    {"ltv_sessions", "session_started_ltv", "sessions_started", "SessionCount"},
    {"ltv_play_zidor", "zidor_games_started_ltv", "zidor_games_started", "GamesPlayed"},
    {"ltv_play_zidor_max_bet", "zidor_games_started_max_bet_ltv", "zidor_games_started_max_bet", "MaxBets"},
    {"ltv_store_visits", "store_visits_ltv", "store_visits", "StoreVisit"},
    {"ltv_slots_played", "slots_played_ltv", "slots_played", "SlotsPlayed"},
};

// A statistic that is passed on to the account-linking service each time it is reported.
struct GameStat {
    std::string_view stat;
    const char *game, *action;
};
constexpr GameStat cGames[] = {{"play_zidor", "zidor", "play"},
                               {"completed_zidor_games", "zidor", "win"},
                               {"ltv_slots_played", "Spin", "MiniGame"}};

// A casino that counts as a milestone once it is unlocked.
struct CasinoMilestone {
    int32_t point;
    const char *event, *milestone;
};
constexpr CasinoMilestone cCasinos[] = {
    {AdventurePoints::Campaign_1_3, "ostrel_unlocked", "Ostrel"},
    {AdventurePoints::Campaign_1_4, "vantor_grand_unlocked", "Vantor"},
    {AdventurePoints::Campaign_1_5, "lumeris_unlocked", "Lumeris"},
    {AdventurePoints::Campaign_1_6, "quessar_bay_unlocked", "QuessarBay"},
    {AdventurePoints::Campaign_1_7, "varennic_unlocked", "Varennic"},
    {AdventurePoints::Campaign_1_8, "grellow_unlocked", "Grellow"},
    {AdventurePoints::Campaign_1_9, "merrowcourt_unlocked", "Merrowcourt"},
};

} // namespace

MilestoneReporter::MilestoneReporter(Container& services)
    : _config(services.Resolve<Config::QzConfig>()), _analytics(services.Resolve<FirebaseSDKManager>()),
      _attribution(services.Resolve<AdjustSDKManager>()), _accountLinks(services.Resolve<QzHexabondManager>()),
      _player(services.Resolve<ISimulationProvider<MetaSimulation>>()) {}

// Converts a name in the settings to the service's enumerator.
template<class T, size_t N>
static T ParseSetting(const Config::QzConfig& settings, const char* key,
                      const std::pair<std::string_view, T> (&names)[N]) {
    const auto name = settings.GetValue<std::string>(key);
    const auto found = std::ranges::find(names, name, &std::pair<std::string_view, T>::first);
    if (found == std::end(names)) throw ArgumentException(Format("\"adjust.{0}\" can't be \"{1}\"", key, name));
    return found->second;
}

void MilestoneReporter::StartAttribution() {
    using Sdk = AdjustSDKManager;
    static constexpr std::pair<std::string_view, Sdk::Environment> cEnvironments[] = {
        {"Sandbox", Sdk::Environment::Sandbox}, {"Production", Sdk::Environment::Production}};
    static constexpr std::pair<std::string_view, Sdk::LogLevel> cLevels[] = {
        {"Verbose", Sdk::LogLevel::Verbose},  {"Debug", Sdk::LogLevel::Debug}, {"Info", Sdk::LogLevel::Info},
        {"Warn", Sdk::LogLevel::Warn},        {"Error", Sdk::LogLevel::Error}, {"Assert", Sdk::LogLevel::Assert},
        {"Suppress", Sdk::LogLevel::Suppress}};
    const auto settings = _config->GetValueAsBuildConfig("adjust");
    try {
        _attribution->Start({.AppToken = settings->GetValue<std::string>("app_token"),
                             .Environment = ParseSetting(*settings, "adjust_environment", cEnvironments),
                             .LogLevel = ParseSetting(*settings, "log_level", cLevels),
                             .SendInBackground = settings->GetValue<bool>("send_in_background"),
                             .EventBuffering = settings->GetValue<bool>("event_buffering"),
                             .LaunchDeferredDeepLink = settings->GetValue<bool>("launch_deferred_deep_link")});
    } catch (const Exception& failure) {
        return QzLogger::LogError("AdjustSDK", "The attribution service can't start: {0}", failure.Message());
    }
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [this](const AppStateChangedEvent& event) {
        if (event.StateChange == AppStateChange::Paused) _attribution->SetIsPaused(true);
        if (event.StateChange == AppStateChange::Unpaused) _attribution->SetIsPaused(false);
    });
}

void MilestoneReporter::Initialize() {
    const auto presentation = Sim::ClientEventDomains::Presentation();
    using Self = MilestoneReporter;
    // The login reports the session statistic outside of any command. Such events don't reach the presentation domain.
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::Meta(), {this, &Self::OnStat});
    _subscriber.SubscribeGlobal(presentation,
                                [this](const DeferredClient::SimulationHostedEvent&) { SetAnalyticsUser(); });
    _subscriber.SubscribeGlobal(presentation, [this](const NavBarUnlockEvent& event) {
        if (event.Unlocked != Sim::Meta::NavBarIds::Clubs) return;
        Report("clubs_unlocked", "clubs_unlocked");
        _accountLinks->TrackMilestoneComplete("Clubs", "ClubUnlocked", 0, 0);
    });
    _subscriber.SubscribeGlobal(presentation,
                                [this](const IAP::AdjustPurchaseEvent& event) { OnPurchase(DollarsOf(event.Price)); });
    _subscriber.SubscribeGlobal(presentation, [this](const IAP::AcknowledgePurchaseEvent& event) {
        _accountLinks->TrackPurchase(event.ProductId, event.BundleId, "USD", DollarsOf(event.Price));
    });
    _subscriber.SubscribeGlobal(presentation,
                                [this](const AdventurePointUnlockedEvent& event) { OnCasinoUnlocked(*event.Point); });
    _subscriber.SubscribeGlobal(presentation, [this](const MetaSessionCreated& event) {
        if (!event.Session->AuthData().AccessToken.empty()) Report("qze_session", "session"); // empty when offline
    });
    if (_config->GetValue<bool>("adjust.enabled")) StartAttribution();
    DeferredClient::ForgetTask(StartAnalytics());
}

// Starts the analytics. The settings can override the identity that is built into the game.
Task<> MilestoneReporter::StartAnalytics() {
    FirebaseSDKManager::Identity identity;
    if (_config->GetValue<bool>("firebase.overrideDefault")) {
        identity = {_config->GetValue<std::string>("firebase.overrideProjectId"),
                    _config->GetValue<std::string>("firebase.overrideAndroidAppId"),
                    _config->GetValue<std::string>("firebase.overrideAndroidApiKey")};
        if (identity.ProjectId.empty() || identity.AppId.empty() || identity.ApiKey.empty())
            co_return QzLogger::LogError(cChannel, "The analytics can't start: its credentials are incomplete");
    }
    const Task<bool> started = _analytics->Start(identity);
    co_await started.End();
    if (started.HasFailed())
        co_return QzLogger::LogError(cChannel, "The analytics can't start: {0}", MessageOf(started.Failure()));
    _isAnalyticsEnabled = started.HasSucceeded() && started.Result();
    if (_isAnalyticsEnabled) {
        QzLogger::LogNormal(cChannel, "The analytics have started with the {0} identity",
                            identity.ProjectId.empty() ? "default" : "override");
        Report("startup");
    }
    SetAnalyticsUser();
}

std::string MilestoneReporter::TokenOf(const char* event) const {
    return _config->GetValue<bool>("adjust.enabled")
               ? _config->GetValue<std::string>(Format("adjust.tokens.{0}", event))
               : "";
}

void MilestoneReporter::Report(const std::string& analyticsEvent, const char* attributionEvent) {
    if (_isAnalyticsEnabled) _analytics->LogEvent(analyticsEvent);
    if (const std::string token = TokenOf(attributionEvent); !token.empty()) _attribution->TrackEvent(token);
}

void MilestoneReporter::OnPurchase(double dollars) {
    if (_isAnalyticsEnabled) _analytics->LogPurchase(dollars, "USD");
    if (const std::string token = TokenOf("revenue"); !token.empty())
        _attribution->TrackRevenueEvent(token, dollars, "USD");
}

void MilestoneReporter::OnStat(const Sim::Meta::StatReportedEvent& event) {
    for (const GameStat& each : cGames)
        if (each.stat == event.Data.Name) _accountLinks->TrackGame(each.game, each.action);
    if (!event.Triggered) return;
    for (const StatMilestone& milestone : cStats) {
        if (milestone.stat != event.Data.Name) continue;
        Report(milestone.analyticsEvent, milestone.attributionEvent);
        _accountLinks->TrackEvent(milestone.accountEvent);
    }
}

void MilestoneReporter::OnCasinoUnlocked(const Sim::Adventures::AdventurePoint& casino) {
    const auto proto = casino.Proto();
    const auto* known = std::ranges::find(cCasinos, proto ? proto->ProtoID() : 0, &CasinoMilestone::point);
    if (known == std::end(cCasinos)) return QzLogger::LogWarning("CantFindCasino", "Can not find casino");
    Report(known->event, known->event);
    _accountLinks->TrackMilestoneComplete(known->milestone, "CasinoUnlocked", 0, 0);
}

void MilestoneReporter::SetAnalyticsUser() const {
    const Ref<MetaSimulation> player = _player->Sim();
    if (player && _isAnalyticsEnabled) _analytics->SetUserId(std::to_string(player->Player()->QzID()));
}

} // namespace Brackwen::Client
