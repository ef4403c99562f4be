#pragma once
// A slot machine for chips, which also pays diamonds. A spin picks one of many outcomes that were worked out
// beforehand, and draws the diamonds, which the reels show as small symbols.
//
//     "brisvanechips": {"reel_symbols": [[4, 8, …200 stops…], …five reels…], "payout_multipliers": [1, 2, 5],
//         "payline_kind_values": [7, 15, 31], "payline_pay_values": [5, 20, 100],
//         "results_entries": [{"ReelIndex": [0, 7, 3, 9, 1], "PLW": [2, 20, 15]}, …]}   // line, pay, positions as bits
#include "game/zidor/minigames/SlotsGame.h"
#include "game/zidor/minigames/SpinResultPacking.h"

namespace Brackwen::Sim::Proto {

class ProtoSlotsGame_BrisvaneChips final : public ProtoSlotsGame {
public:
    static constexpr int32_t cStops = 200;

    static void Describe(DescriptionOf<ProtoSlotsGame_BrisvaneChips>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    Array<Array<int32_t>> ReelSymbols; // at each stop of each reel
    Array<int32_t> PaylineKindValues, PaylinePayValues;
    Array<int32_t> JackpotThresholds;                   // totals of JackpotSymbolValues that win
    Array<int32_t> JackpotSymbols, JackpotSymbolValues; // at the same indices
    Array<int32_t> WildSymbols;
    Array<Array<FixedPointNumber>> SubsymbolTotalsChart;    // by bet level: the weight of each number of small symbols
    Array<Array<FixedPointNumber>> SubsymbolFrequencyChart; // by bet level: the weight of 1, 2 and 3 on a symbol
    Array<int32_t> SubsymbolPayoutChart;                    // diamonds, by the number of small symbols
    Array<Array<uint8_t>> ResultsEntries;                   // packed (SpinResultPacking.h)
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class SlotsGame_BrisvaneChips final : public SlotsGame {
public:
    SlotsGame_BrisvaneChips() = default; // for loading
    explicit SlotsGame_BrisvaneChips(const Ref<ProtoSlotsGame>& proto);
    static void Describe(DescriptionOf<SlotsGame_BrisvaneChips>& type);

    Array<int32_t> PayoutMultipliers() const override; // those of the economy modifiers, if the player has any
    JsonObject BuildSpinResponse() const override;

protected:
    int32_t CreditsResourceProtoID() const override;
    int32_t PremiumResourceProtoID() const override;
    std::vector<GeneratedLoot> GameSpecificSpinLogic() override;

private:
    struct SpinResult {
        BrisvaneChips_SpinResultEntry Entry;
        Reels Symbols;
        std::vector<bool> WildReels;
        int32_t JackpotSymbolTotal = 0, JackpotWin = 0;
        int32_t TotalWin = 0; // before the bet's multiplier
    };

    Ref<ProtoSlotsGame_BrisvaneChips> ChipsProto() const;
    SpinResult LastResult() const;
    int32_t JackpotWinOf(int32_t symbolTotal) const;
    int32_t DrawDiamonds(IRandomNumberGenerator& random);

    int32_t _lastChosenResultIndex = 0;
    Reels _subsymbolArray; // for each symbol, its number of small symbols minus 1
    int32_t _lastDiamondWin = 0;
};

} // namespace Brackwen::Sim::Meta
