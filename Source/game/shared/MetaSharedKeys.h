#pragma once
// The keys of the documents that the meta game shares with the server.
//
//     const Ref<GuildSharedView> guild = views->ResolveView<GuildSharedView>(MetaSharedKeys::Guild);
#include "game/shared/SharedKey.h"

namespace Brackwen::Sim::MetaSharedKeys {

extern const SharedKey GuildMembership, Guild, GroupScoreboardEntry, GuildSeasonTournamentBucket, EventSchedule,
    UnmarkedMessageBoxSize, AllMessages, PurchaseReceiptVerification, GuildCollectableRequests, MatchmakingStatus,
    CorvathPlayerLoyalty, CorvathVIPPoints, CorvathVIPConfig, CorvathVIPCheckEndOfStatus, ClubZidor, TargetedOffers,
    ClaimZidorPassMileStone, ClaimZidorPassBonusBank;

void RegisterKeys(SharedKeyRegistry& registry);

} // namespace Brackwen::Sim::MetaSharedKeys
