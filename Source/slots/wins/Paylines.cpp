#include "slots/wins/Paylines.h"

#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/stages/StageController.h"

namespace ZodaDerira2 {

std::vector<ReelRow> PlacesOf(const ModelStrategies::SingleWaysModelStrategy& win) {
    std::vector<ReelRow> places;
    for (const auto& place : win.ReelRowsContributing)
        if (place.size() == 2) places.push_back({place[0], place[1]});
    return places;
}

std::vector<PaylineWin> WinsOf(const ModelStrategies::PaylineModelStrategy& model) {
    std::vector<PaylineWin> wins;
    for (size_t i = 0; i + 2 < model.PLW.size(); i += 3)
        wins.push_back({model.PLW[i], model.PLW[i + 1], static_cast<uint32_t>(model.PLW[i + 2])});
    return wins;
}

Paylines::Paylines(SlotGame& game) {
    const auto* metaData = game.Service<StageController>().CurrentMetaData();
    if (metaData && metaData->Paylines) _lines = metaData->Paylines->PaylineList();
}

Paylines::Paylines(SlotGame& game, const Strategies::MultiSlotsReelSetUtilityStrategy& playfields) {
    const std::vector<std::vector<int32_t>> shared = Paylines(game)._lines;
    const auto& containers = playfields.PaylineContainerUtility;
    for (int32_t playfield = 0; playfield < playfields.TotalReelSets(); ++playfield) {
        const auto at = static_cast<size_t>(playfield);
        const bool isThere = at < containers.size() && containers[at];
        for (const auto& line : isThere ? containers[at]->PaylineList : shared) {
            _lines.push_back(line);
            _firstReels.push_back(playfield * playfields.TotalReelsPerReelSet());
        }
    }
}

const std::vector<int32_t>* Paylines::RowsOf(int64_t line) const {
    return line >= 0 && line < std::ssize(_lines) ? &_lines[static_cast<size_t>(line)] : nullptr;
}

std::vector<ReelRow> Paylines::PlacesOf(const PaylineWin& win) const {
    std::vector<ReelRow> places;
    const auto* rows = RowsOf(win.line);
    if (!rows) return places;
    const int32_t first = _firstReels.empty() ? 0 : _firstReels[static_cast<size_t>(win.line)];
    for (size_t reel = 0; reel < std::min<size_t>(rows->size(), 32); ++reel)
        if (win.reels >> reel & 1) places.push_back({first + static_cast<int32_t>(reel), (*rows)[reel]});
    return places;
}

} // namespace ZodaDerira2
