#include "game/liveevents/BonusRounds.h"

#include "game/MetaSimulation.h"
#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/quests/StickerCollections.h"
#include "game/resources/ResourceInventory.h"
#include "game/zidor/content/LinkedContent.h"

namespace Brackwen::Sim::Meta::BonusRounds {

Milestone CalculateMilestone(const ScheduledEvent& event) {
    const Ref<MetaSimulation> sim = event.MetaSim();
    const auto& levels = event.Proto()->Progression;
    const auto last = static_cast<int32_t>(levels.size()) - 1;
    Dictionary<ProtoRef<Proto::ProtoResource>, int64_t> needed; // the stickers needed for all levels checked so far
    const auto addLevelAndCheck = [&](int32_t level) {
        int64_t added = 0;
        for (const auto& [sticker, quantity] : levels[static_cast<size_t>(level)]->Collection->StickerSet) {
            needed[sticker->ProtoResource] += quantity;
            added += quantity;
        }
        for (const auto& [resource, amount] : needed) {
            const Ref<Resource> owned = sim->Resources()->Find(resource.ProtoID());
            if (!owned || owned->Current() < amount) return false;
        }
        return added > 0; // prevents an endless loop below if no level needs stickers
    };
    Milestone milestone{event.CurrentStickerCollectionIndex(), event.CurrentRecompletionIndex()};
    if (!addLevelAndCheck(milestone.Index)) return milestone;
    // If the levels start over here, RecompletionIndex doesn't change, because the player hasn't claimed the last level
    // yet. When the player claims it, ScheduledEvent moves the bets saved under this index to the next index.
    milestone.Index = milestone.Index == last ? 0 : milestone.Index + 1;
    while (addLevelAndCheck(milestone.Index)) {
        if (milestone.Index == last) ++milestone.RecompletionIndex;
        milestone.Index = milestone.Index == last ? 0 : milestone.Index + 1;
    }
    return milestone;
}

FixedPointNumber ProgressOf(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim) {
    int32_t owned = 0, needed = 0;
    for (const auto& [sticker, quantity] : collection.StickerSet) {
        const Ref<Resource> resource = sim.Resources()->Find(sticker->ProtoResource.ProtoID());
        owned += resource ? std::min(resource->Current(), quantity) : 0;
        needed += quantity;
    }
    return needed > 0 ? FixedPointNumber(owned) * 100 / needed : FixedPointNumber::Zero;
}

int32_t SavedChipsFor(const Proto::ProtoStickerCollection& collection, const MetaSimulation& sim) {
    const Ref<ScheduledEvent> event = sim.EventScheduler()->GetActiveBonusRoundEvent();
    const Ref<ProtoBonusRound> bonusRound = collection.BonusRoundData.Proto();
    if (!event || !bonusRound) return 0;
    const FixedPointNumber* saved =
        event->BonusRoundPiggyLoot().Find({event->CurrentRecompletionIndex(), collection.ProtoPath()});
    return saved ? FixedPointNumber::FloorToInt(*saved * bonusRound->AddPercentBetChip) : 0;
}

} // namespace Brackwen::Sim::Meta::BonusRounds
