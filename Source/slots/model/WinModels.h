#pragma once
// The models of what a spin has won: on lines, on ways, and by scattered symbols. Each adds its chips to "TotalPayout",
// which is set to 0 when a spin is requested.
//
//     const auto lines = game.Models.Get<PaylineModelStrategy>();      // lines->PLW: line, chips, positions; line, …
//     for (const auto& win : game.Models.Get<WaysModelStrategy>()->ProcessedWays) …
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2::ModelStrategies {

struct SingleWaysModelStrategy {
    static void Describe(DescriptionOf<SingleWaysModelStrategy>& type);
    std::vector<std::vector<int32_t>> ReelRowsContributing; // reel and row
    int64_t Chips = 0;
};
using SingleScatterPayModelStrategy = SingleWaysModelStrategy;

// For each win, a list of rows: [chips] or [reel, row].
using WinGroups = std::vector<std::vector<std::vector<int64_t>>>;

class PaylineModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<PaylineModelStrategy>& type);
    void ProcessData() override;
    std::vector<int64_t> PLW; // three numbers for each line that wins: the line, its chips, its positions as bits
};
class ZanbaraPaylineModelStrategy final : public PaylineModelStrategy { // adds nothing to the total
public:
    static void Describe(DescriptionOf<ZanbaraPaylineModelStrategy>& type);
    void ProcessData() override {}
};
// The win that the lines would have paid without a boosted bet.
class BoostedPaylinesModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<BoostedPaylinesModelStrategy>& type);
    void ProcessData() override; // sets the value "UnboostedPayout"
    std::vector<int64_t> UnboostedPLW;
};

class WaysModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<WaysModelStrategy>& type);
    void ProcessData() override;
    WinGroups Ways;
    std::vector<SingleWaysModelStrategy> ProcessedWays;
};
class ZanbaraWaysModelStrategy final : public WaysModelStrategy { // adds nothing to the total
public:
    static void Describe(DescriptionOf<ZanbaraWaysModelStrategy>& type);
    void ProcessData() override;
    std::vector<int64_t> PLW; // for each win: its chips, a number of reels, and its row on each of these reels
};

class ScatterPayModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ScatterPayModelStrategy>& type);
    void ProcessData() override;
    WinGroups Scatter;
    std::vector<SingleScatterPayModelStrategy> ProcessedScatter;
};
class ZanbaraScatterPayModelStrategy final : public ScatterPayModelStrategy { // the reply names a single win
public:
    static void Describe(DescriptionOf<ZanbaraScatterPayModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<std::vector<int32_t>> ReelRowsContributing;
    int64_t Chips = 0;
};

} // namespace ZodaDerira2::ModelStrategies
