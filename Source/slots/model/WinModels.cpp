#include "slots/model/WinModels.h"

#include "slots/game/SlotGame.h"

namespace ZodaDerira2::ModelStrategies {

QZ_REPLY(PaylineModelStrategy, AModelStrategy, PLW)
QZ_REPLY(ZanbaraPaylineModelStrategy, PaylineModelStrategy)
QZ_REPLY(BoostedPaylinesModelStrategy, AModelStrategy, UnboostedPLW)
QZ_RECORD(SingleWaysModelStrategy, ReelRowsContributing, Chips)
QZ_REPLY_AND(WaysModelStrategy, AModelStrategy, (Ways), (ProcessedWays))
QZ_REPLY(ZanbaraWaysModelStrategy, WaysModelStrategy, PLW)
QZ_REPLY_AND(ScatterPayModelStrategy, AModelStrategy, (Scatter), (ProcessedScatter))
QZ_REPLY(ZanbaraScatterPayModelStrategy, ScatterPayModelStrategy, ReelRowsContributing, Chips)

static int64_t ChipsOf(const std::vector<int64_t>& lines) {
    int64_t chips = 0;
    for (size_t i = 1; i < lines.size(); i += 3) chips += lines[i];
    return chips;
}

static void AddToTotal(SlotGame& game, int64_t chips) {
    game.Values.Set("TotalPayout", game.Values.Get<int64_t>("TotalPayout") + chips);
}

static std::vector<SingleWaysModelStrategy> WinsOf(const WinGroups& groups, bool skipsDuplicates) {
    std::vector<SingleWaysModelStrategy> wins;
    for (const auto& group : groups) {
        SingleWaysModelStrategy& win = wins.emplace_back();
        for (const auto& row : group) {
            if (row.size() == 1) win.Chips += row[0];
            if (row.size() < 2) continue;
            std::vector<int32_t> position;
            for (const int64_t part : row) position.push_back(static_cast<int32_t>(part));
            auto& positions = win.ReelRowsContributing;
            if (!skipsDuplicates || std::ranges::find(positions, position) == positions.end())
                positions.push_back(position);
        }
    }
    return wins;
}

static int64_t ChipsOf(const std::vector<SingleWaysModelStrategy>& wins) {
    int64_t chips = 0;
    for (const auto& win : wins) chips += win.Chips;
    return chips;
}

void PaylineModelStrategy::ProcessData() { AddToTotal(Game(), ChipsOf(PLW)); }
void BoostedPaylinesModelStrategy::ProcessData() { Game().Values.Set("UnboostedPayout", ChipsOf(UnboostedPLW)); }

void WaysModelStrategy::ProcessData() {
    ProcessedWays = WinsOf(Ways, true);
    AddToTotal(Game(), ChipsOf(ProcessedWays));
}

void ZanbaraWaysModelStrategy::ProcessData() {
    ProcessedWays = WinsOf(Ways, false);
    if (!Ways.empty()) return;
    for (size_t at = 0; at + 1 < PLW.size();) {
        SingleWaysModelStrategy& win = ProcessedWays.emplace_back();
        win.Chips = PLW[at];
        const auto reels = static_cast<int32_t>(PLW[at + 1]);
        at += 2;
        for (int32_t reel = 0; reel < reels; ++reel, ++at)
            win.ReelRowsContributing.push_back({reel, static_cast<int32_t>(PLW.at(at))});
    }
}

void ScatterPayModelStrategy::ProcessData() {
    ProcessedScatter = WinsOf(Scatter, true);
    AddToTotal(Game(), ChipsOf(ProcessedScatter));
}

void ZanbaraScatterPayModelStrategy::ProcessData() {
    ProcessedScatter = {{ReelRowsContributing, Chips}};
    AddToTotal(Game(), Chips);
}

} // namespace ZodaDerira2::ModelStrategies
