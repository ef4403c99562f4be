#include "slots/strategies/ScreenSleepTimeoutStrategy.h"

#include "engine/ui/Screen.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ScreenSleepTimeoutStrategy, AViewStrategy, (), (WillSleepTimeOut))

void ScreenSleepTimeoutStrategy::WillSleepTimeOut(const Words& words) {
    if (!words.empty()) KeepAwake(EqualsIgnoringCase(words[0], "false"));
}

void ScreenSleepTimeoutStrategy::KeepAwake(bool isAwake) const {
    if (Screen* screen = Screen::Find(Owner())) screen->StaysAwake = isAwake;
}

} // namespace ZodaDerira2::Strategies
