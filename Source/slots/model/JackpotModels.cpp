#include "slots/model/JackpotModels.h"

#include "slots/game/SlotGame.h"

namespace ZodaDerira2::ModelStrategies {

QZ_RECORD(WinEvent, FacebookID, AmountWon, TimeWon, ID)
QZ_RECORD(TierToPerJackPot, Balance, WinEvents)
QZ_RECORD(LevelToPerLevel, IncrementFraction, TierToPerJackpot)
QZ_RECORD(NTierJackpotInfo, TierToLineWager, TierToFullWager, LevelToPerLevel)
QZ_RECORD(PossibleGameCentricRelevant, Tier, LevelToBalanceSeen)
QZ_RECORD(JackpotStrike, Level, WinAmount)
QZ_RECORD(WinEventsData, FacebookID, AmountWon, TimeWon)
QZ_RECORD(JackpotData, Balance, WinEvents)
QZ_RECORD(PossibleWinData, Tier, WinAmount, BalanceAfter)
QZ_RECORD(GameCentricProgressiveWin, FacebookId, AmountWon, TimeWon, ID)
QZ_RECORD(GameCentricJackpotWinnersData, UTCTImeNow, TierToWinners)
QZ_RECORD(PossibleGameCentricJackpotInfoData, Tier, BalanceAfter)
QZ_RECORD(ProgressiveWon, JackpotWinAmount, PossibleLevel, PossibleWinLevel)
QZ_RECORD(ProgressiveWon2, Conventional)
QZ_RECORD(ProgressiveActive, PerReelRowNumbersContainingSymbols, OnWin2)
QZ_RECORD(ProgressiveInternal, Active)
QZ_REPLY(NTierProgressiveModelStrategy, AModelStrategy, ChargeInfoDTO, JackpotInfo, PossibleGameCentricRelevant,
         BetLevelsToProgressiveTiers, IncrementFraction, DecimalTiers, Decimals, TierThresholds)
QZ_REPLY(NTierProgressiveWinModelStrategy, AModelStrategy, PossibleJackpotStrike, Level, WinAmount)
QZ_REPLY(GameCentricProgressiveJackpotModelStrategy, AModelStrategy, TierToPerJackpot, TierToFullWager)
QZ_REPLY(GameCentricPossibleProgressiveWinModelStrategy, AModelStrategy, PossibleProgressive)
QZ_REPLY(GameCentricProgressiveWinnersModelStrategy, AModelStrategy, WinnersSince)
QZ_REPLY(PossibleGameCentricJackpotInfoModelStrategy, AModelStrategy, PossibleGameCentricContributionInfo)
QZ_REPLY(ProgressiveModelStrategy, AModelStrategy, Progressive)

static constexpr const char* cBalances = "GameCentricProgressiveBalances";

void NTierProgressiveModelStrategy::ProcessPreviousData(const Ref<AModelStrategy>& previous) {
    const auto before = previous.As<NTierProgressiveModelStrategy>();
    if (!before) return;
    const auto copyIfMissing = [&](auto... members) {
        ((this->*members ? void() : void(this->*members = (*before).*members)), ...);
    };
    using Self = NTierProgressiveModelStrategy;
    copyIfMissing(&Self::IncrementFraction, &Self::DecimalTiers, &Self::Decimals, &Self::TierThresholds,
                  &Self::ChargeInfoDTO, &Self::JackpotInfo);
}

void NTierProgressiveWinModelStrategy::ProcessData() {
    if (PossibleJackpotStrike.empty()) return;
    Level = PossibleJackpotStrike[0].Level;
    WinAmount = PossibleJackpotStrike[0].WinAmount;
    Game().Events->DispatchEvent("NTierJackpotWin", std::vector<int64_t>{Level, WinAmount});
}

void GameCentricProgressiveJackpotModelStrategy::ProcessData() {
    if (!TierToPerJackpot) return;
    Dictionary<int32_t, Decimal> balances;
    for (const auto& [tier, jackpot] : *TierToPerJackpot) balances.Add(tier, jackpot.Balance);
    Game().Values.Set(cBalances, balances);
}

void GameCentricPossibleProgressiveWinModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    for (const PossibleWinData& win : PossibleProgressive) {
        values.Set("ProgressiveWinAmount", static_cast<int64_t>(win.WinAmount));
        values.Set("ProgressiveWinLevel", 0);
        values.ModifyEntry<int32_t, Decimal>(cBalances, win.Tier, win.BalanceAfter);
    }
}

void GameCentricProgressiveWinnersModelStrategy::ProcessData() {
    if (WinnersSince) Game().Values.Set("GameCentricProgressiveWinners", WinnersSince->TierToWinners);
}

void PossibleGameCentricJackpotInfoModelStrategy::ProcessData() {
    WritableModel& values = Game().Values;
    for (const auto& info : PossibleGameCentricContributionInfo)
        values.ModifyEntry<int32_t, Decimal>(cBalances, info.Tier, info.BalanceAfter);
    values.Set("ProgressiveMinBet", int64_t{0});
}

} // namespace ZodaDerira2::ModelStrategies
