#pragma once
// Sets of stickers that are exchanged for a reward as soon as the player has enough of each.
//
//     "sticker_collections": {"london": {"friendly_name": "London", "zidor_room": "zidor_rooms.london", "loot": {…},
//         "stickers": [{"sticker_proto": "stickers.tower", "quantity": 2}, …]}}
//
//     if (collection->IsCollectionCompleted(sim)) …
#include "game/MetaSimContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/quests/Stickers.h"
#include "game/resources/ResourceAndAmount.h"

namespace Brackwen::Sim::Proto {

class ProtoBonusRound;
class ProtoZidorRoom;

// The reward depends on the player's level when the collection was filled.
class StickerCollectionLootContext final : public MetaSimContext {
public:
    explicit StickerCollectionLootContext(Ref<MetaSimulation> sim = {}, int32_t stickyPlayerLevel = 0)
        : MetaSimContext(std::move(sim)), _stickyPlayerLevel(stickyPlayerLevel) {}
    static void Describe(DescriptionOf<StickerCollectionLootContext>& type);

    int32_t Level() const; // the player's, if none was remembered

private:
    int32_t _stickyPlayerLevel;
};

class ProtoStickerCollection final : public ProtoObject {
public:
    struct Progress {
        int32_t Collected = 0, Required = 0;
    };

    static void Describe(DescriptionOf<ProtoStickerCollection>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    bool IsBonusRound() const { return BonusRoundData.HasValue(); }
    // Stickers that the player can't have count neither as collected nor as required.
    Progress GetCompletionProgress(const Ref<MetaSimulation>& sim) const;
    bool IsCollectionCompleted(const Ref<MetaSimulation>& sim) const;
    std::vector<ResourceAndAmount> GetResourceAndAmountsForCompletion() const; // what the player gives for the reward
    bool ContainsStickerWithResource(const ProtoRef<ProtoResource>& resource) const;

    std::string FriendlyName, FriendlyDescription, Background, ToasterIcon;
    int32_t SortValue = 0;
    bool Repeatable = false;       // a live event stays at this collection after it is completed
    bool ResetProgression = false; // the live event starts over with its first collection
    ProtoRef<ProtoZidorRoom> ZidorRoom;
    Dictionary<ProtoRef<ProtoSticker>, int32_t> StickerSet; // how many of each are needed
    ProtoRef<ProtoBonusRound> BonusRoundData;
    Ref<LootTable<StickerCollectionLootContext>> Loot;
};

// Loot that collections have in common.
class ProtoStickerLootTable final : public LootTable<IRandomContext> {
public:
    static void Describe(DescriptionOf<ProtoStickerLootTable>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// The player exchanged it for its reward.
struct StickerCollectionCompletedEvent {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    static void Describe(DescriptionOf<StickerCollectionCompletedEvent>& type);
};

// An adventure point gained a star. For quests.
struct StarsIncreasedQuest {
    Ref<ProtoZidorRoom> ZidorRoom; // the room of the collection that brought the star
    static void Describe(DescriptionOf<StarsIncreasedQuest>& type);
};

} // namespace Brackwen::Sim::Meta
