#include "slots/wins/WinMultiplierAnimationStrategy.h"

#include "slots/wins/WinMultiplierMessages.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinMultiplierAnimationStrategy, AViewStrategy,
            (AnimationController, AnimationNames, WinMultiplierThresholds), (Init, Play))

Routine WinMultiplierAnimationStrategy::Init() {
    if (AnimationController) co_await AnimationController->Init();
}

Routine WinMultiplierAnimationStrategy::Play() {
    if (!AnimationController) co_return;
    const auto found = std::ranges::find(WinMultiplierThresholds, GetWinMultiplier(Values()));
    const auto place = static_cast<size_t>(found - WinMultiplierThresholds.begin());
    if (found == WinMultiplierThresholds.end() || place >= AnimationNames.size() || _shown == place) co_return;
    _shown = place;
    const auto controller = RefTo(AnimationController.Get()); // kept alive, because a script may destroy it
    co_await controller->Play({AnimationNames[place]});
}

} // namespace ZodaDerira2::Strategies
