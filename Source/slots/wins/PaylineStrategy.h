#pragma once
// Draws the winning paylines over the reels: all of them when the wins are shown, then one after another.
//
//     "Lines": {"Type": "PaylineStrategy", "Tags": {"PaylineObject": "ReelFrame"},
//               "MetaData": {"SymbolDimensions": "130,130,0", "PaylineSpreadFactor": 0}}
//     "Wins": {"Strategies": {"SubStrategies": ["Lines", …]}}
//
// A line runs through the centres of its symbols, and extends half a symbol beyond the first and the last. Lines that
// share symbols can be slightly apart (PaylineSpreadFactor). The Image in the template PaylinePatternAsset defines
// their style. Init creates the lines. They don't follow the symbols afterwards.
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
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

    Routine LoadPaylineTextures(); // loads the textures for SwapColors
    // Changes the texture of lines. The words are the texture's file name without extension, the first line, the number
    // of lines (by default all), and the playfield.
    void SwapColors(const Words& words);

protected:
    // Defines where a line is drawn.
    struct LineLayout {
        std::string name;
        Handle<SceneObject> object; // the parent of the line's object
        size_t line = 0, lines = 0; // the line's index on its playfield, and the playfield's number of lines
        Vec2 start, end;            // offsets of the line's ends from its first and last symbol
        int32_t playfield = 0;
    };
    virtual Paylines FindPaylines() { return Paylines(Game()); }
    virtual LineLayout LayoutOf(size_t line) const;

    Vec3 SymbolDimensions{300, 280, 0};
    float PaylineLineWidth = 15;
    Vec3 _maskStart, _maskEnd{2500, 0, 0};
    Paylines _paylines;

private:
    struct Line {
        Handle<MeshLineRenderer> shape;
        LineLayout layout;
    };
    void BuildLine(size_t line, const Image& looks);
    float SpreadOf(const LineLayout& layout) const;
    const Line* LineOf(const PaylineWin& win) const; // null if there is no such line
    void HideLines();
    void RemoveLines();
    Routine SweepMask(Handle<SceneObject> parent);

    Handle<SceneObject> PaylineObject;
    float PaylineStartXOffset = 0, PaylineEndXOffset = 0; // additional length at both ends of a line
    float PaylineSpreadFactor = 1;
    float PaylineZDepth = -30, PaylineMaskZDepth = -100;
    int32_t PaylineLayerIndex = 15;
    std::string SortingLayer; // draws the lines above others regardless of depth: see effects/SortingLayer.h
    int32_t OrderInLayer = 0;
    std::string PaylinePatternBundle = "main", PaylinePatternAsset = "prefabs/ZodaDerira2/Payline/PaylinePattern",
                PaylineMaskingBundle = "_tolvanex/_common/zodaderira2";
    Words PaylinePatternAssetsList;

    std::vector<Line> _lines;
    Dictionary<std::string, Ref<Picture>> _textures;
    Handle<SceneObject> _mask;
};

// Draws the paylines of machines with several playfields. The lines of each playfield are below a separate object.
class MultiSlotsPaylineStrategy final : public PaylineStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsPaylineStrategy>& type);
    MultiSlotsPaylineStrategy() { PaylineLineWidth = 10; }

protected:
    Paylines FindPaylines() override;
    LineLayout LayoutOf(size_t line) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    float PaylineScaleFactor = 0.5f; // the scale of the symbols
    std::vector<int32_t> LeftPlayfieldsForPaylineOffset, RightPlayfieldsForPaylineOffset;
    Vec3 PaylineLeftEdgeOffset, PaylineRightEdgeOffset; // added to line ends on the playfields in these lists
};

} // namespace ZodaDerira2::Strategies
