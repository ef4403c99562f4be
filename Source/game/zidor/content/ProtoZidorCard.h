#pragma once
// The grid of a bingo card, and the numbers that it is dealt from.
//
//     "zidor_cards": {"classic": {"columns": 5, "rows": 5, "values_per_column": 15,
//                                 "free_spaces": [{"column": 2, "row": 2}]}}
//
// The template "Rooms/Card" has the grid and the letters of five columns and five rows. A room whose card has other
// columns or rows needs a template of its own ("zidor_card_prefab").
//
// Spaces are counted column by column, from the top. Sets of spaces are masks: bit i stands for space i.
#include "content/Names.h"
#include "content/ProtoObject.h"

#include <utility>

namespace Brackwen::Sim::Proto {

class ProtoRoomCardProgress;

// How the cards of a single-item room look: names of images and of templates of the client.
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
    static constexpr int32_t cMaxSpaces = 32; // a mask has no more bits

    static void Describe(DescriptionOf<ProtoZidorCard>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    int32_t Count() const noexcept { return Columns * Rows; }
    int32_t MaxValue() const noexcept { return ValuesPerColumn * Columns; } // the highest number of a ball
    // The mask of all spaces.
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
    int32_t ValuesPerColumn = 0; // the first column has 1 to this number, the next one continues from there
    uint32_t FreeSpaces = 0;     // they count as daubed

private:
    void ReadFreeSpaces(ProtoParsingServices& services, const JsonNode& spaces);
};
void Describe(DescriptionOf<ProtoZidorCard::ECardType>& type);

} // namespace Brackwen::Sim::Proto
