#pragma once
// Several reel sets, called playfields, that spin together. This strategy contains the reels of all playfields: with
// five reels per playfield, the second playfield has the reels 5 to 9.
//
//     "Reels": {"Type": "MultiSlotsReelSetStrategy",
//               "Strategies": {"SlotReelStrategies": ["Reel0", …, "Reel14"], "ReelsLockedStrategies": ["Transfer"]}}
//
// The ReelsLockedStrategies handle the interactions between playfields. A reel only counts as stopped after all of them
// have handled its stop.
#include "slots/reels/ReelSetStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"

namespace ZodaDerira2::Strategies {

class AMultiSlotsReelsLockedStrategy : public AViewStrategy {
public:
    static void Describe(DescriptionOf<AMultiSlotsReelsLockedStrategy>& type);

    using Reels = std::vector<Handle<SlotReelStrategy>>;
    virtual Routine Init(Reels reels) = 0; // called after MultiSlotsReelSetUtilityStrategy has been initialized
    virtual Routine OnStartSpin() = 0;
    virtual Routine OnStopSpin() = 0;                              // called when all reels have stopped
    virtual Routine OnReelStop(Handle<SlotReelStrategy> reel) = 0; // called for each reel while others may still spin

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
