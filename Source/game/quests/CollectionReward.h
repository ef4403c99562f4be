#pragma once
// What a full sticker collection brings. Whoever calls this has taken its stickers from the player:
//
//     const std::vector<GeneratedLoot> loot = RewardCollection(sim, *collection, milestoneIndex);   // he has it now
#include "game/loot/GeneratedLoot.h"
#include "game/quests/StickerCollections.h"

namespace Brackwen::Sim::Meta {

// The milestone is that of a live event, -1 elsewhere.
std::vector<GeneratedLoot> RewardCollection(MetaSimulation& sim, const Proto::ProtoStickerCollection& collection,
                                            int32_t milestoneIndex);

} // namespace Brackwen::Sim::Meta
