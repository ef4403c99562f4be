#include "game/quests/StickerBook.h"

#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/EventScheduler.h"
#include "game/player/Player.h"
#include "game/resources/ProtoResource.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <algorithm>

namespace Brackwen::Sim::Proto {

QZ_RECORD(CollectionQuest, ZidorRoom, IsCollectionComplete)

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

void StickyDataOfCollection::Describe(DescriptionOf<StickyDataOfCollection>& type) {
    using Self = StickyDataOfCollection;
    type.Inside<StickerBook>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, Level)
}

void StickerBook::Describe(DescriptionOf<StickerBook>& type) {
    using Self = StickerBook;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _seenCollectionsReadyToClaim, _stickyDataOfReadyToClaimSticker)
    type.Property("CollectionsReadyToClaim", &Self::CollectionsReadyToClaim);
    type.Method("GetCollectionByResource", &Self::CollectionOf, {"resource"});
    type.Method("HasSeenCollectionReadyToClaim", &Self::HasSeenCollectionReadyToClaim, {"collection"});
}

void StickerBook::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(),
                           [this](const CheckStickerBookCompleteEvent&) { CheckStickyStickerEvent(); });
    events.SubscribeGlobal(EventDispatcher(), [this](const StickerCollectionCompletedEvent& event) {
        _stickyDataOfReadyToClaimSticker.Remove(event.StickerCollection->ProtoID());
    });
}

std::vector<StickerBook::Collection> StickerBook::CurrentCasinoCollections() const {
    std::vector<Collection> collections;
    for (const Ref<Adventures::Adventure>& adventure : MetaSim()->AdventureManager()->GetAdventures())
        for (const Ref<Adventures::AdventurePoint>& point : adventure->AllPoints())
            if (const Collection collection = point->CurrentStickerCollection()) collections.push_back(collection);
    return collections;
}

int32_t StickerBook::CollectionsReadyToClaim() const {
    return static_cast<int32_t>(std::ranges::count_if(CurrentCasinoCollections(), [&](const auto& collection) {
        return collection->IsCollectionCompleted(MetaSim());
    }));
}

bool StickerBook::IsCurrentCollection(const Collection& collection) const {
    if (!collection) return false;
    const std::vector<Collection> casinoCollections = CurrentCasinoCollections();
    return std::ranges::count(casinoCollections, collection) > 0 ||
           std::ranges::any_of(MetaSim()->EventScheduler()->Events(), [&](const auto& event) {
               return event.second->IsActive() && event.second->CurrentStickerCollection() == collection;
           });
}

StickerBook::Collection StickerBook::GetCollectionByResource(const ProtoRef<Proto::ProtoResource>& resource) const {
    for (const Collection& collection : CurrentCasinoCollections())
        if (collection->ContainsStickerWithResource(resource)) return collection;
    return {};
}

bool StickerBook::HasSeenCollectionReadyToClaim(const Collection& collection) const {
    return _seenCollectionsReadyToClaim.Contains(collection->ProtoID());
}
void StickerBook::MarkSeenCollectionReadyToClaim(const Collection& collection) {
    _seenCollectionsReadyToClaim.Add(collection->ProtoID());
}

const StickyDataOfCollection* StickerBook::GetStickyDataOfCompletedCollection(int32_t stickersProtoId) const {
    return _stickyDataOfReadyToClaimSticker.Find(stickersProtoId);
}

Ref<Proto::StickerCollectionLootContext>
StickerBook::LootContextOf(const Proto::ProtoStickerCollection& collection) const {
    const auto* completed = GetStickyDataOfCompletedCollection(collection.ProtoID());
    return New<Proto::StickerCollectionLootContext>(MetaSim(), completed ? completed->Level : 0);
}

void StickerBook::CheckStickyStickerEvent() {
    const int32_t level = MetaSim()->Player()->Level();
    HashSet<int32_t> current;
    for (const Collection& collection : CurrentCasinoCollections()) {
        current.Add(collection->ProtoID());
        if (collection->IsCollectionCompleted(MetaSim()))
            _stickyDataOfReadyToClaimSticker.TryAdd(collection->ProtoID(), {level});
    }
    _stickyDataOfReadyToClaimSticker.RemoveWhere([&](const auto& entry) { return !current.Contains(entry.first); });
}

} // namespace Brackwen::Sim::Meta
