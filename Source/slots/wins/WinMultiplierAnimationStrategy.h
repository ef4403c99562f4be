#pragma once
// Plays an animation when the wins are multiplied by another number: what is under "WinMultiplier".
//
//     "Times": {"Type": "WinMultiplierAnimationStrategy", "Strategies": {"AnimationController": "Lamps"},
//               "MetaData": {"WinMultiplierThresholds": [2, 3, 5], "AnimationNames": ["Two", "Three", "Five"]}}
//     "wait Times Init", …, "wait Times Play"               "wait Lamps Play Three", unless that shows already
//
// If a number has no animation, the last one stays.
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
    std::optional<size_t> _shown; // its index in the list
};

} // namespace ZodaDerira2::Strategies
