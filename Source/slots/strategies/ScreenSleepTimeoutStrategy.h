#pragma once
// Keeps the screen on while the player watches without touching it.
//
//     "call Screen WillSleepTimeOut false"               "true" or the end of the stage lets the screen sleep again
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
