#include "slots/wins/WinMultiplierAnimationStrategy.h"

#include "slots/stages/Sequence.h"
#include "slots/wins/WinMultiplierMessages.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinMultiplierAnimationStrategy, AViewStrategy,
            (AnimationController, AnimationNames, WinMultiplierThresholds), (Init, Play))

Routine WinMultiplierAnimationStrategy::Call(std::string method, Words words) {
    if (!AnimationController) co_return;
    const Method* called = AnimationController->GetType().FindMethod(method);
    if (!called) throw InvalidOperationException(AnimationController->Owner().Name + " can't " + method + ".");
    if (const auto routine = CallStep(*AnimationController, *called, words)) co_await routine->Take();
}

Routine WinMultiplierAnimationStrategy::Play() {
    if (!AnimationController) co_return;
    const auto found = std::ranges::find(WinMultiplierThresholds, TakeWinMultiplier(Values()));
    const auto place = static_cast<size_t>(found - WinMultiplierThresholds.begin());
    if (found == WinMultiplierThresholds.end() || place >= AnimationNames.size() || _shown == place) co_return;
    _shown = place;
    co_await Call("Play", {AnimationNames[place]});
}

} // namespace ZodaDerira2::Strategies
