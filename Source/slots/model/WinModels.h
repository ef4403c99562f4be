#pragma once
// Models for the wins of a spin: on paylines, on ways, and with scatter symbols. Unless stated otherwise, each model
// adds its chips to the value "TotalPayout". Every spin request resets that value to 0.
//
//     const auto lines = game.Models.Get<PaylineModelStrategy>();      // lines->PLW: line, chips, positions; line, …
//     for (const auto& win : game.Models.Get<WaysModelStrategy>()->ProcessedWays) …
#include "slots/model/AModelStrategy.h"

namespace ZodaDerira2::ModelStrategies {

struct SingleWaysModelStrategy {
    static void Describe(DescriptionOf<SingleWaysModelStrategy>& type);
    std::vector<std::vector<int32_t>> ReelRowsContributing; // list of [reel, row]
    int64_t Chips = 0;
};
using SingleScatterPayModelStrategy = SingleWaysModelStrategy;

// For each win, a list of entries that are either [chips] or [reel, row].
using WinGroups = std::vector<std::vector<std::vector<int64_t>>>;

class PaylineModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<PaylineModelStrategy>& type);
    void ProcessData() override;
    std::vector<int64_t> PLW; // three numbers per winning line: the line, its chips, and its positions as a bit mask
};
class ZanbaraPaylineModelStrategy final : public PaylineModelStrategy { // adds nothing to "TotalPayout"
public:
    static void Describe(DescriptionOf<ZanbaraPaylineModelStrategy>& type);
    void ProcessData() override {}
};
// The amount that the paylines would have paid without the boosted bet.
class BoostedPaylinesModelStrategy final : public AModelStrategy {
public:
    static void Describe(DescriptionOf<BoostedPaylinesModelStrategy>& type);
    void ProcessData() override; // only sets the value "UnboostedPayout"
    std::vector<int64_t> UnboostedPLW;
};

class WaysModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<WaysModelStrategy>& type);
    void ProcessData() override;
    WinGroups Ways;
    std::vector<SingleWaysModelStrategy> ProcessedWays;
};
class ZanbaraWaysModelStrategy final : public WaysModelStrategy { // adds nothing to "TotalPayout"
public:
    static void Describe(DescriptionOf<ZanbaraWaysModelStrategy>& type);
    void ProcessData() override;
    std::vector<int64_t> PLW; // for each win: its chips, the number of reels, and the row on each reel
};

class ScatterPayModelStrategy : public AModelStrategy {
public:
    static void Describe(DescriptionOf<ScatterPayModelStrategy>& type);
    void ProcessData() override;
    WinGroups Scatter;
    std::vector<SingleScatterPayModelStrategy> ProcessedScatter;
};
class ZanbaraScatterPayModelStrategy final : public ScatterPayModelStrategy { // for replies with a single win
public:
    static void Describe(DescriptionOf<ZanbaraScatterPayModelStrategy>& type);
    bool IsClearedByReplies() const override { return true; }
    void ProcessData() override;
    std::vector<std::vector<int32_t>> ReelRowsContributing;
    int64_t Chips = 0;
};

} // namespace ZodaDerira2::ModelStrategies
