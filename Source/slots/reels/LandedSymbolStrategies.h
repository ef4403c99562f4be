#pragma once
// Strategies that change landed symbols that are larger than their place on the reel. Unless stated otherwise, the
// changes last until the next spin.
//
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"ReelLandingStrategies": ["Tower", "Lion"], …}},
//     "Tower": {"Type": "TallSymbolReorderStrategy", "MetaData": {"SymbolNames": ["TOWER"]}},
//     "Lion": {"Type": "OversizedSymbolStrategy", "MetaData": {"SymbolNames": ["LION"]}}
//     "call Push Push"                                                  a ForceAdjustSlotSymbolDepthStrategy
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

// Renumbers the pieces of a tall symbol that have landed, so that "TOWER_0" is at the top, and adds a border under the
// last.
class TallSymbolReorderStrategy final : public AReelLandingStrategy {
public:
    static void Describe(DescriptionOf<TallSymbolReorderStrategy>& type);
    void OnLand(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    Routine AddBorder(Handle<SceneObject> symbol);

    std::string EffectPathName, BundleName; // for the border; if either is empty, there is none
    int32_t BottomBorderXOffset = 0, BottomBorderYOffset = 0;
    std::vector<RoutineId> _coming;
    std::vector<Handle<SceneObject>> BottomBorders;
};

// Brings symbols forward, so that they are over their neighbours.
class OversizedSymbolStrategy final : public AReelLandingStrategy {
public:
    static void Describe(DescriptionOf<OversizedSymbolStrategy>& type);
    void Destroyed() override { Reset(); } // the art may stay for the next stage
    void OnLand(SlotReelStrategy& reel) override;
    void Reset() override;

private:
    std::vector<Handle<SceneObject>> SymbolsMovedUp;
};

// Push changes the depth of all visible symbols called SymbolName by ZDelta, permanently.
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
