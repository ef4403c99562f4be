#pragma once
// Tracks which complete sticker collections the player has seen, and the player's level when each collection was
// completed. The collection's reward depends on this level. StickerCollections.h defines the content of collections.
//
//     sim->StickerBook()->CollectionsReadyToClaim()
//     dispatcher.Dispatch(New<ClaimStickerCollectionCmd>(collection));                // StickerCommands.h
#include "game/MetaSimObject.h"
#include "game/quests/StickerCollections.h"
#include "runtime/collections/HashSet.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;

// Published for quests when the player exchanges a collection for its reward.
struct CollectionQuest {
    Ref<ProtoZidorRoom> ZidorRoom;     // the collection's room; may be null
    bool IsCollectionComplete = false; // whether the remaining stickers complete the collection again
    static void Describe(DescriptionOf<CollectionQuest>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Published after a round's rewards are granted, because they may complete sticker collections.
struct CheckStickerBookCompleteEvent {};

// Published after a round to add its bet to the piggy bank of a collection's bonus round.
struct StickerCollectionPiggyBetSave {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    Ref<MetaSimulation> Sim;
    Ref<ProtoZidorBetLevel> BetLevel;
    int32_t NumberOfCardPlay = 0;
};

// The player's level when a collection was completed. Kept until the collection is claimed.
struct StickyDataOfCollection {
    int32_t Level = 0;
    static void Describe(DescriptionOf<StickyDataOfCollection>& type);
};

class StickerBook final : public MetaSimObject {
public:
    using Collection = Ref<Proto::ProtoStickerCollection>;

    static void Describe(DescriptionOf<StickerBook>& type);

    int32_t CollectionsReadyToClaim() const; // number of adventure points whose current collection is complete
    // Returns whether a casino or live event currently uses the collection.
    bool IsCurrentCollection(const Collection& collection) const;
    Collection GetCollectionByResource(const ProtoRef<Proto::ProtoResource>& resource) const; // only searches casinos

    bool HasSeenCollectionReadyToClaim(const Collection& collection) const;
    void MarkSeenCollectionReadyToClaim(const Collection& collection);

    // Takes the collection's id. Returns null until CheckStickyStickerEvent() finds the collection complete.
    const StickyDataOfCollection* GetStickyDataOfCompletedCollection(int32_t stickersProtoId) const;
    // Returns the context for rolling and previewing the collection's reward. The context's level is the player's level
    // when the collection was completed, or the current level if that is unknown.
    Ref<Proto::StickerCollectionLootContext> LootContextOf(const Proto::ProtoStickerCollection& collection) const;
    void CheckStickyStickerEvent(); // stores the player's level for newly completed collections

protected:
    void Listen(SimSubscriber& events) override;

private:
    Collection CollectionOf(const Ref<Proto::ProtoResource>& resource) const { // for content expressions
        return GetCollectionByResource(resource);
    }
    // Returns the current collection of each adventure point that has one. The result can contain duplicates because
    // adventure points can share a collection.
    std::vector<Collection> CurrentCasinoCollections() const;

    HashSet<int32_t> _seenCollectionsReadyToClaim;
    Dictionary<int32_t, StickyDataOfCollection> _stickyDataOfReadyToClaimSticker;
};

} // namespace Brackwen::Sim::Meta
