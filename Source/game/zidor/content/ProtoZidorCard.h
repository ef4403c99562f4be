#pragma once
// The grid of a bingo card, and the range of its numbers.
//
//     "zidor_cards": {"classic": {"columns": 5, "rows": 5, "values_per_column": 15,
//                                 "free_spaces": [{"column": 2, "row": 2}]}}
//
// The template "Rooms/Card" only has a grid of five columns and five rows. A room with cards of another size needs its
// own template ("zidor_card_prefab").
//
// Spaces are indexed column by column, from top to bottom. Sets of spaces are masks: bit i stands for space i.
#include "content/Names.h"
#include "content/ProtoObject.h"

#include <utility>

namespace Brackwen::Sim::Proto {

class ProtoRoomCardProgress;

// The appearance of the cards in a single-item room: names of the client's images and templates.
class ProtoSingleZidorCardData final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSingleZidorCardData>& type);

    std::string CardBackground, SpaceBg2d, SpaceBg3d, LeftBg3d, RightBg3d, TopBg3d, BottomBg3d;
    std::string ZidorTemplate, ItemBackground;
    ProtoRef<ProtoRoomCardProgress> RoomCardProgress;
};

class ProtoZidorCard final : public ProtoObject {
public:
    enum class ECardType : int32_t { Classic, Single };
    static constexpr int32_t cMaxSpaces = 32; // number of bits in a mask

    static void Describe(DescriptionOf<ProtoZidorCard>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t Count() const noexcept { return Columns * Rows; }
    int32_t MaxValue() const noexcept { return ValuesPerColumn * Columns; } // the highest ball number
    // Returns the mask of all spaces.
    uint32_t FullMask() const noexcept { return static_cast<uint32_t>((uint64_t{1} << Count()) - 1); }

    int32_t ColumnRowToIndex(int32_t column, int32_t row) const noexcept { return row + column * Rows; }
    int32_t IndexToColumn(int32_t index) const noexcept { return index / Rows; }
    int32_t IndexToRow(int32_t index) const noexcept { return index % Rows; }
    std::pair<int32_t, int32_t> IndexToColumnRow(int32_t index) const { return {index / Rows, index % Rows}; }
    bool IndexIsValid(int32_t index) const noexcept { return index >= 0 && index < Count(); }
    bool CoordinatesAreValid(int32_t column, int32_t row) const noexcept {
        return column >= 0 && column < Columns && row >= 0 && row < Rows;
    }

    ProtoRef<ProtoSingleZidorCardData> SingleZidorCardData;
    int32_t Columns = 0, Rows = 0;
    ECardType CardType = ECardType::Classic;
    int32_t ValuesPerColumn = 0; // for 15, the first column has the numbers 1 to 15, the second 16 to 30, …
    uint32_t FreeSpaces = 0;     // mask of the spaces that always count as daubed

private:
    void ReadFreeSpaces(ProtoParsingServices& services, const JsonNode& spaces);
};
void Describe(DescriptionOf<ProtoZidorCard::ECardType>& type);

} // namespace Brackwen::Sim::Proto
