#include "game/zidor/content/SingleItemRooms.h"

#include "core/helpers/Dictionaries.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

void Describe(DescriptionOf<ProtoRoomItem::RoomItemShape>& type) {
    type.Inside<ProtoRoomItem>();
    type.Enumerator("Square", ProtoRoomItem::RoomItemShape::Square);
    type.Enumerator("Rectangle", ProtoRoomItem::RoomItemShape::Rectangle);
}

void ProtoRoomItem::Describe(DescriptionOf<ProtoRoomItem>& type) {
    using Self = ProtoRoomItem;
    ProtoDescription b(type);
    b.Category("room_items");
    KEY(Id, "id");
    KEY(ItemShape, "item_shape");
    KEY(FriendlyName, "friendly_name");
    KEY(Icon, "icon");
    QZ_EACH(QZ_SERIALIZED_FIELD, ImageSizeList)
}

void ProtoRoomItem::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (int32_t x = 1; x <= CARD_SIZE; ++x)
        for (int32_t y = 1; y <= CARD_SIZE; ++y)
            if (std::string image; json.GetValue(Format("item_image_size_{0}_{1}", x, y), image) && !image.empty())
                ImageSizeList.Add({x, y}, std::move(image));
}

void ProtoSingleItemLayoutPattern::Describe(DescriptionOf<ProtoSingleItemLayoutPattern>& type) {
    using Self = ProtoSingleItemLayoutPattern;
    ProtoDescription b(type);
    b.Category("single_room_item_patterns");
    QZ_EACH(QZ_SERIALIZED_FIELD, Pattern)
}

void ProtoSingleItemLayoutPattern::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    for (const JsonNode& column : json.GetArrayAsObjects("pattern")) {
        column.MarkUsed();
        Array<int32_t>& items = Pattern.emplace_back();
        for (const JsonNode& space : column.ChildNodesArray()) space.GetValue(items.emplace_back());
    }
}

CONTENT(ProtoSingleItemLayout, Category("single_room_item_layouts"), KEY(ItemPattern, "item_pattern"),
        KEY(Weight, "weight"))
CONTENT(ProtoSingleRoomCardLayout, Category("single_room_card_layouts"), KEY(Items, "items"),
        KEY(ItemLayouts, "item_layouts"))
CONTENT(ProtoSingleRoomZidorCondition, Category("single_room_zidor_conditions"), KEY(Item, "item"),
        KEY(Quantity, "quantity"))
CONTENT(ProtoSingleRoomCard, Category("single_room_cards"), KEY(NumberCard, "number_card"),
        KEY(ZidorConditions, "zidor_conditions"), KEY(CardLayout, "card_layout"))

void ProtoSingleZidorRoomData::Describe(DescriptionOf<ProtoSingleZidorRoomData>& type) {
    using Self = ProtoSingleZidorRoomData;
    ProtoDescription b(type);
    b.Category("single_room_data");
    KEY(RoomMiniCard, "mini_card");
    KEY(ItemHiddenType, "item_hidden_type");
    KEY(RoomCards, "room_cards");
    KEY(RevealItemSound, "item_reveal_sound");
    KEY(ItemFlyToProgressBarSound, "item_fly_to_progress_bar_sound");
    KEY(ItemHitProgressBarSound, "item_hit_progress_bar_sound");
    KEY(CountdownGoodluckSound, "countdown_goodluck_sound");
    KEY(ZidorSound, "zidor_sound");
    KEY(RoundOverSound, "round_over_sound");
    KEY(TimeDelayRunZidorVFX, "delay_run_zidor_vfx");
    KEY(ItemTrailFlyLootVomitType, "item_fly_to_progressbar_vomit_type");
    QZ_EACH(QZ_SERIALIZED_FIELD, RoomItemLoot, StringFields, ImageFields)
}

void ProtoSingleZidorRoomData::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadPairs(json.GetChild("room_items_loot"), "item_proto", "loot_table", RoomItemLoot);
    ReadAllNames(json.GetChild("strings"), StringFields);
    ReadAllNames(json.GetChild("images"), ImageFields);
}

Ref<LootTable<RoomItemContext>>
ProtoSingleZidorRoomData::GetLootTableForItem(const ProtoRef<ProtoRoomItem>& item) const {
    return GetOrDefault(RoomItemLoot, item);
}

} // namespace Brackwen::Sim::Proto
