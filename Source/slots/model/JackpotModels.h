#pragma once
// Models for progressive jackpots: their balances, the jackpots won by a spin, and previous winners.
//     the value "GameCentricProgressiveBalances"    tier → balance
//     the event "NTierJackpotWin"                   the level and the chips, as a std::vector<int64_t>
#include "runtime/collections/Dictionary.h"
#include "runtime/time/DateTime.h"
#include "slots/model/BetModels.h"

namespace ZodaDerira2::ModelStrategies {

struct WinEvent {
    static void Describe(DescriptionOf<WinEvent>& type);
    std::string FacebookID; // identifies the winner
    Decimal AmountWon;
    DateTime TimeWon;
    std::string ID;
};
struct TierToPerJackPot {
    static void Describe(DescriptionOf<TierToPerJackPot>& type);
    Decimal Balance;
    std::vector<WinEvent> WinEvents;
};
struct LevelToPerLevel {
    static void Describe(DescriptionOf<LevelToPerLevel>& type);
    Decimal IncrementFraction;
    Dictionary<int32_t, TierToPerJackPot> TierToPerJackpot;
};
struct NTierJackpotInfo {
    static void Describe(DescriptionOf<NTierJackpotInfo>& type);
    Dictionary<int32_t, int64_t> TierToLineWager, TierToFullWager;
    Dictionary<int32_t, ModelStrategies::LevelToPerLevel> LevelToPerLevel;
};
struct PossibleGameCentricRelevant {
    static void Describe(DescriptionOf<PossibleGameCentricRelevant>& type);
    int32_t Tier = 0;
    Dictionary<int32_t, Decimal> LevelToBalanceSeen;
};
// Optional members that a reply omits keep their previous values, because the host sends them only once.
class NTierProgressiveModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<NTierProgressiveModelStrategy>& type);
    void ProcessPreviousData(const Ref<AModelStrategy>& previous) override;

    std::optional<ModelStrategies::ChargeInfoDTO> ChargeInfoDTO;
    std::optional<NTierJackpotInfo> JackpotInfo;
    std::vector<ModelStrategies::PossibleGameCentricRelevant> PossibleGameCentricRelevant;
    std::vector<std::vector<int32_t>> BetLevelsToProgressiveTiers;
    std::optional<std::vector<Decimal>> IncrementFraction, Decimals;
    std::optional<std::vector<std::vector<Decimal>>> DecimalTiers;
    std::optional<std::vector<int32_t>> TierThresholds;
};

struct JackpotStrike {
    static void Describe(DescriptionOf<JackpotStrike>& type);
    int32_t Level = 0;
    int64_t WinAmount = 0;
};
class NTierProgressiveWinModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<NTierProgressiveWinModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override; // sends "NTierJackpotWin" for the first jackpot
    std::vector<JackpotStrike> PossibleJackpotStrike;
    int32_t Level = 0; // the first jackpot's level, or 0 after a spin without a jackpot
    int64_t WinAmount = 0;
};

struct WinEventsData {
    static void Describe(DescriptionOf<WinEventsData>& type);
    std::string FacebookID;
    Decimal AmountWon;
    std::string TimeWon;
};
struct JackpotData {
    static void Describe(DescriptionOf<JackpotData>& type);
    Decimal Balance;
    std::vector<WinEventsData> WinEvents;
};
class GameCentricProgressiveJackpotModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<GameCentricProgressiveJackpotModelStrategy>& type);
    void ProcessData() override;
    std::optional<Dictionary<int32_t, JackpotData>> TierToPerJackpot;
    Dictionary<int32_t, int64_t> TierToFullWager;
};

struct PossibleWinData {
    static void Describe(DescriptionOf<PossibleWinData>& type);
    int32_t Tier = 0;
    Decimal WinAmount, BalanceAfter;
};
class GameCentricPossibleProgressiveWinModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<GameCentricPossibleProgressiveWinModelStrategy>& type);
    bool IsReadFromLastPath() const override { return true; }
    void ProcessData() override; // sets the values "ProgressiveWinAmount" and "ProgressiveWinLevel"
    std::vector<PossibleWinData> PossibleProgressive;
};

struct GameCentricProgressiveWin {
    static void Describe(DescriptionOf<GameCentricProgressiveWin>& type);
    std::string FacebookId;
    Decimal AmountWon;
    std::string TimeWon, ID;
};
struct GameCentricJackpotWinnersData {
    static void Describe(DescriptionOf<GameCentricJackpotWinnersData>& type);
    std::string UTCTImeNow;
    Dictionary<int32_t, std::vector<GameCentricProgressiveWin>> TierToWinners;
};
class GameCentricProgressiveWinnersModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<GameCentricProgressiveWinnersModelStrategy>& type);
    void ProcessData() override; // sets the value "GameCentricProgressiveWinners"
    std::optional<GameCentricJackpotWinnersData> WinnersSince;
};

struct PossibleGameCentricJackpotInfoData {
    static void Describe(DescriptionOf<PossibleGameCentricJackpotInfoData>& type);
    int32_t Tier = 0;
    Decimal BalanceAfter;
};
class PossibleGameCentricJackpotInfoModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<PossibleGameCentricJackpotInfoModelStrategy>& type);
    void ProcessData() override; // sets the value "ProgressiveMinBet"
    std::vector<PossibleGameCentricJackpotInfoData> PossibleGameCentricContributionInfo;
};

struct ProgressiveWon {
    static void Describe(DescriptionOf<ProgressiveWon>& type);
    std::optional<int64_t> JackpotWinAmount;
    std::vector<int32_t> PossibleLevel, PossibleWinLevel;
};
struct ProgressiveWon2 {
    static void Describe(DescriptionOf<ProgressiveWon2>& type);
    std::vector<ProgressiveWon> Conventional;
};
struct ProgressiveActive {
    static void Describe(DescriptionOf<ProgressiveActive>& type);
    std::vector<std::vector<int32_t>> PerReelRowNumbersContainingSymbols;
    std::vector<ProgressiveWon2> OnWin2;
};
struct ProgressiveInternal {
    static void Describe(DescriptionOf<ProgressiveInternal>& type);
    std::vector<ProgressiveActive> Active;
};
class ProgressiveModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ProgressiveModelStrategy>& type);
    std::vector<ProgressiveInternal> Progressive;
};

} // namespace ZodaDerira2::ModelStrategies
