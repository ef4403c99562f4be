#pragma once
// Sticker collections. A player who has enough of each sticker can exchange the collection for a reward.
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

// The context of a collection's reward. Provides the player's level when the collection was completed.
class StickerCollectionLootContext final : public MetaSimContext {
public:
    explicit StickerCollectionLootContext(Ref<MetaSimulation> sim = {}, int32_t stickyPlayerLevel = 0)
        : MetaSimContext(std::move(sim)), _stickyPlayerLevel(stickyPlayerLevel) {}
    static void Describe(DescriptionOf<StickerCollectionLootContext>& type);

    int32_t Level() const; // the level when the collection was completed, or the current level if unknown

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
    // Ignores stickers whose resource isn't in the player's inventory.
    Progress GetCompletionProgress(const Ref<MetaSimulation>& sim) const;
    bool IsCollectionCompleted(const Ref<MetaSimulation>& sim) const;
    std::vector<ResourceAndAmount> GetResourceAndAmountsForCompletion() const; // the stickers to exchange
    bool ContainsStickerWithResource(const ProtoRef<ProtoResource>& resource) const;

    std::string FriendlyName, FriendlyDescription, Background, ToasterIcon;
    int32_t SortValue = 0;
    bool Repeatable = false;       // whether the live event repeats the collection after completion
    bool ResetProgression = false; // whether completion returns the live event to its first collection
    ProtoRef<ProtoZidorRoom> ZidorRoom;
    Dictionary<ProtoRef<ProtoSticker>, int32_t> StickerSet; // the required number of each sticker
    ProtoRef<ProtoBonusRound> BonusRoundData;
    Ref<LootTable<StickerCollectionLootContext>> Loot;
};

// A loot table that grants stickers. Quests and loot containers refer to such tables.
class ProtoStickerLootTable final : public LootTable<IRandomContext> {
public:
    static void Describe(DescriptionOf<ProtoStickerLootTable>& type);
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

// Published when the player exchanges a sticker collection for its reward.
struct StickerCollectionCompletedEvent {
    Ref<Proto::ProtoStickerCollection> StickerCollection;
    static void Describe(DescriptionOf<StickerCollectionCompletedEvent>& type);
};

// Published for quests when an adventure point gains a star.
struct StarsIncreasedQuest {
    Ref<ProtoZidorRoom> ZidorRoom; // the room of the collection that earned the star
    static void Describe(DescriptionOf<StarsIncreasedQuest>& type);
};

} // namespace Brackwen::Sim::Meta
