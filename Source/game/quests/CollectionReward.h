#pragma once
// Grants the rewards for a full sticker collection. The caller must have taken the stickers from the player:
//
//     const std::vector<GeneratedLoot> loot = RewardCollection(sim, *collection, milestoneIndex);   // already granted
#include "game/loot/GeneratedLoot.h"
#include "game/quests/StickerCollections.h"

namespace Brackwen::Sim::Meta {

// `milestoneIndex` is the level of a live event, or -1 for other collections.
std::vector<GeneratedLoot> RewardCollection(MetaSimulation& sim, const Proto::ProtoStickerCollection& collection,
                                            int32_t milestoneIndex);

} // namespace Brackwen::Sim::Meta
