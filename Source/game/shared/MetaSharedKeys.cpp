#include "game/shared/MetaSharedKeys.h"

namespace Brackwen::Sim::MetaSharedKeys {

// Each club has its own document. The document's name consists of the prefix and the club's id.
static SharedKey::Formatter ClubDocumentName(std::string prefix) {
    return [prefix = std::move(prefix)](const SharedKeyExternalIDs& ids) { return prefix + ids.GuildID; };
}

const SharedKey GuildMembership("group_members");
const SharedKey Guild("group");
const SharedKey GroupScoreboardEntry("group_scoreboard_entry");
const SharedKey GuildSeasonTournamentBucket("guild_season_tournament_bucket");
const SharedKey EventSchedule("event_schedule");
const SharedKey UnmarkedMessageBoxSize("unmarked_message_box_size");
const SharedKey AllMessages("all_messages");
const SharedKey GuildCollectableRequests("guild_collectable_requests", ClubDocumentName("guild:requests:"));
const SharedKey MatchmakingStatus("gamelift_matchmaking_status");
const SharedKey CorvathPlayerLoyalty("corvath_player_loyalty");
const SharedKey CorvathVIPPoints("corvath_vip_points");
const SharedKey CorvathVIPConfig("corvath_vip_config");
const SharedKey CorvathVIPCheckEndOfStatus("corvath_vip_check_end_of_status");
const SharedKey ClubZidor("club_zidor_data", ClubDocumentName("guild:club_zidor:"));
const SharedKey TargetedOffers("targeted_offers");
// Each of these documents confirms a single command. DropSingleUseDocuments (SessionData.cpp) must list all of them.
// Otherwise, players can use them again.
const SharedKey PurchaseReceiptVerification("purchase_receipt_verification");
const SharedKey ClaimZidorPassMileStone("claim_zidor_pass_milestone");
const SharedKey ClaimZidorPassBonusBank("claim_zidor_pass_bonus_bank");

void RegisterKeys(SharedKeyRegistry& registry) {
    for (const SharedKey* key :
         {&Guild, &GuildMembership, &GroupScoreboardEntry, &GuildSeasonTournamentBucket, &EventSchedule,
          &UnmarkedMessageBoxSize, &AllMessages, &PurchaseReceiptVerification, &GuildCollectableRequests,
          &MatchmakingStatus, &CorvathPlayerLoyalty, &CorvathVIPPoints, &CorvathVIPConfig, &CorvathVIPCheckEndOfStatus,
          &ClubZidor, &TargetedOffers, &ClaimZidorPassMileStone, &ClaimZidorPassBonusBank})
        registry.Add(*key);
}

} // namespace Brackwen::Sim::MetaSharedKeys
