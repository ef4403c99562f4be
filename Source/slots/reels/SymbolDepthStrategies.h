#pragma once
// Strategies that control which symbols of a spinning reel are on top if their art overlaps. Symbols with a lower depth
// are drawn over the others.
//
//     "Turning": {"Type": "ReelSpinConfiguration", "Strategies": {"CommonSubStrategies": "Stack"}, …},
//     "Stack": {"Type": "AdjustSlotSymbolDepthStrategy", "MetaData": {"ZDelta": -1}}            lower rows are on top
//
// The strategies in LandedSymbolStrategies.h lift symbols that have landed.
#include "slots/reels/SlotReelStrategy.h"

namespace ZodaDerira2::Strategies {

// Sets the depth of each symbol according to its position on the reel, and updates it while the reel spins.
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
    virtual bool ShouldStack(const SlotSymbolStrategy&) const { return true; }
    void StackSymbols(const ReelSpinStrategy& spin, float windowOffset); // the offset only applies inside the window

private:
    Routine Stack(ReelSpinStrategy& spin) {
        StackSymbols(spin, 0);
        return Nothing();
    }

    Vec3 TopSlotSymbolPosition;                                 // position on the last initialized reel
    float ZDelta = -1;                                          // difference between a symbol and the one below it
    std::vector<std::pair<Handle<SceneObject>, float>> _depths; // the symbols' original depths
};

// Stacks only the listed symbols. After the reel has stopped, listed symbols in the window are moved forward in two
// steps.
class ZanbaraAdjustSlotSymbolDepthStrategy final : public AdjustSlotSymbolDepthStrategy {
public:
    static void Describe(DescriptionOf<ZanbaraAdjustSlotSymbolDepthStrategy>& type);

    void Init(ReelSpinStrategy& spin) override;
    Routine StartSpin(ReelSpinStrategy& spin) override;
    Routine DoSpinEnding(ReelSpinStrategy&) override { return Nothing(); }
    Routine DoEndingDelay(ReelSpinStrategy& spin) override;

protected:
    bool ShouldStack(const SlotSymbolStrategy& symbol) const override;

private:
    Routine BringToFront(Handle<ReelSpinStrategy> spin);

    std::string SymbolName;
    Words SymbolNames;
    float InitialDelay = 0, InitialZOffset = 0; // seconds before the first step, and its depth offset
    float FinalDelay = 0, FinalZOffset = 0;     // the same for the second step
    Dictionary<const ReelSpinStrategy*, RoutineId> _bringingToFront;
};

} // namespace ZodaDerira2::Strategies
