#pragma once
// Keys that configurations of a strategy may have though nothing follows from them. Any other one that the strategy
// doesn't know is a fault in the log.
//
//     QZ_STRATEGY(SpinLamp, AViewStrategy, (Seconds), (Blink), "LampText", "LampColor")
#include "slots/strategies/AViewStrategy.h"

namespace ZodaDerira2 {

struct IgnoredKeys {
    static void Describe(DescriptionOf<IgnoredKeys>& type);
    Words names;
};

bool IsIgnored(const Type& strategy, std::string_view key);

} // namespace ZodaDerira2
