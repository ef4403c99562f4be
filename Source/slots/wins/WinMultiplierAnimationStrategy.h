#pragma once
// Plays an animation that depends on the current win multiplier (the value "WinMultiplier").
//
//     "Times": {"Type": "WinMultiplierAnimationStrategy", "Strategies": {"AnimationController": "Lamps"},
//               "MetaData": {"WinMultiplierThresholds": [2, 3, 5], "AnimationNames": ["Two", "Three", "Five"]}}
//     "wait Times Init", …, "wait Times Play"               plays "Five" if the multiplier is 5
//
// Does nothing if the multiplier has no animation, or if that animation is also the one that was played last.
#include "slots/animation/AnimationControllerStrategy.h"

namespace ZodaDerira2::Strategies {

class WinMultiplierAnimationStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<WinMultiplierAnimationStrategy>& type);
    Routine Init();
    Routine Play();

private:
    Handle<AnimationControllerStrategy> AnimationController;
    Words AnimationNames;
    std::vector<int32_t> WinMultiplierThresholds;
    std::optional<size_t> _shown; // the index of the animation that was played last
};

} // namespace ZodaDerira2::Strategies
