#pragma once
// Models for spins: the symbols on which the reels stop, the names of the symbols, and the valid wagers.
//
//     const auto spin = game.Models.Get<SpinModelStrategy>();
//     for (const auto& column : spin->ReelsBySymbolIndex) …             // a reel's visible symbols, from top to bottom
//     const WinLevel level = GetEntryForWin(thresholds, won, lines);    // 1, "SMALL" …
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2::ModelStrategies {

using SymbolColumns = std::vector<std::vector<int32_t>>; // for each reel, indexes into the list of symbol names

class SpinModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<SpinModelStrategy>& type);
    void ProcessData() override; // sets the value "TotalPayout", or reads it if the reply has no payout

    std::vector<int32_t> ReelIndex;
    SymbolColumns ReelsBySymbolIndex; // the symbols on which the reels stop
    SymbolColumns SpinResultPaddingBefore, SpinResultPaddingAfter;
    SymbolColumns FinalReelsBySymbolIndex;
    std::optional<int64_t> TotalPayout;
};

// The model for machines in which every cell spins as its own reel. Splits the reply's columns into one column per
// cell, row by row.
class IndependentReelsSpinModelStrategy final : public SpinModelStrategy {
public:
    static void Describe(DescriptionOf<IndependentReelsSpinModelStrategy>& type);
    void ProcessData() override;
};

class RecoveryReelsModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<RecoveryReelsModelStrategy>& type);
    SymbolColumns RecoveryReelsBySymbolIndex, RecoverySpinResultPaddingBefore, RecoverySpinResultPaddingAfter;
};

struct WinThreshold {
    static void Describe(DescriptionOf<WinThreshold>& type);
    std::string Level;
    int64_t Max = 0; // the level's upper limit, multiplied by the number of lines
};
struct CelebrationThreshHolds {
    static void Describe(DescriptionOf<CelebrationThreshHolds>& type);
    std::vector<WinThreshold> Entries;
};

struct WinLevel {
    int32_t number; // counted from 1
    WinThreshold entry;
};
// Returns the level with the lowest limit above the win, or the first level if the win exceeds all limits. If there are
// no thresholds, the levels are "SMALL", "MEDIUM", "HUGE" and "EPIC".
WinLevel GetEntryForWin(const CelebrationThreshHolds& thresholds, int64_t winAmount, int32_t totalLines);

struct BoostWagerTier {
    static void Describe(DescriptionOf<BoostWagerTier>& type);
    int64_t ValidFullWager = 0;
    int32_t BoostTier = 0;
};
struct PerGameBetBoostTierInfo {
    static void Describe(DescriptionOf<PerGameBetBoostTierInfo>& type);
    std::vector<BoostWagerTier> ValidFullWagerPerBoostTiers;
    bool UseFullWagerRequest = false; // spin requests contain the full wager
    std::string Variant;
};

class SpinMetaDataModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<SpinMetaDataModelStrategy>& type);
    void ProcessData() override;

    std::vector<std::string> SymbolsAtIndexPosition; // names of the symbols
    std::optional<CelebrationThreshHolds> WinCelebrationThresholds;
    std::vector<int64_t> ValidPaylineWagers;
    std::vector<std::vector<int64_t>> ValidFullWagersAndBoostTiers;
    std::optional<PerGameBetBoostTierInfo> perGameBetBoostTierInfoDTO;
};

} // namespace ZodaDerira2::ModelStrategies
