#pragma once
// The experience needed to complete a level, and the level's rewards.
//
//     const LevelSpan level = LevelSpan::Of(*player->Proto(), player->Level());
//     bar->Set(player->XP() - level.start, level.length);
//     for (const PotentialLoot& loot : LootOfLevel(services, 5)) awards->Add(AwardItemOf(loot, loot.LowerRange, services));
#include "features/MetaServices.h"
#include "features/awards/AwardItemModel.h"
#include "game/loot/LootPreview.h"
#include "game/player/ProtoPlayer.h"

namespace Brackwen::Client {

// The range of experience that belongs to a level. The length of the last level is 0.
struct LevelSpan {
    static LevelSpan Of(const ProtoPlayer& levels, int32_t level);
    int32_t start = 0, length = 0;
};

std::vector<Sim::PotentialLoot> LootOfLevel(const MetaServices& services, int32_t level);
Ref<AwardItemModel> AwardItemOf(const Sim::PotentialLoot& loot, int32_t quantity, const MetaServices& services);

} // namespace Brackwen::Client
