#include "slots/wins/WinCelebrationStrategies.h"

#include "slots/model/PlainModels.h"
#include "slots/model/WagerController.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinCelebrationStrategy, AWinCelebrationStrategy, (), (ForcePlay))
QZ_STRATEGY(WinCelebrationPossibleWinLevelStrategy, WinCelebrationStrategy, (), ())
QZ_STRATEGY(ZidorWinCelebrationStrategy, AWinCelebrationStrategy, (), ())

static constexpr const char* cAmountName = "ChipWinAmount";

WinCelebrationStrategy::WinCelebrationStrategy(Options options)
    : AWinCelebrationStrategy(options, "Prefabs/Celebration/ChipWin") {
    WinAmountTextName = cAmountName;
}

std::string WinCelebrationStrategy::LevelOf(const Decimal& ratio) const {
    return LevelByThresholds(ratio, Game().Service<WagerController>().GetTotalLines());
}

Routine WinCelebrationStrategy::ForcePlay(Words words) {
    const int64_t won = TryParse<int64_t>(Word(words, 0)).value_or(0);
    if (words.size() < 2 || won < 1) co_return;
    co_await Celebrate(won, words[1],
                       {.announcesStart = false, .announcesEnd = false, .hasOwnChips = true, .textDepth = -400});
}

WinCelebrationPossibleWinLevelStrategy::WinCelebrationPossibleWinLevelStrategy()
    : WinCelebrationStrategy({.hasOwnChips = true, .textDepth = 0, .amountName = cAmountName}) {}

std::string WinCelebrationPossibleWinLevelStrategy::LevelOf(const Decimal&) const {
    const auto levels = Model<PossibleWinLevelModelStrategy>();
    return levels && !levels->PossibleWinLevel.empty() ? levels->PossibleWinLevel[0] : std::string();
}

ZidorWinCelebrationStrategy::ZidorWinCelebrationStrategy()
    : AWinCelebrationStrategy({.announcesStart = false, .hasDoobers = false, .pulses = false},
                              "Prefabs/Effects/DiamondExplosion/DiamondWin") {
    _levels[3].textPath = "Prefabs/Effects/DiamondExplosion/DiamondWinEPIC";
    EnableMusicFading = false;
}

std::string ZidorWinCelebrationStrategy::LevelOf(const Decimal& ratio) const {
    const auto& wagers = Game().Service<WagerController>();
    const int64_t lines = wagers.GetTotalLines();
    return LevelByThresholds(ratio, lines > 0 ? lines : wagers.GetCurrentWagerPerLine());
}

CelebrationLevel ZidorWinCelebrationStrategy::FindLevel(const std::string& level) const {
    const bool isBig = level == "BIG";
    CelebrationLevel result = AWinCelebrationStrategy::FindLevel(isBig ? "HUGE" : level);
    result.textBundle.clear(); // all text templates are in BundleName
    if (isBig) {
        result.textScale = {1, 1, 1};
        result.chips = {};
    }
    return result;
}

} // namespace ZodaDerira2::Strategies
