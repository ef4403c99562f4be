#pragma once
// The patterns that have to be daubed on a card for a bingo or a jackpot. There is one array for each column of the
// card:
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

    // Free spaces count as daubed.
    bool IsCoveredBy(uint32_t daubPattern) const noexcept { return (DaubPattern & ~daubPattern) == 0; }
    bool Covers(int32_t spaceIndex) const noexcept { return (DaubPattern >> spaceIndex & 1) != 0; }

    Array<Array<bool>> Pattern; // by column and row
    uint32_t DaubPattern = 0;   // the same as a mask of spaces
    bool InstantZidor = false;  // needs no daubs
    bool IsJackpotPattern = false;
};

// No content can be of this kind.
class ProtoZidorItemPattern final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorItemPattern>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
};

// What the columns of a room's cards are called, and how they are written.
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
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override; // an array

    Ref<ZidorColumn> ColumnOf(int32_t number) const; // null if it has none

    Array<Ref<ZidorColumn>> Columns;
};

} // namespace Brackwen::Sim::Proto
