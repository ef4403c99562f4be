#pragma once
// The patterns that must be daubed on a card for a bingo or a jackpot. They have one array per column of the card:
//
//     "zidor_patterns": {"first_row": {"pattern": [[true, false], [true, false]]},
//                        "corner": {"jackpot": true, "pattern": [[true, false], [false, false]]},
//                        "instant_zidor": {"instant_zidor": true}}
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoZidorPattern final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorPattern>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    // Returns whether all spaces of the pattern are in `daubPattern`, the mask of the daubed and free spaces.
    bool IsCoveredBy(uint32_t daubPattern) const noexcept { return (DaubPattern & ~daubPattern) == 0; }
    bool Covers(int32_t spaceIndex) const noexcept { return (DaubPattern >> spaceIndex & 1) != 0; }

    Array<Array<bool>> Pattern; // indexed by column, then row
    uint32_t DaubPattern = 0;   // `Pattern` as a mask of spaces
    bool InstantZidor = false;  // the bingo needs no daubs
    bool IsJackpotPattern = false;
};

// An unsupported content category: reading an entry throws.
class ProtoZidorItemPattern final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorItemPattern>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
};

// The columns of a room's cards: their labels, icons, fonts and ranges of numbers.
class ProtoZidorColumnCollection final : public ProtoObject {
public:
    class ZidorColumn final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<ZidorColumn>& type);

        std::string Label, Icon;
        int32_t MinValue = 0, MaxValue = 0;
        std::string ColumnFontMaterial, NumberFontMaterial;
    };

    static void Describe(DescriptionOf<ProtoZidorColumnCollection>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override; // `json` is an array
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override { return {Columns.begin(), Columns.end()}; }

    Ref<ZidorColumn> ColumnOf(int32_t number) const; // null if no column contains the number

    Array<Ref<ZidorColumn>> Columns;
};

} // namespace Brackwen::Sim::Proto
