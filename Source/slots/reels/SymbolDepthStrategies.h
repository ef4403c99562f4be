#pragma once
// If the art of two symbols overlaps, the nearer one, which has the lower depth, is on top. These strategies stack
// the symbols of a turning reel.
//
//     "Turning": {"Type": "ReelSpinConfiguration", "Strategies": {"CommonSubStrategies": "Stack"}, …},
//     "Stack": {"Type": "AdjustSlotSymbolDepthStrategy", "MetaData": {"ZDelta": -1}}            lower ones are on top
//
// LandedSymbolStrategies.h has the ones that lift symbols after they have landed.
#include "slots/reels/SlotReelStrategy.h"

namespace ZodaDerira2::Strategies {

// The depth of each symbol follows from its position on the reel, and is updated while the reel turns.
class AdjustSlotSymbolDepthStrategy : public AReelSpinSubStrategy {
public:
    static void Describe(DescriptionOf<AdjustSlotSymbolDepthStrategy>& type);
    void Destroyed() override;

    void Init(ReelSpinStrategy& spin) override;
    Routine StartSpin(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine ContinueSpin(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine StopSpin(ReelSpinStrategy& spin, ReelOutcome) override { return Stack(spin); }
    Routine DoSpinBeginning(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine DoSpinMiddle(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine DoSpinEnding(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine DoEndingDelay(ReelSpinStrategy& spin) override { return Stack(spin); }
    Routine PlayIntro(ReelSpinStrategy& spin) override { return Stack(spin); }

protected:
    virtual bool IsMeant(const SlotSymbolStrategy&) const { return true; }
    void StackSymbols(const ReelSpinStrategy& spin, float windowOffset); // adds the offset only in the window

private:
    Routine Stack(ReelSpinStrategy& spin) {
        StackSymbols(spin, 0);
        return Nothing();
    }

    Vec3 TopSlotSymbolPosition;                                 // on the reel that was initialised last
    float ZDelta = -1;                                          // from a symbol to the one below it
    std::vector<std::pair<Handle<SceneObject>, float>> _depths; // the depths of the symbols before it changed them
};

// Stacks only certain symbols. When the reel has stopped, those in the window come forward, in two steps.
class ZanbaraAdjustSlotSymbolDepthStrategy final : public AdjustSlotSymbolDepthStrategy {
public:
    static void Describe(DescriptionOf<ZanbaraAdjustSlotSymbolDepthStrategy>& type);

    void Init(ReelSpinStrategy& spin) override;
    Routine StartSpin(ReelSpinStrategy& spin) override;
    Routine DoSpinEnding(ReelSpinStrategy&) override { return Nothing(); }
    Routine DoEndingDelay(ReelSpinStrategy& spin) override;

protected:
    bool IsMeant(const SlotSymbolStrategy& symbol) const override;

private:
    Routine BringToFront(Handle<ReelSpinStrategy> spin);

    std::string SymbolName;
    Words SymbolNames;
    float InitialDelay = 0, InitialZOffset = 0; // seconds until the first step, and its depth
    float FinalDelay = 0, FinalZOffset = 0;     // the same for the second step
    Dictionary<const ReelSpinStrategy*, RoutineId> _coming;
};

} // namespace ZodaDerira2::Strategies
