#include "game/quests/CollectionReward.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/BonusRounds.h"
#include "game/loot/Reward.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/LinkedContent.h"

namespace Brackwen::Sim::Meta {

std::vector<GeneratedLoot> GrantCollectionReward(MetaSimulation& sim, const Proto::ProtoStickerCollection& collection,
                                                 int32_t milestoneIndex) {
    const Ref<ProtoBonusRound> bonusRound = collection.BonusRoundData.Proto();
    RewardOptions options;
    if (bonusRound)
        options.ExtraData = {{"source_sink_01", "pve"},
                             {"source_sink_02", "bonus_game"},
                             {"source_sink_name", Format("milestone_{0}_complete", milestoneIndex + 1)}};

    std::vector<GeneratedLoot> total =
        Reward(sim, *collection.Loot, sim.StickerBook()->LootContextOf(collection), options);
    if (const int32_t savedChips = bonusRound ? BonusRounds::SavedChipsFor(collection, sim) : 0) {
        const std::vector<GeneratedLoot> chips{
            {.Type = LootType::Resource,
             .Proto = sim.ProtoResolver()->GetByID<Proto::ProtoResource>(HardCodedProtoIDs::Resources::Chips),
             .Amount = FixedPointNumber(savedChips)}};
        GrantLoot(sim, chips, options);
        total.push_back(chips[0]);
    }
    if (bonusRound && bonusRound->Loot)
        for (GeneratedLoot& loot : Reward(sim, *bonusRound->Loot, New<LootMetaSimContext>(RefTo(&sim)), options))
            total.push_back(std::move(loot));
    return AggregateLoot(total);
}

} // namespace Brackwen::Sim::Meta
