#pragma once
// A slot machine that takes chips, and pays chips and diamonds. Each spin picks one of many precomputed outcomes. The
// diamonds are picked at random separately, and the reels show them as small symbols.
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

    Array<Array<int32_t>> ReelSymbols; // symbols by reel and stop
    Array<int32_t> PaylineKindValues, PaylinePayValues;
    Array<int32_t> JackpotThresholds;                   // totals of JackpotSymbolValues that win a jackpot
    Array<int32_t> JackpotSymbols, JackpotSymbolValues; // parallel arrays
    Array<int32_t> WildSymbols;
    Array<Array<FixedPointNumber>> SubsymbolTotalsChart;    // by bet level: the weight of each number of small symbols
    Array<Array<FixedPointNumber>> SubsymbolFrequencyChart; // by bet level: the weights of groups of 1, 2 and 3
    Array<int32_t> SubsymbolPayoutChart;                    // diamonds, by the number of small symbols
    Array<Array<uint8_t>> ResultsEntries;                   // packed (SpinResultPacking.h)
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class SlotsGame_BrisvaneChips final : public SlotsGame {
public:
    SlotsGame_BrisvaneChips() = default; // for deserialization
    explicit SlotsGame_BrisvaneChips(const Ref<ProtoSlotsGame>& proto);
    static void Describe(DescriptionOf<SlotsGame_BrisvaneChips>& type);

    Array<int32_t> PayoutMultipliers() const override; // economy modifiers may replace the content's list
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
        int32_t TotalWin = 0; // before applying the bet's multiplier
    };

    Ref<ProtoSlotsGame_BrisvaneChips> ChipsProto() const;
    SpinResult LastResult() const;
    int32_t JackpotWinOf(int32_t symbolTotal) const;
    int32_t DrawDiamonds(IRandomNumberGenerator& random);

    int32_t _lastChosenResultIndex = 0;
    Reels _subsymbolArray; // number of small symbols on each symbol, minus 1
    int32_t _lastDiamondWin = 0;
};

} // namespace Brackwen::Sim::Meta
