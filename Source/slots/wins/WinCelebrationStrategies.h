#pragma once
// The kinds of win celebrations. AWinCelebrationStrategy.h describes what they have in common.
#include "slots/wins/AWinCelebrationStrategy.h"

namespace ZodaDerira2::Strategies {

// Determines the level of a win by the thresholds that the host has sent.
class WinCelebrationStrategy : public AWinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<WinCelebrationStrategy>& type);
    WinCelebrationStrategy() : WinCelebrationStrategy(Options()) {}
    Routine ForcePlay(Words words); // "wait Celebrate ForcePlay 5000 EPIC"

protected:
    explicit WinCelebrationStrategy(Options options);
    std::string LevelOf(const Decimal& ratio) const override;
};

// Uses the first level in the spin's PossibleWinLevelModelStrategy. The thresholds are ignored.
class WinCelebrationPossibleWinLevelStrategy final : public WinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<WinCelebrationPossibleWinLevelStrategy>& type);
    WinCelebrationPossibleWinLevelStrategy();

protected:
    std::string LevelOf(const Decimal& ratio) const override;
};

// Celebrates wins on machines in the bingo game. This class shows no flying chips, because the bingo game does.
class ZidorWinCelebrationStrategy final : public AWinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<ZidorWinCelebrationStrategy>& type);
    ZidorWinCelebrationStrategy();

protected:
    std::string LevelOf(const Decimal& ratio) const override;
    CelebrationLevel FindLevel(const std::string& level) const override;
};

} // namespace ZodaDerira2::Strategies
