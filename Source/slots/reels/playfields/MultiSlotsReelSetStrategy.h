#pragma once
// Several reel sets side by side, called playfields, that spin as one. This strategy has the reels of all of them: with
// five reels each, the second playfield has the reels 5 to 9.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy",
//               "Strategies": {"SlotReelStrategies": ["Reel0", …, "Reel14"], "ReelsLockedStrategies": ["Transfer"]}}
//
// Its reels-locked strategies decide what happens between the playfields. For everything else, a reel only counts as
// stopped when the last of these strategies has finished with it.
#include "slots/reels/ReelSetStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

namespace ZodaDerira2::Strategies {

class AMultiSlotsReelsLockedStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AMultiSlotsReelsLockedStrategy>& type);

    using Reels = std::vector<Handle<SlotReelStrategy>>;
    virtual Routine Init(Reels reels) = 0; // the utility, if any, is initialised before
    virtual Routine OnStartSpin() = 0;
    virtual Routine OnStopSpin() = 0;                              // called when all reels have stopped
    virtual Routine OnReelStop(Handle<SlotReelStrategy> reel) = 0; // called while other reels may still turn

    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
};

class MultiSlotsReelSetStrategy final : public ReelSetStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsReelSetStrategy>& type);

    Routine Init() override;

protected:
    Routine StartReels() override;
    Routine StopReels() override;
    void ReelStoppedCompleteCallback(SlotReelStrategy& reel) override {
        StartRoutine(WaitForReelStopCompletion(&reel));
    }

private:
    Routine WaitForReelStopCompletion(Handle<SlotReelStrategy> reel);

    std::vector<Handle<AMultiSlotsReelsLockedStrategy>> ReelsLockedStrategies;
};

} // namespace ZodaDerira2::Strategies
