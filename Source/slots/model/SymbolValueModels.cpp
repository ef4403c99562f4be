#include "slots/model/SymbolValueModels.h"

#include "slots/game/SlotGame.h"

namespace ZodaDerira2::ModelStrategies {

QZ_RECORD(QuorrixEndGameValues, WinBalanceTotal, ReelRowAndLevelWinBalancesOrDirectChips, ReturningToFreeSpin)
QZ_RECORD(QuorrixWinType, WinType, WinAmount)
QZ_RECORD(QuorrixSymbolValues, ReelPosition, PotentialBonusValue, PotentialChips, SymbolDimensions)
QZ_RECORD(QuorrixSymbolValueModelDTO, QuorrixSymbolValues)
void SymbolValueModelStrategy::Describe(DescriptionOf<SymbolValueModelStrategy>& type) {
    type.Base<AModelStrategy>();
    type.Constructor<>();
    type.Property("Balls", [](const Ref<SymbolValueModelStrategy>& self) { return self->Balls; });
    type.Property("quorrixSymbolValueModelData", &SymbolValueModelStrategy::BallsByPosition);
}
QZ_REPLY(QuorrixSymbolValueModelStrategy, SymbolValueModelStrategy, Entries)
QZ_REPLY(QuorrixEndGameSymbolValueModelStrategy, SymbolValueModelStrategy, OnEndWin)
QZ_REPLY(QuorrixRespinsStateModelStrategy, AModelStrategy, RespinsAhead, PossibleResetRespinCountTo)
QZ_REPLY(QuorrixSymbolLocksModelStrategy, AModelStrategy, WinTypes)

const QuorrixSymbolValues* SymbolValueModelStrategy::Find(int32_t reel, int32_t row) const {
    const auto found = std::ranges::find(Balls, std::vector{reel, row}, &QuorrixSymbolValues::ReelPosition);
    return found == Balls.end() ? nullptr : &*found;
}

QuorrixSymbolValueModelDTO SymbolValueModelStrategy::BallsByPosition() const {
    QuorrixSymbolValueModelDTO values;
    for (const auto& ball : Balls)
        values.QuorrixSymbolValues[Format("{0},{1}", ball.ReelPosition.at(0), ball.ReelPosition.at(1))] = ball;
    return values;
}

void SymbolValueModelStrategy::Add(const SymbolValueRows& rows) {
    QuorrixSymbolValues& value = Balls.emplace_back();
    const auto copyRow = [&](size_t row, auto& into) {
        if (row < rows.size() && !rows[row].empty()) into.assign(rows[row].begin(), rows[row].end());
    };
    copyRow(0, value.ReelPosition);
    copyRow(1, value.PotentialBonusValue);
    copyRow(2, value.PotentialChips);
    copyRow(3, value.SymbolDimensions);
}

void QuorrixSymbolValueModelStrategy::ProcessData() {
    Balls.clear();
    for (const SymbolValueRows& entry : Entries) Add(entry);
}

void QuorrixEndGameSymbolValueModelStrategy::ProcessData() {
    Balls.clear();
    if (OnEndWin.empty()) return;
    WritableModel& values = Game().Values;
    values.Set("TotalPayout", values.Get<int64_t>("TotalPayout") + static_cast<int64_t>(OnEndWin[0].WinBalanceTotal));
    for (const SymbolValueRows& entry : OnEndWin[0].ReelRowAndLevelWinBalancesOrDirectChips) {
        Add(entry);
        const auto& jackpot = Balls.back().PotentialBonusValue;
        if (jackpot.size() > 1)
            Game().Events->DispatchEvent("NTierJackpotWin", std::vector<int64_t>{jackpot[0], jackpot[1]});
    }
}

void QuorrixRespinsStateModelStrategy::ProcessData() {
    if (!PossibleResetRespinCountTo.empty()) RespinsAhead = PossibleResetRespinCountTo[0];
    if (RespinsAhead.value_or(0) != 0) Game().Values.Set("RespinsRemaining", *RespinsAhead);
}

} // namespace ZodaDerira2::ModelStrategies
