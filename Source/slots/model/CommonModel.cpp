#include "slots/model/CommonModel.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(DeltaCurrencyType, Unknown, Credits, Experience, Loyalty, Premium, Consumable)
QZ_RECORD(Delta, Amount, CurrencyType, Reason, MetaData)
QZ_RECORD(Balances, Credits, Experience, LevelIndexPoint, Level, Loyalty, Premium, Deltas)
QZ_RECORD(LoyaltyAccumulator, LoyaltyAwarded, PercentUntilNextLoyalty, NextLoyaltyAward, LoyaltyTimer,
          LoyaltyCollectType)
QZ_RECORD(SingleJackpot, JackpotID, MinFullWager, Disabled)
QZ_RECORD(MultiLevelJackpot, JackpotID, MinFullWager, Disabled, Level)
QZ_RECORD(GameCentricJackpot, SelectedSingleJackpotBalanceForDisplay, MinFullWager, Disabled)
QZ_RECORD(GameJackpotDescriptionMLP, Level, Balance)
QZ_RECORD(GameCentricMultiLevelJackpot, SelectedJackpotBalancesForDisplay, SelectedJackpotBalancesByLevel, MinFullWager,
          Disabled)
QZ_RECORD(GameJackpot, GameId, Disabled, CatIfSingle, CatsIfMLP, CatsIfGC, CatsIfGCMLP)
QZ_RECORD(GameJackpotWinEvent, FacebookId, AmountWon, TimeWon)
QZ_RECORD(GameJackpotIndex, Balance, WinEvents)
QZ_RECORD(JackpotInfo, BoundHighPercent, BoundLowPercent, ClientChangeRate, Disabled, JackpotIDToWinEvents,
          GameJackpots)
QZ_RECORD(Common, Jackpots3, IsLoyaltyAvailable, Balances, LoyaltyAccumulator)

std::string GameJackpotWinEvent::ToString() const {
    return Format("[GameJackpotWinEvent: FacebookId={0}, AmountWon={1}, TimeWon={2}]", FacebookId, AmountWon, TimeWon);
}

namespace ModelStrategies {

QZ_REPLY(CommonModelStrategy, AModelStrategy, Common)
QZ_REPLY(CommonGutsModelStrategy, AModelStrategy)

} // namespace ModelStrategies
} // namespace ZodaDerira2
