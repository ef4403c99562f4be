#include "slots/strategies/IgnoringStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(IgnoringStrategy, AViewStrategy, (IgnoredSubStrategyNames),
            (SetIgnoredSubStrategies, RemoveIgnoredSubStrategies, ClearIgnoredSubStrategies))

void IgnoringStrategy::RemoveIgnoredSubStrategies(const Words& names) {
    std::erase_if(IgnoredSubStrategyNames, [&](const auto& n) { return std::ranges::find(names, n) != names.end(); });
}

} // namespace ZodaDerira2::Strategies
