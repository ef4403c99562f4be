#pragma once
// Draws the winning paylines over the reels: all of them when the wins are shown, then one after another.
//
//     "Lines": {"Type": "PaylineStrategy", "Tags": {"PaylineObject": "ReelFrame"},
//               "MetaData": {"SymbolDimensions": "130,130,0", "PaylineSpreadFactor": 0}}
//     "Wins": {"Strategies": {"SubStrategies": ["Lines", …]}}
//
// A line runs through the middle of its symbols, and half a symbol beyond the first and the last. Lines that share
// symbols may be a little apart. They look like the Image in the template PaylinePatternAsset. The lines are made when
// the cycler begins, and stay where the symbols were then.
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

    Routine LoadPaylineTextures(); // loads the textures for SwapColors, which names them without folders
    // Gives lines another texture. The words are the texture, the first line, the number of lines (by default all), and
    // the playfield.
    void SwapColors(const Words& words);

protected:
    // The place where a line is drawn.
    struct Frame {
        std::string name;
        Handle<SceneObject> object; // the line's parent
        size_t line = 0, lines = 0; // its number on its playfield, and how many there are
        Vec2 start, end;            // offsets of the line's ends from its first and last symbol
        int32_t playfield = 0;
    };
    virtual Paylines FindPaylines() { return Paylines(Game()); }
    virtual Frame FrameOf(size_t line) const;

    Vec3 SymbolDimensions{300, 280, 0};
    float PaylineLineWidth = 15;
    Vec3 _maskStart, _maskEnd{2500, 0, 0};
    Paylines _paylines;

private:
    struct Line {
        Handle<MeshLineRenderer> shape;
        Frame frame;
    };
    void BuildLine(size_t line, const Image& looks);
    float SpreadOf(const Frame& frame) const;
    const Line* LineOf(const PaylineWin& win) const; // null if there is none
    void HideLines();
    void RemoveLines();
    Routine SweepMask(Handle<SceneObject> parent);

    Handle<SceneObject> PaylineObject;
    float PaylineStartXOffset = 0, PaylineEndXOffset = 0; // how far lines reach beyond the half symbols
    float PaylineSpreadFactor = 1;
    float PaylineZDepth = -30, PaylineMaskZDepth = -100;
    int32_t PaylineLayerIndex = 15;
    std::string SortingLayer; // draws lines over others at any depth: see effects/SortingLayer.h
    int32_t OrderInLayer = 0;
    std::string PaylinePatternBundle = "main", PaylinePatternAsset = "prefabs/ZodaDerira2/Payline/PaylinePattern",
                PaylineMaskingBundle = "_tolvanex/_common/zodaderira2";
    Words PaylinePatternAssetsList;

    std::vector<Line> _lines;
    Dictionary<std::string, Ref<Picture>> _textures;
    Handle<SceneObject> _mask;
};

// For machines with several playfields: each has its lines on its own object.
class MultiSlotsPaylineStrategy final : public PaylineStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsPaylineStrategy>& type);
    MultiSlotsPaylineStrategy() { PaylineLineWidth = 10; }

protected:
    Paylines FindPaylines() override;
    Frame FrameOf(size_t line) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    float PaylineScaleFactor = 0.5f; // the scale of the symbols
    std::vector<int32_t> LeftPlayfieldsForPaylineOffset, RightPlayfieldsForPaylineOffset;
    Vec3 PaylineLeftEdgeOffset, PaylineRightEdgeOffset; // added to the lines' ends on these playfields
};

} // namespace ZodaDerira2::Strategies
