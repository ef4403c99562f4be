#pragma once
// Remembers which full sticker collections the player has seen, and at which player level each was filled, because that
// decides the reward. Their content is in StickerCollections.h.
//
//     sim->StickerBook()->CollectionsReadyToClaim()
//     dispatcher.Dispatch(New<ClaimStickerCollectionCmd>(collection));                // StickerCommands.h
#include "game/MetaSimObject.h"
#include "game/quests/StickerCollections.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;

// The player exchanged a collection for its reward. For quests.
struct CollectionQuest {
    Ref<ProtoZidorRoom> ZidorRoom;     // the collection's room; may be null
    bool IsCollectionComplete = false; // the stickers that are left complete it again
    static void Describe(DescriptionOf<CollectionQuest>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct CheckStickerBookCompleteEvent {}; // a round has paid its rewards

// A bet that counts for the bonus round of a collection.
struct StickerCollectionPiggyBetSave {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    Ref<MetaSimulation> Sim;
    Ref<ProtoZidorBetLevel> BetLevel;
    int32_t NumberOfCardPlay = 0;
};

// Remembered from the moment when a collection was complete until it is claimed.
struct StickyDataOfCollection {
    int32_t Level = 0;
    static void Describe(DescriptionOf<StickyDataOfCollection>& type);
};

class StickerBook final : public MetaSimObject {
public:
    using Collection = Ref<Proto::ProtoStickerCollection>;

    static void Describe(DescriptionOf<StickerBook>& type);

    int32_t CollectionsReadyToClaim() const; // counts one collection for each adventure point: that of its next star
    bool IsToBeFilled(const Collection& collection) const; // now, in a casino or a live event
    Collection GetCollectionByResource(const ProtoRef<Proto::ProtoResource>& resource) const; // only searches casinos

    bool HasSeenCollectionReadyToClaim(const Collection& collection) const;
    void MarkSeenCollectionReadyToClaim(const Collection& collection);

    // By the collection's id. Null if it isn't complete, or CheckStickyStickerEvent hasn't run since.
    const StickyDataOfCollection* GetStickyDataOfCompletedCollection(int32_t stickersProtoId) const;
    // The context in which the collection's reward is drawn and previewed. Its level is the remembered one, or else the
    // player's current level.
    Ref<Proto::StickerCollectionLootContext> LootContextOf(const Proto::ProtoStickerCollection& collection) const;
    void CheckStickyStickerEvent(); // remembers the player's level for newly filled collections

protected:
    void Listen(SimSubscriber& events) override;

private:
    Collection CollectionOf(const Ref<Proto::ProtoResource>& resource) const { // for content
        return GetCollectionByResource(resource);
    }
    std::vector<Collection> CurrentCollections() const; // a collection of two points is in it twice

    HashSet<int32_t> _seenCollectionsReadyToClaim;
    Dictionary<int32_t, StickyDataOfCollection> _stickyDataOfReadyToClaimSticker;
};

} // namespace Brackwen::Sim::Meta
