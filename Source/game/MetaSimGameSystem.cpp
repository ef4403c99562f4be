#include "game/MetaSimGameSystem.h"

#include "core/config/Json.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/Popups.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/powerups/PowerupReinforcement.h"
#include "game/rewards/RewardedVideo.h"
#include "game/segmentation/SegmentationManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/store/IAPPersistence.h"
#include "game/zidor/minigames/SlotsManager.h"

namespace Brackwen::Sim::Meta {

void MetaSimGameSystem::OnNewGameState(const NewGameOptions& options) {
    _sim->Save(_builder->CreateNew(options), PersistenceFlags::None);
}

// Returns the fraction of the level that the player has completed, according to the legacy level table.
static float LevelProgress(const std::vector<int32_t>& table, int32_t level, int32_t xp) {
    if (level <= 0 || level >= std::ssize(table)) return 0;
    const int32_t start = table[static_cast<size_t>(level - 1)], next = table[static_cast<size_t>(level)];
    return xp > start ? static_cast<float>(xp - start) / static_cast<float>(next - start - 1) : 0;
}

// Migrates data that was stored by an older version. If you add a step, increase MetaSimulation::CurrentVersion, or the
// step never runs.
static void Migrate(MetaSimulation& sim, int32_t version) {
    Player& player = *sim.Player();
    if (version == 2) {
        const auto misc = sim.ProtoResolver()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
        const std::vector<int32_t> table = misc ? misc->LegacyLevelProgression : std::vector<int32_t>();
        const auto level = static_cast<int32_t>(std::ranges::upper_bound(table, player.XP()) - table.begin());
        player.RemapXP(level, LevelProgress(table, level, player.XP()));
    }
    if (version == 3) player.RemapXP(player.Level(), 0);
    if (version <= 4 && sim.SegmentationManager()) sim.SegmentationManager()->Reset();
    if (version <= 5 && sim.IAPPersistence()) sim.IAPPersistence()->MigrateDataBeforeTrim();
}

// Adds the managers that are missing from documents of older versions.
static void EnsureNewInstancesAdded(MetaSimulation& sim) {
    if (!sim.PowerupReinforcement()) sim.SetPowerupReinforcement(New<PowerupReinforcement>());
    if (!sim.TacticalOfferManager()) sim.SetTacticalOfferManager(New<TacticalOfferManager>());
    if (!sim.SlotsManager()) sim.SetSlotsManager(New<SlotsManager>());
    if (!sim.PopupManager()) sim.SetPopupManager(New<PopupManager>());
    if (!sim.AdMonetizationRewardedVideo()) sim.SetAdMonetizationRewardedVideo(New<AdMonetizationRewardedVideo>());
}

VersioningResult MetaSimGameSystem::Version() {
    const Ref<MetaSimulation> sim = Sim();
    if (sim->Version() == 1) return VersioningResult::RequestCompleteReset;
    if (sim->Version() >= 2 && sim->Version() < MetaSimulation::CurrentVersion) Migrate(*sim, sim->Version());
    sim->Player()->UpdatePlayerLevel(true);
    EnsureNewInstancesAdded(*sim);
    sim->SetVersion(MetaSimulation::CurrentVersion);
    return VersioningResult::Completed;
}

void MetaSimGameSystem::OnPreStartSessionTimeUpdate(DateTime soonToBeNow, const StartSessionOptions& options) {
    const Ref<MetaSimulation> sim = Sim();
    if (sim->Player()->QzID() < 0) sim->Player()->SetQzID(options.QzID);
    sim->PreStartSession(soonToBeNow);
    if (const JsonValue schedule = JsonValue(options.Data)["schedule"]; schedule.Is<JsonArray>())
        sim->Process(
            [&] { sim->EventScheduler()->UpdatePlans(TimelineSchedule::FromJson(*sim->ProtoResolver(), schedule)); });
}

// Returns the URL of the player's Facebook picture, or an empty string if it's only the default silhouette.
static std::string FacebookPicture(const JsonValue& data) {
    const JsonValue& picture = data["auth_details"]["facebook"]["picture"]["data"];
    if (Json::GetValue<bool>(picture, "is_silhouette", true)) return {};
    return Json::GetValue<std::string>(picture, "url");
}

void MetaSimGameSystem::OnSessionStarted(DateTime, const StartSessionOptions& options) {
    const Ref<MetaSimulation> sim = Sim();
    const Ref<Player> player = sim->Player();
    const JsonValue data = options.Data;
    const std::string server = Json::GetValue<std::string>(data, "server");
    sim->ClientVersion = Json::GetValue<std::string>(data, {"client_params", "version"});
    sim->ServerVersion = server.empty() ? "Custom server" : server;
    if (data["name"].IsNull() && player->IsNameSet()) player->NameReservationExpired = true;
    player->Language = Json::GetValue<std::string>(data, {"client_params", "language"});
    sim->CorvathSupportCode = Json::GetValue<std::string>(data, "corvath_support_code");

    if (sim->FirstSessionTime == DateTime()) sim->FirstSessionTime = _clock.UtcNow();
    if (sim->FirstInstallTime == DateTime())
        sim->FirstInstallTime =
            DateTime::FromUnixMilliseconds(Json::GetValue<int64_t>(data, {"client_params", "install_ts"}));
    const JsonObject* identities = data["auth_identities"].TryAs<JsonObject>();
    if (sim->FirstFBConnectTime == DateTime() && identities && identities->Contains("facebook"))
        sim->FirstFBConnectTime = _clock.UtcNow();
    player->SetFacebookProfileImg(FacebookPicture(data));

    sim->StartSession(options);
}

} // namespace Brackwen::Sim::Meta
