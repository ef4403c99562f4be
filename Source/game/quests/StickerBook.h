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

// An event for quests: the player exchanged a collection for its reward.
struct CollectionQuest {
    Ref<ProtoZidorRoom> ZidorRoom;     // the collection's room; may be null
    bool IsCollectionComplete = false; // whether the remaining stickers complete it again
    static void Describe(DescriptionOf<CollectionQuest>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct CheckStickerBookCompleteEvent {}; // rounds have paid rewards, which may have filled collections

// Published after a round, to save its bet in the piggy bank of a collection's bonus round.
struct StickerCollectionPiggyBetSave {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    Ref<MetaSimulation> Sim;
    Ref<ProtoZidorBetLevel> BetLevel;
    int32_t NumberOfCardPlay = 0;
};

// The player's level when a collection was filled. Kept until the collection is claimed.
struct StickyDataOfCollection {
    int32_t Level = 0;
    static void Describe(DescriptionOf<StickyDataOfCollection>& type);
};

class StickerBook final : public MetaSimObject {
public:
    using Collection = Ref<Proto::ProtoStickerCollection>;

    static void Describe(DescriptionOf<StickerBook>& type);

    int32_t CollectionsReadyToClaim() const; // how many adventure points have a full collection for their next star
    bool IsToBeFilled(const Collection& collection) const; // whether a casino or live event asks for it now
    Collection GetCollectionByResource(const ProtoRef<Proto::ProtoResource>& resource) const; // only searches casinos

    bool HasSeenCollectionReadyToClaim(const Collection& collection) const;
    void MarkSeenCollectionReadyToClaim(const Collection& collection);

    // By the collection's id. Null until CheckStickyStickerEvent has found the collection complete.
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
    std::vector<Collection> CurrentCollections() const; // one for each adventure point; two points can share one

    HashSet<int32_t> _seenCollectionsReadyToClaim;
    Dictionary<int32_t, StickyDataOfCollection> _stickyDataOfReadyToClaimSticker;
};

} // namespace Brackwen::Sim::Meta
