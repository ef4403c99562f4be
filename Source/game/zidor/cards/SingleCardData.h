#pragma once
// The items hidden under the spaces of a card in a single-item room, and how much of them the player has revealed.
// Items are identified by their number in the card's layout, starting at 1, because several can be of the same kind.
//
//     if (card->RoomSingleCardData()->IsPartOfItem(column, row)) …
//     card->RoomSingleCardData()->UpdateRevealImage(number, isWhole);
#include "game/zidor/content/SingleItemRooms.h"

namespace Vintrel::Sim::ZidorSim {

// The arrangement of items on a card.
class SingleItemDistributionData final : public Object {
public:
    SingleItemDistributionData() = default;
    SingleItemDistributionData(ProtoRef<ProtoSingleRoomCardLayout> layout, int32_t index)
        : indexLayout(index), cardLayout(std::move(layout)) {}
    static void Describe(DescriptionOf<SingleItemDistributionData>& type);

    const ProtoRef<ProtoSingleItemLayout>& ItemLayout() const;
    const Array<ProtoRef<ProtoRoomItem>>& Items() const { return cardLayout->Items; }

    int32_t indexLayout = 0;
    ProtoRef<ProtoSingleRoomCardLayout> cardLayout;
};

class SingleCardData final : public Object {
public:
    SingleCardData() = default;
    SingleCardData(int32_t cardIndex, const ProtoSingleZidorRoomData& room, ProtoRef<ProtoZidorCard> card,
                   Array<ProtoRef<ProtoSingleRoomZidorCondition>> conditions, Ref<SingleItemDistributionData> items);
    static void Describe(DescriptionOf<SingleCardData>& type);

    int32_t CardIndex() const noexcept { return cardIndex; }
    const Ref<SingleItemDistributionData>& ItemDistribution() const noexcept { return itemDistribution; }
    const Array<ProtoRef<ProtoSingleRoomZidorCondition>>& ZidorConditions() const noexcept { return zidorConditions; }

    int32_t ItemAt(int32_t column, int32_t row) const; // 0 or less if there is no item
    bool IsPartOfItem(int32_t column, int32_t row) const { return ItemAt(column, row) > 0; }
    bool IsRevealedPartImage(int32_t column, int32_t row) const;
    bool IsRevealedFullImage(int32_t column, int32_t row) const;

    void UpdateRevealImage(int32_t itemIndex, bool isRevealedFullItem);
    const std::vector<int32_t>& RevealedFullImageItems() const noexcept { return _revealedFullImageItems; }
    // Returns the number of fully revealed items of each kind.
    Dictionary<ProtoRef<ProtoRoomItem>, int32_t> RevealedSingleItemTypeDic() const;

    // Returns the image of a space on the mini card. Its edges match the neighbours that show the same item.
    std::string GetSingleMiniSpaceImage(int32_t column, int32_t row) const;

private:
    int32_t cardIndex = 0;
    ProtoRef<ProtoZidorCard> cardProto;
    Ref<SingleItemDistributionData> itemDistribution;
    Array<ProtoRef<ProtoSingleRoomZidorCondition>> zidorConditions;
    ProtoRef<ProtoRoomMiniCard> miniCardProto;
    std::vector<int32_t> _revealedPartImageItems, _revealedFullImageItems; // in the order in which they were revealed
};

} // namespace Vintrel::Sim::ZidorSim
