#pragma once
// Strategies for landed symbols that are larger than one cell of the reel. Unless stated otherwise, their changes last
// until the next spin.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"ReelLandingStrategies": ["Tower", "Lion"], …}},
//     "Tower": {"Type": "TallSymbolReorderStrategy", "MetaData": {"SymbolNames": ["TOWER"]}},
//     "Lion": {"Type": "OversizedSymbolStrategy", "MetaData": {"SymbolNames": ["LION"]}}
//     "call Push Push"                                                  Push is a ForceAdjustSlotSymbolDepthStrategy
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// Renumbers the visible pieces of a tall symbol so that "TOWER_0" is at the top, and adds a border below the lowest
// piece.
class TallSymbolReorderStrategy final : public AReelLandingStrategy {
public:
    static void Describe(DescriptionOf<TallSymbolReorderStrategy>& type);
    void OnLand(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    Routine AddBorder(Handle<SceneObject> symbol);

    std::string EffectPathName, BundleName; // the border's template; if either is empty, there is no border
    int32_t BottomBorderXOffset = 0, BottomBorderYOffset = 0;
    std::vector<RoutineId> _borderRoutines;
    std::vector<Handle<SceneObject>> BottomBorders;
};

// Moves symbols forward so that they are drawn over their neighbours.
class OversizedSymbolStrategy final : public AReelLandingStrategy {
public:
    static void Describe(DescriptionOf<OversizedSymbolStrategy>& type);
    void Destroyed() override { Reset(); } // the next stage may reuse the art
    void OnLand(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    std::vector<Handle<SceneObject>> SymbolsMovedUp;
};

// Permanently changes the depth of all visible symbols named SymbolName by ZDelta when Push is called.
class ForceAdjustSlotSymbolDepthStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ForceAdjustSlotSymbolDepthStrategy>& type);

private:
    Routine Push();

    Handle<ReelSetStrategy> ReelSet;
    float ZDelta = -30;
    std::string SymbolName;
};

} // namespace ZodaDerira2::Strategies
