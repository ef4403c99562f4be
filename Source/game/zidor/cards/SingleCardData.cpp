#include "game/zidor/cards/SingleCardData.h"

#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/content/ProtoZidorCard.h"
#include "game/zidor/content/RoomCosmetics.h"

namespace Vintrel::Sim::ZidorSim {

void SingleItemDistributionData::Describe(DescriptionOf<SingleItemDistributionData>& type) {
    using Self = SingleItemDistributionData;
    type.Inside<ZidorCardData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, indexLayout, cardLayout)
}

const ProtoRef<ProtoSingleItemLayout>& SingleItemDistributionData::ItemLayout() const {
    return cardLayout->ItemLayouts.at(static_cast<size_t>(indexLayout));
}

SingleCardData::SingleCardData(int32_t cardIndex, const ProtoSingleZidorRoomData& room, ProtoRef<ProtoZidorCard> card,
                               Array<ProtoRef<ProtoSingleRoomZidorCondition>> conditions,
                               Ref<SingleItemDistributionData> items)
    : cardIndex(cardIndex), cardProto(std::move(card)), itemDistribution(std::move(items)),
      zidorConditions(std::move(conditions)), miniCardProto(room.RoomMiniCard) {}

void SingleCardData::Describe(DescriptionOf<SingleCardData>& type) {
    using Self = SingleCardData;
    type.Inside<ZidorCardData>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, cardIndex, cardProto, itemDistribution, zidorConditions, miniCardProto,
            _revealedPartImageItems, _revealedFullImageItems)
}

int32_t SingleCardData::ItemAt(int32_t column, int32_t row) const {
    const Array<Array<int32_t>>& pattern = itemDistribution->ItemLayout()->ItemPattern->Pattern;
    return pattern.at(static_cast<size_t>(column)).at(static_cast<size_t>(row));
}

static bool Contains(const std::vector<int32_t>& items, int32_t item) {
    return std::ranges::find(items, item) != items.end();
}
bool SingleCardData::IsRevealedPartImage(int32_t column, int32_t row) const {
    return Contains(_revealedPartImageItems, ItemAt(column, row));
}
bool SingleCardData::IsRevealedFullImage(int32_t column, int32_t row) const {
    return Contains(_revealedFullImageItems, ItemAt(column, row));
}

void SingleCardData::UpdateRevealImage(int32_t itemIndex, bool isRevealedFullItem) {
    if (isRevealedFullItem)
        _revealedFullImageItems.push_back(itemIndex);
    else if (!Contains(_revealedPartImageItems, itemIndex))
        _revealedPartImageItems.push_back(itemIndex);
}

Dictionary<ProtoRef<ProtoRoomItem>, int32_t> SingleCardData::RevealedSingleItemTypeDic() const {
    Dictionary<ProtoRef<ProtoRoomItem>, int32_t> counts;
    for (int32_t item : _revealedFullImageItems) ++counts[itemDistribution->Items().at(static_cast<size_t>(item - 1))];
    return counts;
}

std::string SingleCardData::GetSingleMiniSpaceImage(int32_t column, int32_t row) const {
    // The images are indexed by a mask of the neighbours that show the same item. Bits 0 to 3 are the left, upper,
    // right and lower neighbour.
    using Card = ProtoRoomMiniCard;
    static constexpr std::pair<int32_t, int32_t> cNeighbours[] = {{-1, 0}, {0, -1}, {1, 0}, {0, 1}};
    static constexpr std::string Card::*cImages[] = {
        &Card::CircleFull,
        &Card::RectangleRight,
        &Card::RectangleBottom,
        &Card::CirclePart03,
        &Card::RectangleLeft,
        &Card::RectangleMiddleHorizontal,
        &Card::CirclePart04,
        &Card::Center,
        &Card::RectangleTop,
        &Card::CirclePart02,
        &Card::RectangleMiddleVertical,
        &Card::RightCenter,
        &Card::CirclePart01,
        &Card::Center,
        &Card::LeftCenter,
        &Card::Center,
    };
    const int32_t item = ItemAt(column, row);
    if (item < 1) return {};
    size_t neighbours = 0;
    for (size_t i = 0; i < std::size(cNeighbours); ++i) {
        const auto [x, y] = cNeighbours[i];
        if (cardProto->CoordinatesAreValid(column + x, row + y) && ItemAt(column + x, row + y) == item)
            neighbours |= size_t{1} << i;
    }
    const Ref<Card> images = miniCardProto.Proto();
    return (*images).*cImages[neighbours];
}

} // namespace Vintrel::Sim::ZidorSim
