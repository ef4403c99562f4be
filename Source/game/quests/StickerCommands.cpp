#include "game/quests/StickerCommands.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/LootEvents.h"
#include "game/quests/CollectionReward.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(SeenCollectionReadyToClaimCommand, "meta_sim_commands.seen_collection_ready_to_collect", CollectionRef)
void SeenCollectionReadyToClaimCommand::Apply(MetaSimulation& sim) const {
    if (const auto collection = CollectionRef.Proto()) sim.StickerBook()->MarkSeenCollectionReadyToClaim(collection);
}

void ClaimStickerCollectionCmd::Describe(DescriptionOf<ClaimStickerCollectionCmd>& type) {
    using Self = ClaimStickerCollectionCmd;
    DescribeCommand(type, &NewObject<Self>, {"meta_sim_commands.claim_sticker_collection", &TypeOf<Context>()});
    QZ_EACH(QZ_SERIALIZED_FIELD, StickerCollectionRef, SourceName, MilestoneIndex, BonusRoundPiggyLoot, SeasonId)
    type.Property("StickerCollection", &Self::StickerCollection);
    type.Property("RequestedAmounts", &Self::RequestedAmounts);
    type.Method("GetRequestedSpendables", &Self::GetRequestedSpendables, {"sim"});
}

Array<Ref<ISpendable>> ClaimStickerCollectionCmd::GetRequestedSpendables(const Ref<MetaSimulation>& sim) const {
    Array<Ref<ISpendable>> stickers;
    if (const auto collection = StickerCollection())
        for (const ResourceAndAmount& sticker : collection->GetResourceAndAmountsForCompletion())
            stickers.push_back(sim->Resources()->At(sticker.Resource.ProtoID()));
    return stickers;
}

Array<int32_t> ClaimStickerCollectionCmd::RequestedAmounts() const {
    Array<int32_t> amounts;
    if (const auto collection = StickerCollection())
        for (const ResourceAndAmount& sticker : collection->GetResourceAndAmountsForCompletion())
            amounts.push_back(sticker.Amount);
    return amounts;
}

// Only current collections can be claimed. Otherwise, players could repeatedly claim the first collections, because
// they need the fewest stickers.
bool ClaimStickerCollectionCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                             IFailedPreconditionHandler& failed) const {
    return sim.StickerBook()->IsCurrentCollection(StickerCollection()) ||
           Refuse(failed, Format("Collection '{0}' isn't the one to be filled now", StickerCollectionRef));
}

void ClaimStickerCollectionCmd::PreExecute(MetaSimulation& sim) const {
    const auto collection = StickerCollection();
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "sticker",
                                         .Cat02 = collection ? std::string(collection->ProtoName()) : std::string(),
                                         .Name = SourceName,
                                         .MilestoneIndex = MilestoneIndex});
}

void ClaimStickerCollectionCmd::Apply(MetaSimulation& sim) const {
    const Ref<Proto::ProtoStickerCollection> collection = StickerCollection();
    if (!collection) return;
    std::vector<GeneratedLoot> total = GrantCollectionReward(sim, *collection, MilestoneIndex);
    for (const GeneratedLoot& loot : total)
        if (loot.Type == LootType::PrizeBox) sim.PendingLootContainers.push_back({loot}); // the player opens it later

    const auto group = PublishEventGroup(sim.EventDispatcher(), RefTo(&sim), LootGeneratedEvent{std::move(total)});
    sim.Publish(StickerCollectionCompletedEvent{collection});
    sim.Publish(CollectionQuest{collection->ZidorRoom.Proto(), collection->IsCollectionCompleted(RefTo(&sim))});
}

} // namespace Brackwen::Sim::Meta::Commands
