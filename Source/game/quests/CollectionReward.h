#pragma once
// Grants and returns the rewards for a complete sticker collection. The caller must take the stickers beforehand.
//
//     const std::vector<GeneratedLoot> loot = GrantCollectionReward(sim, *collection, milestoneIndex);
#include "game/loot/GeneratedLoot.h"
#include "game/quests/StickerCollections.h"

namespace Brackwen::Sim::Meta {

// `milestoneIndex` is the live event's level. It is only used in the telemetry of bonus rounds.
std::vector<GeneratedLoot> GrantCollectionReward(MetaSimulation& sim, const Proto::ProtoStickerCollection& collection,
                                                 int32_t milestoneIndex);

} // namespace Brackwen::Sim::Meta
