#include "game/liveevents/BonusRoundReport.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/liveevents/BonusRounds.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/Reward.h"
#include "game/quests/StickerBook.h"
#include "game/resources/ResourceInventory.h"

namespace Brackwen::Sim::Meta {

QZ_RECORD(BonusGameEventParam, MilestoneIndex, RecompletionIndex, ItemIndex, ItemSum, ItemTarget, ItemAdded,
          ItemNextCollectionSum, Progression, ChipAdded, ChipSum, Segment, SeasonId)
QZ_RECORD(BonusRoundGameEvent, Loots, ProtoStickerCollection, ChipsAdd, Items)

using Collection = Proto::ProtoStickerCollection;

namespace {

struct StickerEntry {
    int32_t Index = 0, Target = 0; // the collection's size and 0 for stickers that aren't in the collection
};

StickerEntry FindSticker(const Collection& collection, int32_t resourceID) {
    StickerEntry entry;
    for (const auto& [sticker, quantity] : collection.StickerSet) {
        if (sticker->ProtoResource.ProtoID() == resourceID) return {entry.Index, quantity};
        ++entry.Index;
    }
    return entry;
}

// Rolls the chips that the player would receive if the collection were completed now.
int32_t DrawChipsFor(const Collection& collection, MetaSimulation& sim) {
    int32_t chips = BonusRounds::SavedChipsFor(collection, sim);
    for (const GeneratedLoot& loot :
         AggregateLoot(RollLoot(*collection.Loot, sim.StickerBook()->LootContextOf(collection))))
        if (loot.Proto.ProtoID() == HardCodedProtoIDs::Resources::Chips) chips += loot.WholeAmount();
    return chips;
}

} // namespace

BonusRoundGameEvent BonusRoundGameEvent::Of(MetaSimulation& sim, std::vector<GeneratedLoot> loots,
                                            const ProtoRef<Collection>& collection, FixedPointNumber chipsAdd) {
    BonusRoundGameEvent report{std::move(loots), collection, chipsAdd};
    const Ref<ScheduledEvent> event = sim.EventScheduler()->GetActiveBonusRoundEvent();
    const Ref<Collection> current = event ? event->CurrentStickerCollection() : nullptr;
    if (!current) return report;
    const auto& levels = event->Proto()->Progression;
    const auto next = static_cast<size_t>(event->CurrentStickerCollectionIndex() + 1) % levels.size();
    const Collection::Progress progress = current->GetCompletionProgress(RefTo(&sim));

    Dictionary<int32_t, int32_t> added; // by resource id
    for (const GeneratedLoot& loot : report.Loots)
        added[loot.Proto.ProtoID()] += loot.HasAmount() ? loot.WholeAmount() : 0;
    for (const auto& [resourceID, amount] : added) {
        const Ref<Resource> resource = sim.Resources()->Find(resourceID);
        const int32_t balance = resource ? resource->Current() : 0;
        const StickerEntry entry = FindSticker(*current, resourceID);
        report.Items.push_back(
            {.MilestoneIndex = event->CurrentStickerCollectionIndex(),
             .RecompletionIndex = event->CurrentRecompletionIndex(),
             .ItemIndex = entry.Index,
             .ItemSum = std::min(balance, entry.Target),
             .ItemTarget = entry.Target,
             .ItemAdded = amount,
             .ItemNextCollectionSum = std::min(std::max(balance - entry.Target, 0),
                                               FindSticker(*levels[next]->Collection.Proto(), resourceID).Target),
             .Progression = progress.Required > 0 ? static_cast<double>(progress.Collected) / progress.Required : 0,
             .ChipAdded = FixedPointNumber::FloorToInt(chipsAdd),
             .ChipSum = DrawChipsFor(*current, sim),
             .Segment = event->Proto()->Segment,
             .SeasonId = event->Proto()->SeasonId});
    }
    return report;
}

} // namespace Brackwen::Sim::Meta
