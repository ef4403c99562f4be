#pragma once
// The data that all replies have in common: the player's balances and their latest changes, the loyalty points, and the
// jackpots.
//
//     const auto common = game.Models.Get<CommonModelStrategy>();
//     common->Common->Balances->Credits;
#include "runtime/collections/Dictionary.h"
#include "runtime/numbers/Decimal.h"
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2 {

enum class DeltaCurrencyType : int32_t { Unknown, Credits, Experience, Loyalty, Premium, Consumable };
void Describe(DescriptionOf<DeltaCurrencyType>& type);

struct Delta {
    static void Describe(DescriptionOf<Delta>& type);
    Decimal Amount;
    DeltaCurrencyType CurrencyType = DeltaCurrencyType::Unknown;
    std::string Reason, MetaData;
};
struct Balances {
    static void Describe(DescriptionOf<Balances>& type);
    Decimal Credits, Experience, LevelIndexPoint;
    int32_t Level = 0;
    Decimal Loyalty, Premium;
    std::vector<Delta> Deltas;
};
struct LoyaltyAccumulator {
    static void Describe(DescriptionOf<LoyaltyAccumulator>& type);
    Decimal LoyaltyAwarded, PercentUntilNextLoyalty, NextLoyaltyAward;
    bool LoyaltyTimer = false;
    std::string LoyaltyCollectType;
};

struct SingleJackpot {
    static void Describe(DescriptionOf<SingleJackpot>& type);
    int32_t JackpotID = 0;
    int64_t MinFullWager = 0;
    bool Disabled = false;
};
struct MultiLevelJackpot {
    static void Describe(DescriptionOf<MultiLevelJackpot>& type);
    int32_t JackpotID = 0;
    int64_t MinFullWager = 0;
    bool Disabled = false;
    int32_t Level = 0;
};
struct GameCentricJackpot {
    static void Describe(DescriptionOf<GameCentricJackpot>& type);
    int64_t SelectedSingleJackpotBalanceForDisplay = 0, MinFullWager = 0;
    bool Disabled = false;
};
struct GameJackpotDescriptionMLP {
    static void Describe(DescriptionOf<GameJackpotDescriptionMLP>& type);
    int32_t Level = 0;
    int64_t Balance = 0;
};
struct GameCentricMultiLevelJackpot {
    static void Describe(DescriptionOf<GameCentricMultiLevelJackpot>& type);
    std::vector<Decimal> SelectedJackpotBalancesForDisplay; // one balance per level
    std::vector<GameJackpotDescriptionMLP> SelectedJackpotBalancesByLevel;
    int64_t MinFullWager = 0;
    bool Disabled = false;
};
struct GameJackpot {
    static void Describe(DescriptionOf<GameJackpot>& type);
    std::string GameId;
    bool Disabled = false;
    std::vector<SingleJackpot> CatIfSingle;
    std::vector<std::vector<MultiLevelJackpot>> CatsIfMLP;
    std::vector<GameCentricJackpot> CatsIfGC;
    std::vector<GameCentricMultiLevelJackpot> CatsIfGCMLP;
};
struct GameJackpotWinEvent {
    static void Describe(DescriptionOf<GameJackpotWinEvent>& type);
    std::string ToString() const; // for logs
    std::string FacebookId;       // identifies the winner
    Decimal AmountWon;
    std::string TimeWon;
};
struct GameJackpotIndex {
    static void Describe(DescriptionOf<GameJackpotIndex>& type);
    int64_t Balance = 0;
    std::vector<GameJackpotWinEvent> WinEvents;
};
struct JackpotInfo {
    static void Describe(DescriptionOf<JackpotInfo>& type);
    Decimal BoundHighPercent, BoundLowPercent, ClientChangeRate;
    bool Disabled = false;
    Dictionary<int32_t, GameJackpotIndex> JackpotIDToWinEvents;
    std::vector<GameJackpot> GameJackpots;
};

struct Common {
    static void Describe(DescriptionOf<Common>& type);
    std::optional<JackpotInfo> Jackpots3;
    bool IsLoyaltyAvailable = false;
    std::optional<ZodaDerira2::Balances> Balances;
    std::optional<ZodaDerira2::LoyaltyAccumulator> LoyaltyAccumulator;
};

namespace ModelStrategies {

class CommonModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<CommonModelStrategy>& type);
    std::optional<ZodaDerira2::Common> Common;
};
class CommonGutsModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<CommonGutsModelStrategy>& type);
};

} // namespace ModelStrategies
} // namespace ZodaDerira2
