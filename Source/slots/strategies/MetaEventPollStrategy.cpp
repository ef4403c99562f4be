#include "slots/strategies/MetaEventPollStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AMetaEventPollSubStrategy, AViewStrategy, (), ())
QZ_STRATEGY(MetaEventPollStrategy, AViewStrategy, (SubStrategies), (Init, Poll))

Routine MetaEventPollStrategy::Poll() {
    _isStateToChange = false;
    for (const auto& other : SubStrategies)
        if (other) other->PollingStarted();
    while (true) {
        bool hasPlayed = false;
        for (const auto& each : std::vector(SubStrategies)) {
            const auto other = RefTo(each.Get()); // kept alive: a script may destroy the strategy during the wait
            if (!other || !other->HasEvent()) continue;
            co_await other->ProcessEvent();
            hasPlayed = true;
        }
        if (_isStateToChange && !hasPlayed) break;
        co_await NextFrame();
    }
    for (const auto& other : SubStrategies)
        if (other) other->PollingEnded();
}

} // namespace ZodaDerira2::Strategies
