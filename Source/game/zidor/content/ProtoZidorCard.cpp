#include "game/zidor/content/ProtoZidorCard.h"

#include "content/ProtoDescription.h"
#include "content/ProtoParsingServices.h"
#include "game/zidor/content/RoomCosmetics.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoSingleZidorCardData, Category("single_zidor_card_data"), QZ_KEY(CardBackground, "card_background"),
           QZ_KEY(SpaceBg2d, "space_bg_2d"), QZ_KEY(SpaceBg3d, "space_bg_3d"), QZ_KEY(LeftBg3d, "left_bg_3d"),
           QZ_KEY(RightBg3d, "right_bg_3d"), QZ_KEY(TopBg3d, "top_bg_3d"), QZ_KEY(BottomBg3d, "bottom_bg_3d"),
           QZ_KEY(ZidorTemplate, "zidor_prefab"), QZ_KEY(ItemBackground, "item_background"),
           QZ_KEY(RoomCardProgress, "card_progression"))

void Describe(DescriptionOf<ProtoZidorCard::ECardType>& type) {
    type.Inside<ProtoZidorCard>();
    type.Enumerator("Classic", ProtoZidorCard::ECardType::Classic);
    type.Enumerator("Single", ProtoZidorCard::ECardType::Single);
}

void ProtoZidorCard::Describe(DescriptionOf<ProtoZidorCard>& type) {
    using Self = ProtoZidorCard;
    ProtoDescription b(type);
    b.Category("zidor_cards");
    QZ_KEY(SingleZidorCardData, "single_zidor_data");
    QZ_KEY(Columns, "columns");
    QZ_KEY(Rows, "rows");
    QZ_KEY(CardType, "card_type");
    QZ_EACH(QZ_SERIALIZED_FIELD, ValuesPerColumn, FreeSpaces)
    QZ_EACH(QZ_PROPERTY, Count, MaxValue)
    QZ_EACH(QZ_METHOD, CoordinatesAreValid, IndexIsValid, ColumnRowToIndex, IndexToColumn, IndexToRow)
}

void ProtoZidorCard::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    if (Columns < 1 || Rows < 1) {
        json.MarkUsed();
        return services.RecordError("columns and rows must both be positive, non-zero values");
    }
    if (int64_t{Columns} * Rows > cMaxSpaces)
        services.RecordError(Format("a card can't have more than {0} spaces", cMaxSpaces));
    if (!json.GetValue("values_per_column", ValuesPerColumn) || ValuesPerColumn < Rows)
        services.RecordError("values_per_column must be defined with enough values for all rows");
    if (JsonNode spaces; json.TryGetChild("free_spaces", spaces)) ReadFreeSpaces(services, spaces);
}

void ProtoZidorCard::ReadFreeSpaces(ProtoParsingServices& services, const JsonNode& spaces) {
    spaces.MarkUsed();
    if (spaces.ChildNodesArrayCount() == 0)
        services.ErrorHandler().RecordWarning(
            "free_spaces could not be parsed as an array, omit it if no free spaces are defined");
    for (int32_t i = 0; i < spaces.ChildNodesArrayCount(); ++i) {
        int32_t column, row;
        const JsonNode space = spaces.GetChild(i);
        if (!space.GetValue("column", column) || !space.GetValue("row", row))
            return services.RecordError(Format("free_spaces[{0}] not valid", i));
        if (!CoordinatesAreValid(column, row))
            return services.RecordError(Format("free_spaces[{0}] column and row must be valid to the card", i));
        const int32_t index = ColumnRowToIndex(column, row);
        if (index < cMaxSpaces) FreeSpaces |= 1u << index;
    }
}

} // namespace Brackwen::Sim::Proto
