#pragma once
// Rooms with items hidden under the spaces of their cards. Daubing all spaces of an item reveals it. A card has a bingo
// once the required number of each item is revealed.
//
//     "single_room_data": {"kitchen": {"room_cards": ["single_room_cards.kitchen_1"],
//                                      "room_items_loot": [{"item_proto": "room_items.cup", "loot_table": {…}}]}}
//     "single_room_item_patterns": {"corner": {"pattern": [[1, 1, 0], [1, 1, 0], [0, 0, 2]]}}      // by column
#include "core/vectors/Vector2.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

class ProtoRoomMiniCard;

class ProtoRoomItem final : public ProtoObject {
public:
    enum class RoomItemShape : int32_t { Square, Rectangle };
    static constexpr int32_t CARD_SIZE = 5;

    static void Describe(DescriptionOf<ProtoRoomItem>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::string Id;
    RoomItemShape ItemShape = RoomItemShape::Square;
    Ref<LocalizedString> FriendlyName;
    std::string Icon;
    Dictionary<Vector2<int32_t>, std::string> ImageSizeList; // images by the item's size in spaces
};
void Describe(DescriptionOf<ProtoRoomItem::RoomItemShape>& type);

// The positions of a card's items: the number of the item under each space, starting at 1, or 0 without an item.
class ProtoSingleItemLayoutPattern final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleItemLayoutPattern>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    Array<Array<int32_t>> Pattern; // indexed by column, then row
};

class ProtoSingleItemLayout final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleItemLayout>& type);

    ProtoRef<ProtoSingleItemLayoutPattern> ItemPattern;
    int32_t Weight = 0; // relative probability among the card's layouts
};

class ProtoSingleRoomCardLayout final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleRoomCardLayout>& type);

    Array<ProtoRef<ProtoRoomItem>> Items; // a pattern refers to these items by number, starting at 1
    Array<ProtoRef<ProtoSingleItemLayout>> ItemLayouts;
};

class ProtoSingleRoomZidorCondition final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleRoomZidorCondition>& type);

    ProtoRef<ProtoRoomItem> Item;
    int32_t Quantity = 0; // number of items that the player must reveal on one card
};

class ProtoSingleRoomCard final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleRoomCard>& type);

    int32_t NumberCard = 0; // used in rounds with this number of cards
    Array<ProtoRef<ProtoSingleRoomZidorCondition>> ZidorConditions;
    ProtoRef<ProtoSingleRoomCardLayout> CardLayout;
};

class ProtoSingleZidorRoomData final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleZidorRoomData>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    // Returns null if revealing the item awards nothing.
    Ref<LootTable<RoomItemContext>> GetLootTableForItem(const ProtoRef<ProtoRoomItem>& item) const;

    ProtoRef<ProtoRoomMiniCard> RoomMiniCard;
    ProtoZidorRoom::EItemHiddenType ItemHiddenType = ProtoZidorRoom::EItemHiddenType::Hidden;
    Array<ProtoRef<ProtoSingleRoomCard>> RoomCards;
    Dictionary<ProtoRef<ProtoRoomItem>, Ref<LootTable<RoomItemContext>>> RoomItemLoot;

    // Presentation in the client.
    Dictionary<std::string, Ref<LocalizedString>> StringFields;
    Dictionary<std::string, std::string> ImageFields;
    std::string RevealItemSound, ItemFlyToProgressBarSound, ItemHitProgressBarSound, CountdownGoodluckSound;
    std::string ZidorSound, RoundOverSound, ItemTrailFlyLootVomitType;
    TimeSpan TimeDelayRunZidorVFX;
};

} // namespace Brackwen::Sim::Proto
