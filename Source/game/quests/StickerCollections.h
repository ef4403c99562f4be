#pragma once
// Sets of stickers. Once the player has enough of each, they can be exchanged for a reward.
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

    int32_t Level() const; // the level when the collection was filled; the current level if that is unknown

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
    bool Repeatable = false;       // after it is completed, the live event asks for it again
    bool ResetProgression = false; // completing this collection starts the live event over with its first one
    ProtoRef<ProtoZidorRoom> ZidorRoom;
    Dictionary<ProtoRef<ProtoSticker>, int32_t> StickerSet; // how many of each are needed
    ProtoRef<ProtoBonusRound> BonusRoundData;
    Ref<LootTable<StickerCollectionLootContext>> Loot;
};

// Loot tables that grant stickers. Quests and loot containers refer to them.
class ProtoStickerLootTable final : public LootTable<IRandomContext> {
public:
    static void Describe(DescriptionOf<ProtoStickerLootTable>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// The player exchanged a sticker collection for its reward.
struct StickerCollectionCompletedEvent {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    static void Describe(DescriptionOf<StickerCollectionCompletedEvent>& type);
};

// An event for quests: an adventure point gained a star.
struct StarsIncreasedQuest {
    Ref<ProtoZidorRoom> ZidorRoom; // the room of the collection that brought the star
    static void Describe(DescriptionOf<StarsIncreasedQuest>& type);
};

} // namespace Brackwen::Sim::Meta
