#pragma once
// Makes the symbols of a win stand out: dims the reels with a panel, and moves those symbols in front of it. On a
// payline, they follow one after another.
//
//     "Dim": {"Type": "BlockingPanelStrategy", "Tags": {"PaylineObject": "ReelArea"}}       // in a win cycler
//
//     "Dim": {"Type": "MultiSlotsBlockingPanelStrategy",                                    // one for each playfield
//             "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields"}}
//
// The symbols on the reels must be deeper than the panel, for example at 60.
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

class BlockingPanelStrategy : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<BlockingPanelStrategy>& type);
    BlockingPanelStrategy() { BonusSymbolName = "Bonus"; }

    Routine Init(SlotReels reels, float resolveSpeed, float waitTime) override;
    Routine CyclePaylineOutcome(PaylineWin win) override;
    Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy win) override;
    Routine CycleWaysWinOutcome(SingleWaysModelStrategy win) override;
    Routine HighlightSymbols(std::vector<ReelRow> places) override;
    Routine ShowBonusHighlight() override;
    Routine HideBonusHighlight() override;
    Routine EndCycleOutcomes() override;
    void Destroyed() override { Undim(); } // the next stage may have the same symbols

    virtual void ShowBlockingPanel() { SetPanelsActive(true); }
    virtual void HideBlockingPanel() { SetPanelsActive(false); }

protected:
    virtual Routine BuildPanels();
    virtual bool HasReadyPanels() const { return false; } // true: the art already contains them
    // How many bonus symbols a symbol with this name counts as.
    virtual int32_t CountBonuses(const std::string& symbolName) const {
        return symbolName.find(BonusSymbolName) != std::string::npos ? 1 : 0;
    }

    // Symbols in front of the panel. All return to the depth that the last one had, because all symbols have the same
    // depth.
    struct Raised {
        std::vector<Handle<SceneObject>> symbols;
        float depth = 0;
    };
    Raised _highlighted;
    std::vector<Handle<SceneObject>> _panels;
    Paylines _paylines;
    int32_t _minBonusSymbols = 1; // if there are fewer, they stay behind the panel
    std::string BlockingPanelPath = "Prefabs/Effects/BlockingPanel";

private:
    void Raise(Raised& raised, const SlotSymbolStrategy& symbol) const;
    static void Lower(const Raised& raised);

    Routine TraceSinglePayline(PaylineWin win);
    Routine PlayOutcome(Routine outcome);
    void SetPanelsActive(bool isActive) const;
    void Undim(); // returns all symbols to their original depth

    Handle<SceneObject> PaylineObject; // the panel's parent
    std::string BundleName = "_common/zodaderira2";
    float BlockingPanelZ = 45, HighlightingSymbolZ = 25;
    int32_t BlockingPanelLayerIndex = 0;

    std::vector<std::pair<Handle<SceneObject>, float>> _depths; // the original depths of all symbols
    RoutineId _outcome;
};

class MultiSlotsBlockingPanelStrategy final : public BlockingPanelStrategy {
public:
    static void Describe(DescriptionOf<MultiSlotsBlockingPanelStrategy>& type);
    Routine CyclePaylineOutcome(PaylineWin win) override;
    Routine ShowBonusHighlight() override;

    // These only change the panel of the playfield whose payline was shown last.
    void ShowBlockingPanel() override { SetLatestActive(true); }
    void HideBlockingPanel() override { SetLatestActive(false); }

private:
    Routine BuildPanels() override;
    bool HasReadyPanels() const override { return UseBlockingPanelsInMPF && BlockingPanelsContainer; }
    int32_t CountBonuses(const std::string& symbolName) const override;
    Routine SetPreZPosForAllSymbols(Words words); // sets the depth that HideBonusHighlight restores
    void SetLatestActive(bool isActive) const {
        if (_latest) _latest->SetActive(isActive);
    }
    Handle<SceneObject> _latest;

    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    bool UseBlockingPanelsInMPF = false;         // the art already contains the panels
    Handle<SceneObject> BlockingPanelsContainer; // the parent of these panels
    std::string BlockingPanelBundle = "_tolvanex/_common/zodaderira2";
    Vec3 PanelOffset{400, 80, 45}; // from its playfield
    int32_t MinimumBonusHighlightSymbolCount = 3;
    Words BonusSymbolNames; // in place of BonusSymbolName; a symbol counts once for each that its name contains
};

} // namespace ZodaDerira2::Strategies
