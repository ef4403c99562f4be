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
    QZ_KEY(Id, "id");
    QZ_KEY(ItemShape, "item_shape");
    QZ_KEY(FriendlyName, "friendly_name");
    QZ_KEY(Icon, "icon");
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

QZ_CONTENT(ProtoSingleItemLayout, Category("single_room_item_layouts"), QZ_KEY(ItemPattern, "item_pattern"),
           QZ_KEY(Weight, "weight"))
QZ_CONTENT(ProtoSingleRoomCardLayout, Category("single_room_card_layouts"), QZ_KEY(Items, "items"),
           QZ_KEY(ItemLayouts, "item_layouts"))
QZ_CONTENT(ProtoSingleRoomZidorCondition, Category("single_room_zidor_conditions"), QZ_KEY(Item, "item"),
           QZ_KEY(Quantity, "quantity"))
QZ_CONTENT(ProtoSingleRoomCard, Category("single_room_cards"), QZ_KEY(NumberCard, "number_card"),
           QZ_KEY(ZidorConditions, "zidor_conditions"), QZ_KEY(CardLayout, "card_layout"))

void ProtoSingleZidorRoomData::Describe(DescriptionOf<ProtoSingleZidorRoomData>& type) {
    using Self = ProtoSingleZidorRoomData;
    ProtoDescription b(type);
    b.Category("single_room_data");
    QZ_KEY(RoomMiniCard, "mini_card");
    QZ_KEY(ItemHiddenType, "item_hidden_type");
    QZ_KEY(RoomCards, "room_cards");
    QZ_KEY(RevealItemSound, "item_reveal_sound");
    QZ_KEY(ItemFlyToProgressBarSound, "item_fly_to_progress_bar_sound");
    QZ_KEY(ItemHitProgressBarSound, "item_hit_progress_bar_sound");
    QZ_KEY(CountdownGoodluckSound, "countdown_goodluck_sound");
    QZ_KEY(ZidorSound, "zidor_sound");
    QZ_KEY(RoundOverSound, "round_over_sound");
    QZ_KEY(TimeDelayRunZidorVFX, "delay_run_zidor_vfx");
    QZ_KEY(ItemTrailFlyLootVomitType, "item_fly_to_progressbar_vomit_type");
    QZ_EACH(QZ_SERIALIZED_FIELD, RoomItemLoot, StringFields, ImageFields)
}

void ProtoSingleZidorRoomData::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    ReadPairs(json.GetChild("room_items_loot"), "item_proto", "loot_table", RoomItemLoot);
    ReadAllEntries(json.GetChild("strings"), StringFields);
    ReadAllEntries(json.GetChild("images"), ImageFields);
}

Ref<LootTable<RoomItemContext>>
ProtoSingleZidorRoomData::GetLootTableForItem(const ProtoRef<ProtoRoomItem>& item) const {
    return GetOrDefault(RoomItemLoot, item);
}

} // namespace Brackwen::Sim::Proto
