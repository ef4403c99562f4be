// A round's awards from live events: event resources, stickers, and boosts that double both.
#include "features/awards/AwardsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/EventResourceLists.h"

namespace Brackwen::Client {

namespace IDs = HardCodedProtoIDs;

ArrayModel::Elements AwardsDataProvider::ItemsInRange(size_t first, size_t end) const {
    const ArrayModel::Elements& items = AwardedItems->Items();
    return {items.begin() + static_cast<ptrdiff_t>(first), items.begin() + static_cast<ptrdiff_t>(end)};
}

// Returns the sticker amounts from before the round. The new stickers have already been credited, but the dialog shows
// them being added.
static StickerAmounts AmountsBefore(const Sim::Proto::ProtoStickerCollection& collection, const ArrayModel& won,
                                    const MetaServices& services) {
    StickerAmounts amounts;
    for (const auto& [sticker, required] : collection.StickerSet) {
        const int32_t resource = sticker->ProtoResource.ProtoID();
        int32_t& amount = amounts[sticker.Proto()] = services.AmountOf(resource);
        for (const Ref<ModelBase>& each : won)
            if (const auto item = each.Cast<AwardItemModel>(); item->Proto && item->Proto->ProtoID() == resource)
                amount = std::max(amount - item->Quantity->Value(), 0);
    }
    return amounts;
}

// Sorts the items so that event resources come after all others, and stickers for the current collection come last.
void AwardsDataProvider::SetEventAwards(const Report& report) {
    const auto end = report.EndOfGame;
    const auto collection = end ? end->CurrentEventCollection.Proto() : nullptr;
    const auto bonusRound = end ? end->BonusRoundEventCollection.Proto() : nullptr;
    _isBoosted = end && end->EventBoostActive;
    _arePassPointsBoosted = end && end->PassPointBoostActive;

    const auto animated =
        Services().Resolver->GetOrDefaultByID<ProtoEventResourceAnimList>(IDs::EventResourcesAnimList);
    enum Group { Other, BonusRoundSticker, EventResource, EventSticker };
    const auto groupOf = [&](const Ref<ModelBase>& each) {
        const auto resource = each.Cast<AwardItemModel>()->Proto;
        if (!resource) return Other;
        if (collection && collection->ContainsStickerWithResource(resource)) return EventSticker;
        if (animated && animated->IsEventResource(resource)) return EventResource;
        return bonusRound && bonusRound->ContainsStickerWithResource(resource) ? BonusRoundSticker : Other;
    };
    ArrayModel::Elements items = AwardedItems->Items();
    std::ranges::stable_sort(items, {}, groupOf);
    AwardedItems->SetRange(items);
    const auto firstOf = [&](Group group) {
        return static_cast<size_t>(
            std::ranges::count_if(items, [&](const auto& item) { return groupOf(item) < group; }));
    };
    _firstEventResource = firstOf(EventResource);
    _firstEventSticker = firstOf(EventSticker);

    EventStickers = New<StickerCollectionModel>(Services());
    const bool hasWonStickers = _firstEventSticker < items.size();
    if (const auto shown = bonusRound && !hasWonStickers ? bonusRound : collection) {
        const StickerAmounts before = AmountsBefore(*shown, *AwardedItems, Services());
        EventStickers->Set(shown, &before);
    }
}

bool AwardsDataProvider::IsDoubledByEvent(const AwardItemModel& item) const {
    if (item.Proto && item.Proto->ProtoID() == IDs::Resources::PassPoint) return _arePassPointsBoosted;
    const ArrayModel::Elements& items = AwardedItems->Items();
    return _isBoosted && std::ranges::find(items.begin() + static_cast<ptrdiff_t>(_firstEventResource), items.end(),
                                           &item, [](const auto& each) { return each.Get(); }) != items.end();
}

// Raises the items from half to their full amounts, one after the other.
Task<bool> AwardsDataProvider::BoostItems(ArrayModel::Elements items) {
    Services().Audio->PostEvent("Play_ui_event_winter_2021_boost");
    if (!co_await WaitUnlessClosed(AWARD_BOOST_DELAY)) co_return false;
    for (const Ref<ModelBase>& each : items) {
        const auto item = each.Cast<AwardItemModel>();
        Services().Audio->PostEvent("Play_ui_event_winter_2021_collectible");
        item->Boosted->Set(true);
        item->UpdateDisplayQuantity(0);
        if (!co_await WaitUnlessClosed(AWARD_BOOST_DELAY)) co_return false;
    }
    co_return true;
}

Task<bool> AwardsDataProvider::BoostAndFlyItems(ArrayModel::Elements items, LootVomitType type) {
    if (!co_await BoostItems(items)) co_return false;
    for (const Ref<ModelBase>& each : items) {
        Services().Audio->PostEvent("Play_ui_loot_vomit_level_00");
        each.Cast<AwardItemModel>()->Fly(type, [] {});
        if (!co_await WaitUnlessClosed(AWARD_ITEM_DOOBER_DELAY)) co_return false;
    }
    co_return true;
}

Task<> AwardsDataProvider::ShowEventRewards() {
    if (_arePassPointsBoosted) {
        ArrayModel::Elements points = ItemsInRange(0, _firstEventSticker);
        std::erase_if(points, [](const Ref<ModelBase>& each) {
            const auto resource = each.Cast<AwardItemModel>()->Proto;
            return !resource || resource->ProtoID() != IDs::Resources::PassPoint;
        });
        if (!points.empty() && !co_await BoostAndFlyItems(points, LootVomitType::ResourceSplashSmall)) co_return;
    }
    const ArrayModel::Elements resources = ItemsInRange(_firstEventResource, _firstEventSticker);
    if (_isBoosted && !resources.empty() && !co_await BoostAndFlyItems(resources, LootVomitType::ResourceSplashSmall))
        co_return;

    const ArrayModel::Elements stickers = ItemsInRange(_firstEventSticker, AwardedItems->Items().size());
    if (stickers.empty() || !co_await WaitUnlessClosed(400)) co_return;
    ShowEventCollectiblesPanel->Set(true);
    if (!co_await WaitUnlessClosed(1500)) co_return;
    for (const Ref<ModelBase>& each : stickers) {
        const auto item = each.Cast<AwardItemModel>();
        item->IsShowing->Set(true);
        item->Centered->Set(true);
        if (_isBoosted)
            item->DisplayHalf();
        else
            item->UpdateDisplayQuantity(0);
        if (!co_await WaitUnlessClosed(AWARD_ITEM_SHOW_DELAY)) co_return;
    }
    if (!co_await WaitUnlessClosed(500)) co_return;
    EventBoostActive->Set(_isBoosted);
    if (_isBoosted && (!co_await BoostItems(stickers) || !co_await WaitUnlessClosed(200))) co_return;
    PassPointBoostActive->Set(_arePassPointsBoosted);
    for (const Ref<ModelBase>& each : stickers) {
        const auto item = each.Cast<AwardItemModel>();
        Services().Audio->PostEvent("Play_ui_loot_vomit_level_00");
        item->Fly(LootVomitType::ResourceStickers,
                  [shown = EventStickers, resource = item->Proto] { shown->RefreshStickerAmount(resource); });
        if (!co_await WaitUnlessClosed(AWARD_ITEM_DOOBER_DELAY)) co_return;
    }
    if (!co_await WaitUnlessClosed(2000)) co_return;
    Services().Actions->TryTriggerAction("play_prefab_outro_timeline", ActionParams{std::string("event_collectibles")});
}

} // namespace Brackwen::Client
