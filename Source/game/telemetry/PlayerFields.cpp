#include "game/telemetry/PlayerFields.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/Guild.h"
#include "game/loyalty/Loyalty.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "game/resources/ResourceInventory.h"
#include "game/rewards/DailyRewards.h"
#include "game/stats/StatTracker.h"

namespace Brackwen::Sim::PlayerFields {

namespace IDs = HardCodedProtoIDs;

static int32_t AmountOf(const MetaSimulation& sim, int32_t resourceID) {
    const Ref<Resource> owned = sim.Resources()->Find(resourceID);
    return owned ? owned->Current() : 0;
}

void Bundle01(const MetaSimulation& sim, JsonObject& fields) {
    const Resource& points = *sim.Resources()->LP();
    const std::string& club = sim.Guild()->Descriptor.GroupId;
    fields.Set("player_level", sim.Player()->Level());
    fields.Set("player_xp", sim.Player()->XP());
    fields.Set("vip_level", sim.Loyalty()->VIPLevel());
    fields.Set("loyalty_points_fill", points.PercentFull().ToDouble());
    fields.Set("guild_id", club.empty() ? "default" : club);
    fields.Set("stamina", sim.Resources()->Chips()->Current());
    fields.Set("loyalty_points", points.Current());
    fields.Set("meter_lp_balance", points.IsAtSoftCap());
    fields.Set("lp_locked", sim.Loyalty()->IsLPCappedForDay());
}

void Bundle02(const MetaSimulation& sim, JsonObject& fields) {
    Bundle01(sim, fields);
    fields.Set("tessorin_member", !sim.Loyalty()->IsAnonymousAccount());
    fields.Set("facebook_account", sim.Player()->IsNameSet());
    fields.Set("casinos_unlocked", sim.AdventureManager()->GetCasinoUnlockCount());
    for (const char* currency :
         {"soft_currency_01", "soft_currency_02", "soft_currency_03", "soft_currency_04", "soft_currency_05"})
        fields.Set(currency, 0);
    fields.Set("hard_currency_01", AmountOf(sim, IDs::Resources::Diamonds));
    fields.Set("guild_currency_01", AmountOf(sim, IDs::Resources::ClubZidorBall));
    fields.Set("voucher", AmountOf(sim, IDs::Resources::Vouchers));
}

void PlayerIcon(const MetaSimulation& sim, JsonObject& fields) {
    const int32_t key = sim.Player()->Portrait().PortraitKey;
    const auto portrait = sim.ProtoResolver()->GetOrDefaultByID<ProtoPortraitOption>(key);
    const bool isOwnPicture = !sim.Player()->FacebookProfileImg().empty() && key == IDs::DefaultPortraitKey;
    fields.Set("active_player_profile", isOwnPicture ? "fb_profile" : portrait ? portrait->ProtoName() : "");
}

void GameplayStats(const MetaSimulation& sim, JsonObject& fields) {
    for (const char* unknown :
         {"biggest_zidor_won", "biggest_zidor_won_location", "most_bingos_won", "most_bingos_won_location"})
        fields.Set(unknown, 0);
    const std::pair<const char*, const char*> cStats[] = {{"lifetime_bingos", "lifetime_bingos"},
                                                          {"daily_bingos", "daily_bingos"},
                                                          {"weekly_bingos", "weekly_bingos"},
                                                          {"lifetime_blackouts", "blackout"}};
    for (const auto& [field, name] : cStats)
        if (const auto* stat = sim.Stats()->Stats().Find(name)) fields.Set(field, stat->Value);
}

void ClubDetails(const MetaSimulation& sim, JsonObject& fields) {
    const Guild::GuildDescriptor& club = sim.Guild()->Descriptor;
    fields.Set("play_frequency", club.PlayFrequency);
    fields.Set("required_level", club.LevelRequirement);
    fields.Set("privacy", TextOf(club.Privacy));
    fields.Set("nationality", club.Nationality);
    fields.Set("club_name", club.Name);
    fields.Set("club_description", club.Description);
}

static void Progress(const MetaSimulation& sim, JsonObject& fields) {
    fields.Set("level", sim.Player()->Level());
    fields.Set("xp", sim.Player()->XP());
    fields.Set("gem_balance", AmountOf(sim, IDs::Resources::Diamonds));
    fields.Set("voucher_balance", AmountOf(sim, IDs::Resources::Vouchers));
    fields.Set("chip_balance", AmountOf(sim, IDs::Resources::Chips));
    fields.Set("stars", sim.AdventureManager()->GetStars());
    fields.Set("segments", sim.SegmentedInfo);
    fields.Set("seniority", sim.DaysSinceInstall());
}

void Standard(const MetaSimulation& sim, JsonObject& fields) {
    fields.Set("qz_id", std::to_string(sim.Player()->QzID()));
    Progress(sim, fields);
}

void Summary(const MetaSimulation& sim, DateTime now, JsonObject& fields) {
    Progress(sim, fields);
    fields.Set("daily_streak", sim.DailyRewards()->NumConsecutiveCollections);
    fields.Set("tse", now.ToUnixMilliseconds());
}

} // namespace Brackwen::Sim::PlayerFields
