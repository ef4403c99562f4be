#pragma once
// The kinds of celebrations: see AWinCelebrationStrategy.h for what they have in common.
#include "slots/wins/AWinCelebrationStrategy.h"

namespace ZodaDerira2::Strategies {

// The level depends on the thresholds that the host has sent.
class WinCelebrationStrategy : public AWinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<WinCelebrationStrategy>& type);
    WinCelebrationStrategy() : WinCelebrationStrategy(Form()) {}
    Routine ForcePlay(Words words); // "wait Celebrate ForcePlay 5000 EPIC"

protected:
    explicit WinCelebrationStrategy(Form form);
    std::string LevelOf(const Decimal& ratio) const override;
};

// The level is the first one in the spin's PossibleWinLevelModelStrategy. There are no thresholds.
class WinCelebrationPossibleWinLevelStrategy final : public WinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<WinCelebrationPossibleWinLevelStrategy>& type);
    WinCelebrationPossibleWinLevelStrategy();

protected:
    std::string LevelOf(const Decimal& ratio) const override;
};

// For machines in the bingo game. They show no flying chips, because the bingo game does that.
class ZidorWinCelebrationStrategy final : public AWinCelebrationStrategy {
public:
    static void Describe(DescriptionOf<ZidorWinCelebrationStrategy>& type);
    ZidorWinCelebrationStrategy();

protected:
    std::string LevelOf(const Decimal& ratio) const override;
    CelebrationLevel Look(const std::string& level) const override;
};

} // namespace ZodaDerira2::Strategies
