#pragma once
// Shows the additional free spins won by a boosted bet: the number on the spin button counts up from the number of free
// spins that an unboosted bet would have won.
//
//     "CountUp": {"Type": "FreeSpinRollUpStrategy", "Strategies": {"SpinButton": "Button", "BetTierWritableModel": "WonTier"},
//                 "Tags": {"PowerBoost": "Bronze", "SuperBoost": "Silver", "MegaBoost": "Gold"}}
//     "wait CountUp SwapIcon", "wait CountUp Doober"      shows the tier's icon, then flies its emblem to the reels
//     "wait CountUp Increment"
//
//     "Played": {"Type": "FreeSpinCounterStrategy"}
//     "wait Played ResetProcessedFreeSpins", …, "wait Played IncrementProcessedFreeSpins"   counts "FreeSpinsProcessed"
#include "slots/bonus/boost/BetTierHelpers.h"
#include "slots/controls/spin/SpinButtonStrategy.h"

namespace ZodaDerira2::Strategies {

class FreeSpinRollUpStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinRollUpStrategy>& type);

private:
    Routine Increment();
    Routine SwapIcon();
    Routine Doober();

    Handle<BetTierWritableModelHelper> BetTierWritableModel;
    Handle<SpinButtonStrategy> SpinButton;
    float Duration = 2; // total duration of the count in seconds
    std::string IncrementSoundName = "AnticipationSFX";
    float IncrementSoundVolume = 0.25f;
    Handle<SceneObject> PowerBoost, SuperBoost, MegaBoost; // for tiers 1, 2 and 3
};

class FreeSpinCounterStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<FreeSpinCounterStrategy>& type);

private:
    Routine IncrementProcessedFreeSpins();
    Routine ResetProcessedFreeSpins();
};

} // namespace ZodaDerira2::Strategies
