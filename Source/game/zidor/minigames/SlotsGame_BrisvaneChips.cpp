#include "game/zidor/minigames/SlotsGame_BrisvaneChips.h"

#include "content/ProtoParsingServices.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/store/EconEQMetaData.h"

#include <algorithm>
#include <numeric>

namespace Brackwen::Sim::Proto {

void ProtoSlotsGame_BrisvaneChips::Describe(DescriptionOf<ProtoSlotsGame_BrisvaneChips>& type) {
    using Self = ProtoSlotsGame_BrisvaneChips;
    ProtoDescription b(type);
    b.Instance("brisvanechips").Base<ProtoSlotsGame>();
    QZ_KEY(ReelSymbols, "reel_symbols");
    QZ_KEY(PaylineKindValues, "payline_kind_values");
    QZ_KEY(PaylinePayValues, "payline_pay_values");
    QZ_KEY(JackpotThresholds, "jackpot_thresholds");
    QZ_KEY(JackpotSymbols, "jackpot_symbols");
    QZ_KEY(JackpotSymbolValues, "jackpot_symbol_values");
    QZ_KEY(WildSymbols, "wild_symbols");
    QZ_KEY(SubsymbolTotalsChart, "subsymbol_totals_chart");
    QZ_KEY(SubsymbolFrequencyChart, "subsymbol_frequency_chart");
    QZ_KEY(SubsymbolPayoutChart, "subsymbol_payout_chart");
    QZ_EACH(QZ_SERIALIZED_FIELD, ResultsEntries)
}

void ProtoSlotsGame_BrisvaneChips::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoSlotsGame::InitFromJsonNode(services, json);
    for (const JsonNode& node : json.GetArrayAsObjects("results_entries")) {
        Array<int32_t> stops, wins;
        node.GetValue("ReelIndex", stops);
        node.GetValue("PLW", wins);
        BrisvaneChips_SpinResultEntry result;
        std::copy_n(stops.begin(), std::min(stops.size(), result.ReelIndices.size()), result.ReelIndices.begin());
        for (size_t i = 0; i + 2 < wins.size(); i += 3) result.PLW.push_back({wins[i], wins[i + 1], wins[i + 2]});
        ResultsEntries.push_back(PackSpinResult(result, PaylineKindValues, PaylinePayValues));
    }
}

// Reports content that would make a spin fail after the player has paid for it.
void ProtoSlotsGame_BrisvaneChips::Validate(IValidationServices& services) {
    ProtoSlotsGame::Validate(services);
    const auto areAllReelsFull =
        std::ranges::all_of(ReelSymbols, [](const auto& reel) { return std::ssize(reel) == cStops; });
    if (ReelSymbols.size() != 5 || !areAllReelsFull)
        services.RecordError(Format("Value for 'reel_symbols' must have five reels of {0} stops.", cStops));
    if (ResultsEntries.empty()) services.RecordError("Value for 'results_entries' must have at least one entry.");
    if (SubsymbolTotalsChart.size() < PayoutMultipliers.size() ||
        SubsymbolFrequencyChart.size() < PayoutMultipliers.size())
        services.RecordError("The charts of subsymbols must have a row for each of the 'payout_multipliers'.");
    // The reels hold up to six groups of three small symbols, so a total is between 0 and 18.
    const size_t maxSubsymbols = std::min<size_t>(SubsymbolPayoutChart.size(), 19);
    for (const Array<FixedPointNumber>& weights : SubsymbolTotalsChart)
        if (weights.size() > maxSubsymbols || std::accumulate(weights.begin(), weights.end(), FixedPointNumber()) <= 0)
            services.RecordError(
                "Value for 'subsymbol_totals_chart' must have weights, for totals that pay something.");
    for (const Array<FixedPointNumber>& weights : SubsymbolFrequencyChart)
        if (weights.size() != 3 || weights[1] <= 0)
            services.RecordError(
                "Value for 'subsymbol_frequency_chart' must have three weights, a middle one above 0.");
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

namespace Resources = HardCodedProtoIDs::Resources;

void SlotsGame_BrisvaneChips::Describe(DescriptionOf<SlotsGame_BrisvaneChips>& type) {
    using Self = SlotsGame_BrisvaneChips;
    type.Base<SlotsGame>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    type.Field("LastChosenResultIndex", &Self::_lastChosenResultIndex).Mark(Serialization::SerializedField());
    QZ_EACH(QZ_SERIALIZED_FIELD, _subsymbolArray, _lastDiamondWin)
}

SlotsGame_BrisvaneChips::SlotsGame_BrisvaneChips(const Ref<ProtoSlotsGame>& proto)
    : SlotsGame(proto, {4, 8, 4, 2, 10, 4, 3, 10, 7, 5, 2, 6, 5, 4, 8}), _subsymbolArray(cReels * cRows, -1) {}

int32_t SlotsGame_BrisvaneChips::CreditsResourceProtoID() const { return Resources::Chips; }
int32_t SlotsGame_BrisvaneChips::PremiumResourceProtoID() const { return Resources::Diamonds; }

// Economy modifiers replace the whole list. The list is truncated to the length of the machine's charts, because each
// multiplier needs a row in them.
Array<int32_t> SlotsGame_BrisvaneChips::PayoutMultipliers() const {
    Array<int32_t> multipliers = MetaSim()->EconEQMetaData()->SlotPayoutMultipliers();
    if (multipliers.empty()) return SlotsGame::PayoutMultipliers();
    const auto proto = ChipsProto();
    multipliers.resize(
        std::min({multipliers.size(), proto->SubsymbolTotalsChart.size(), proto->SubsymbolFrequencyChart.size()}));
    return multipliers;
}

Ref<ProtoSlotsGame_BrisvaneChips> SlotsGame_BrisvaneChips::ChipsProto() const {
    return Proto().Cast<ProtoSlotsGame_BrisvaneChips>();
}

SlotsGame_BrisvaneChips::SpinResult SlotsGame_BrisvaneChips::LastResult() const {
    const auto proto = ChipsProto();
    if (_lastChosenResultIndex >= std::ssize(proto->ResultsEntries)) // a content patch may have shortened the list
        throw InvalidOperationException("The last spin's result is no longer in the content");
    SpinResult result{.Entry =
                          Proto::UnpackSpinResult(proto->ResultsEntries[static_cast<size_t>(_lastChosenResultIndex)],
                                                  proto->PaylineKindValues, proto->PaylinePayValues),
                      .WildReels = std::vector<bool>(cReels)};
    const size_t jackpotSymbols = std::min(proto->JackpotSymbols.size(), proto->JackpotSymbolValues.size());
    for (size_t reel = 0; reel < cReels; ++reel)
        for (int32_t row = 0; row < cRows; ++row) {
            const int32_t stop = (result.Entry.ReelIndices[reel] + row) % proto->cStops;
            const int32_t symbol = proto->ReelSymbols[reel][static_cast<size_t>(stop)];
            result.Symbols.push_back(symbol);
            for (size_t i = 0; i < jackpotSymbols; ++i)
                if (proto->JackpotSymbols[i] == symbol) result.JackpotSymbolTotal += proto->JackpotSymbolValues[i];
            if (std::ranges::find(proto->WildSymbols, symbol) != proto->WildSymbols.end())
                result.WildReels[reel] = true;
        }
    result.JackpotWin = JackpotWinOf(result.JackpotSymbolTotal);
    result.TotalWin = result.JackpotWin;
    for (const auto& win : result.Entry.PLW) result.TotalWin += win.PaylinePay * proto->GlobalMultiplier;
    return result;
}

// Returns the jackpot whose threshold equals the total. Totals above the highest threshold count as that threshold.
int32_t SlotsGame_BrisvaneChips::JackpotWinOf(int32_t symbolTotal) const {
    const auto proto = ChipsProto();
    const Array<int32_t>& thresholds = proto->JackpotThresholds;
    std::vector<int32_t> values = GetJackpotValues();
    std::ranges::sort(values);
    if (thresholds.empty()) return 0;
    const int32_t reached = std::min(symbolTotal, std::ranges::max(thresholds));
    const auto index = static_cast<size_t>(std::ranges::find(thresholds, reached) - thresholds.begin());
    return index < std::min(thresholds.size(), values.size()) ? values[index] : 0;
}

std::vector<GeneratedLoot> SlotsGame_BrisvaneChips::GameSpecificSpinLogic() {
    const auto proto = ChipsProto();
    const Ref<IRandomNumberGenerator> random = MetaSim()->Random();
    _lastChosenResultIndex = random->Range(0, static_cast<int32_t>(proto->ResultsEntries.size()) - 1);
    const SpinResult result = LastResult();
    ReelsBySymbolIndex() = result.Symbols;

    std::vector<GeneratedLoot> loot{{.Type = LootType::Resource,
                                     .Proto = proto->ResourceOutPrimary.Cast<ProtoIdentifiable>(),
                                     .Amount = FixedPointNumber(result.TotalWin * GetPayoutMultiplier())}};
    _lastDiamondWin = DrawDiamonds(*random);
    if (_lastDiamondWin >= 1)
        loot.push_back({.Type = LootType::Resource,
                        .Proto = proto->ResourceOutSecondary.Cast<ProtoIdentifiable>(),
                        .Amount = FixedPointNumber(_lastDiamondWin)});
    return loot;
}

// Picks a random number of small symbols, and spreads them over the reels in groups of up to three. Returns the number
// of diamonds won.
int32_t SlotsGame_BrisvaneChips::DrawDiamonds(IRandomNumberGenerator& random) {
    static constexpr int32_t cMaxGroups = 6, cMaxGroup = 3;
    const auto proto = ChipsProto();
    const auto betLevel = static_cast<size_t>(BetLevel());
    int32_t total = ChooseIndexByWeight(random, proto->SubsymbolTotalsChart.at(betLevel));
    const int32_t diamonds = proto->SubsymbolPayoutChart.at(static_cast<size_t>(total));

    _subsymbolArray.clear();
    for (int32_t groups = cMaxGroups; diamonds >= 1 && total >= 1; --groups) {
        if (groups == 0) throw InvalidOperationException("There are more subsymbols than the reels have room for");
        const int32_t smallest = (total + groups - 1) / groups;
        const int32_t largest = std::min(total, cMaxGroup);
        int32_t size = smallest;
        if (smallest < largest) {
            const std::span frequencies(proto->SubsymbolFrequencyChart.at(betLevel));
            size += ChooseIndexByWeight(random, frequencies.subspan(static_cast<size_t>(smallest - 1),
                                                                    static_cast<size_t>(largest - smallest + 1)));
        }
        _subsymbolArray.push_back(size - 1);
        total -= size;
    }
    _subsymbolArray.resize(cReels * cRows, -1);
    ShuffleByKeys(random, _subsymbolArray);
    return diamonds;
}

JsonObject SlotsGame_BrisvaneChips::BuildSpinResponse() const {
    const SpinResult result = LastResult();
    const int32_t multiplier = GetPayoutMultiplier(), totalWin = result.TotalWin * multiplier;
    const int32_t lineMultiplier = ChipsProto()->GlobalMultiplier * multiplier;
    JsonArray stops, lines, events;
    for (const int32_t stop : result.Entry.ReelIndices) stops.Add(stop);
    for (const auto& win : result.Entry.PLW)
        for (const int32_t part : {win.PaylineID, win.PaylinePay * lineMultiplier, win.PaylineKind}) lines.Add(part);
    if (result.JackpotWin > 0)
        events.Add(JsonObject{
            {"PossibleJackpotStrike", JsonArray{JsonObject{{"Level", GetJackpotLevel(result.JackpotWin)},
                                                           {"WinAmount", result.JackpotWin * multiplier},
                                                           {"SymbolTriggerValue", result.JackpotSymbolTotal}}}}});
    JsonValue wilds;
    if (std::ranges::find(result.WildReels, true) != result.WildReels.end())
        wilds = JsonArray(std::vector<JsonValue>(result.WildReels.begin(), result.WildReels.end()));
    return {{"ReelIndex", std::move(stops)},
            {"ReelsBySymbolIndex", GroupByReel(result.Symbols)},
            {"SubSymbols", GroupByReel(_subsymbolArray)},
            {"PLW", std::move(lines)},
            {"ReelSpinEvents", std::move(events)},
            {"WinThresholds", WinThresholds(totalWin)},
            {"CurrentMultiplier", multiplier},
            {"TotalWin", totalWin},
            {"DiamondWin", _lastDiamondWin},
            {"PossibleWildOverlay", JsonArray{std::move(wilds)}},
            {"Common", Common({Delta(GetCostToPlay(), "Credits"), Delta(totalWin, "Credits")})}};
}

} // namespace Brackwen::Sim::Meta
