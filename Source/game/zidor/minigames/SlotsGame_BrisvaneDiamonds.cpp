#include "game/zidor/minigames/SlotsGame_BrisvaneDiamonds.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"

#include <algorithm>
#include <numeric>

namespace Brackwen::Sim::Proto {

void BrisvaneDiamonds_SpinContext::Describe(DescriptionOf<BrisvaneDiamonds_SpinContext>& type) {
    type.Base<MetaSimContext>();
}
void BrisvaneDiamonds_PayoutContext::Describe(DescriptionOf<BrisvaneDiamonds_PayoutContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("SpinResult", &BrisvaneDiamonds_PayoutContext::SpinResult);
    type.Field("PayoutMultiplier", &BrisvaneDiamonds_PayoutContext::PayoutMultiplier);
}

QZ_CONTENT_PART(BrisvaneDiamonds_SpinResultEntry, QZ_KEY(SymbolCounts, "symbol_counts"),
                QZ_KEY(PreJackpotDiamonds, "pre_jackpot_diamonds"),
                QZ_KEY(JackpotSymbolValueTotal, "jackpot_symbol_value_total"),
                QZ_KEY(JackpotDiamonds, "jackpot_diamonds"), QZ_KEY(TotalDiamonds, "totalDiamonds"))
void BrisvaneDiamonds_SpinResultEntry::Validate(IValidationServices& services) {
    ProtoComponent::Validate(services);
    if (std::accumulate(SymbolCounts.begin(), SymbolCounts.end(), 0) != SlotsGame::cReels * SlotsGame::cRows)
        services.RecordError("Value for 'symbol_counts' must fill the reels.");
}

QZ_CONTENT(ProtoSlotsGame_BrisvaneDiamonds, Instance("brisvanediamonds").Base<ProtoSlotsGame>(),
           QZ_KEY(ScatterPaySymbols, "scatter_pay_symbols"),
           QZ_KEY(SpinResultsTable, "spin_results_table").Required().Validated(),
           QZ_KEY(PayoutTable, "payout_table").Required().Validated())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

namespace Resources = HardCodedProtoIDs::Resources;

void SlotsGame_BrisvaneDiamonds::SerializableTableResult::Describe(DescriptionOf<SerializableTableResult>& type) {
    using Self = SerializableTableResult;
    type.Inside<SlotsGame_BrisvaneDiamonds>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, PreJackpotDiamonds, JackpotSymbolValueTotal, JackpotDiamonds, TotalDiamonds)
}

void SlotsGame_BrisvaneDiamonds::Describe(DescriptionOf<SlotsGame_BrisvaneDiamonds>& type) {
    using Self = SlotsGame_BrisvaneDiamonds;
    type.Base<SlotsGame>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _lastSpinResult)
}

SlotsGame_BrisvaneDiamonds::SlotsGame_BrisvaneDiamonds(const Ref<ProtoSlotsGame>& proto)
    : SlotsGame(proto, {1, 1, 4, 2, 0, 4, 3, 2, 1, 5, 2, 0, 5, 3, 2}) {}

int32_t SlotsGame_BrisvaneDiamonds::CreditsResourceProtoID() const { return Resources::Vouchers; }
int32_t SlotsGame_BrisvaneDiamonds::PremiumResourceProtoID() const { return Resources::Diamonds; }

Ref<ProtoSlotsGame_BrisvaneDiamonds> SlotsGame_BrisvaneDiamonds::DiamondsProto() const {
    return Proto().Cast<ProtoSlotsGame_BrisvaneDiamonds>();
}

template<class T> static Ref<T> RollFirst(const auto& table, const auto& context) {
    for (const Ref<T>& entry : table.Roll(RandomTables::DefaultRollStrategyFactory::Singleton(), context)) return entry;
    throw InvalidOperationException("The table of spin results yields nothing");
}

std::vector<GeneratedLoot> SlotsGame_BrisvaneDiamonds::GameSpecificSpinLogic() {
    using namespace Proto;
    const auto proto = DiamondsProto();
    const Ref<MetaSimulation> sim = MetaSim();
    const auto result =
        RollFirst<BrisvaneDiamonds_SpinResultEntry>(*proto->SpinResultsTable, New<BrisvaneDiamonds_SpinContext>(sim));
    _lastSpinResult = {result->PreJackpotDiamonds, result->JackpotSymbolValueTotal, result->JackpotDiamonds,
                       result->TotalDiamonds};
    std::vector<GeneratedLoot> loot =
        RollLoot(*proto->PayoutTable, New<BrisvaneDiamonds_PayoutContext>(sim, result, GetPayoutMultiplier()));

    Reels& reels = ReelsBySymbolIndex();
    reels.clear();
    for (size_t symbol = 0; symbol < result->SymbolCounts.size(); ++symbol)
        reels.insert(reels.end(), static_cast<size_t>(result->SymbolCounts[symbol]), static_cast<int32_t>(symbol));
    ShuffleByKeys(*sim->Random(), reels);
    return loot;
}

JsonObject SlotsGame_BrisvaneDiamonds::BuildSpinResponse() const {
    const int32_t multiplier = GetPayoutMultiplier();
    const SerializableTableResult& last = _lastSpinResult;
    const Array<int32_t>& scatters = DiamondsProto()->ScatterPaySymbols;
    JsonArray contributing, events;
    for (int32_t i = 0; i < std::ssize(ReelsBySymbolIndex()); ++i)
        if (std::ranges::find(scatters, ReelsBySymbolIndex()[static_cast<size_t>(i)]) != scatters.end())
            contributing.Add(JsonArray{i / cRows, i % cRows});
    if (last.JackpotDiamonds > 0)
        events.Add(JsonObject{
            {"PossibleJackpotStrike", JsonArray{JsonObject{{"Level", GetJackpotLevel(last.JackpotDiamonds)},
                                                           {"SymbolTriggerWin", last.JackpotSymbolValueTotal},
                                                           {"BaseWinAmount", last.JackpotDiamonds}}}}});
    // If there is a jackpot, the client applies the multiplier to the scatter win (SlotsGameApiContract).
    const int32_t scatterWin = last.PreJackpotDiamonds * (last.JackpotDiamonds == 0 ? multiplier : 1);
    const int32_t totalWin = last.TotalDiamonds * multiplier;
    return {{"ReelIndex", JsonArray{57, 73, 156, 107, 107}}, // placeholders: the client has no strips for these reels
            {"ReelsBySymbolIndex", GroupByReel(ReelsBySymbolIndex())},
            {"PLW", JsonArray()},
            {"PossibleScatterPayWin",
             JsonArray{JsonObject{{"Chips", scatterWin}, {"ReelRowsContributing", std::move(contributing)}}}},
            {"ReelSpinEvents", std::move(events)},
            {"WinThresholds", WinThresholds(last.TotalDiamonds)},
            {"CurrentMultiplier", multiplier},
            {"TotalWin", totalWin},
            {"Common", Common({Delta(GetCostToPlay(), "Credits"), Delta(totalWin, "Premium")})}};
}

} // namespace Brackwen::Sim::Meta
