#pragma once
// Keeps the player's screen on while they only watch.
//
//     "call Screen WillSleepTimeOut false"               until "true", or the end of the stage
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2::Strategies {

class ScreenSleepTimeoutStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ScreenSleepTimeoutStrategy>& type);
    void Destroyed() override { KeepAwake(false); }

private:
    void WillSleepTimeOut(const Words& words);
    void KeepAwake(bool isAwake) const;
};

} // namespace ZodaDerira2::Strategies
