#pragma once
// Draws the winning paylines over the reels: all of them when the wins are shown, then one after another.
//
//     "Lines": {"Type": "PaylineStrategy", "Tags": {"PaylineObject": "ReelFrame"},
//               "MetaData": {"SymbolDimensions": "130,130,0", "PaylineSpreadFactor": 0}}
//     "Wins": {"Strategies": {"SubStrategies": ["Lines", …]}}
//
// A line runs through the middle of its symbols, and half a symbol beyond the first and the last. Lines that share
// symbols may lie a little apart. They look like the Image of the pattern's template. The lines are made when the
// cycler begins, and stay where the symbols were then.
#include "slots/wins/AWinCyclerSubStrategy.h"
#include "slots/wins/MeshLineRenderer.h"

namespace ZodaDerira2::Strategies {

class PaylineStrategy : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<PaylineStrategy>& type);
    PaylineStrategy() { BonusSymbolName = "Bonus"; }

    Routine Init(SlotReels reels, float resolveSpeed, float waitTime) override;
    Routine ShowOutcomes() override;
    Routine HideOutcomes() override;
    Routine EndCycleOutcomes() override;
    Routine CyclePaylineOutcome(PaylineWin win) override;
    Routine CleanUp() override;

    Routine LoadPaylineTextures();       // those that SwapColors may name
    void SwapColors(const Words& words); // a texture, the first line, and how many: all without a number

private:
    void BuildLine(size_t id, const Image& looks);
    float SpreadOf(size_t id) const;
    MeshLineRenderer* LineOf(const PaylineWin& win) const; // null if there is none
    void HideLines();
    Routine SweepMask();

    Handle<SceneObject> PaylineObject;
    Vec3 SymbolDimensions{300, 280, 0};
    float PaylineStartXOffset = 0, PaylineEndXOffset = 0; // beyond the half symbols
    float PaylineLineWidth = 15, PaylineSpreadFactor = 1;
    float PaylineZDepth = -30, PaylineMaskZDepth = -100;
    int32_t PaylineLayerIndex = 15;
    std::string SortingLayer; // over others at any depth: see effects/SortingLayer.h
    int32_t OrderInLayer = 0; //
    std::string PaylinePatternBundle = "main", PaylinePatternAsset = "prefabs/ZodaDerira2/Payline/PaylinePattern",
                PaylineMaskingBundle = "_tolvanex/_common/zodaderira2";
    Words PaylinePatternAssetsList;

    Paylines _paylines;
    std::vector<Handle<MeshLineRenderer>> _lines;
    Dictionary<std::string, Ref<Picture>> _textures;
    Handle<SceneObject> _mask;
};

} // namespace ZodaDerira2::Strategies
