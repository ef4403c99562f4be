#pragma once
// Makes the symbols of a win stand out by dimming the reels with a panel and moving the winning symbols in front of it.
// The symbols of a payline move one after another.
//
//     "Dim": {"Type": "BlockingPanelStrategy", "Tags": {"PaylineObject": "ReelArea"}}       // part of a win cycler
//
//     "Dim": {"Type": "MultiSlotsBlockingPanelStrategy",                                    // one panel per playfield
//             "Strategies": {"MultiSlotsReelSetUtilityStrategy": "Playfields"}}
//
// The symbols on the reels must be behind the panel, for example at a depth of 60.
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
    void Destroyed() override { Undim(); } // the next stage may use the same symbols

    virtual void ShowBlockingPanel() { SetPanelsActive(true); }
    virtual void HideBlockingPanel() { SetPanelsActive(false); }

protected:
    virtual Routine BuildPanels();
    virtual bool HasReadyPanels() const { return false; } // whether the art already contains the panels
    // Returns how many bonus symbols a symbol with this name counts as.
    virtual int32_t CountBonuses(const std::string& symbolName) const {
        return symbolName.find(BonusSymbolName) != std::string::npos ? 1 : 0;
    }

    // A symbol that a highlight has moved in front of the panel. If several highlights include the symbol, it returns
    // when the last of them ends.
    struct Raised {
        Handle<SceneObject> symbol;
        float depth; // the symbol's depth without highlights
        int32_t highlight;
    };
    std::vector<Raised> _raised;
    static constexpr int32_t cBonusHighlight = 0;
    int32_t _lastHighlight = cBonusHighlight; // the number of the latest highlight
    std::vector<Handle<SceneObject>> _panels;
    Paylines _paylines;
    int32_t _minBonusSymbols = 1; // with fewer bonus symbols, all of them stay behind the panel
    std::string BlockingPanelPath = "Prefabs/Effects/BlockingPanel";

private:
    void Raise(const SlotSymbolStrategy& symbol, int32_t highlight);
    void Lower(int32_t highlight);

    Routine TraceSinglePayline(PaylineWin win);
    Routine PlayOutcome(Routine outcome);
    void SetPanelsActive(bool isActive) const;
    void Undim(); // hides the panels, and restores the original depth of all symbols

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

    // These functions only affect the panel of the playfield whose payline was shown last.
    void ShowBlockingPanel() override { SetLatestPanelActive(true); }
    void HideBlockingPanel() override { SetLatestPanelActive(false); }

private:
    Routine BuildPanels() override;
    bool HasReadyPanels() const override { return UseBlockingPanelsInMPF && BlockingPanelsContainer; }
    int32_t CountBonuses(const std::string& symbolName) const override;
    Routine SetPreZPosForAllSymbols(Words words); // sets the depth that HideBonusHighlight restores
    void SetLatestPanelActive(bool isActive) const {
        if (_latestPanel) _latestPanel->SetActive(isActive);
    }
    Handle<SceneObject> _latestPanel;

    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    bool UseBlockingPanelsInMPF = false;         // whether the art already contains the panels
    Handle<SceneObject> BlockingPanelsContainer; // the parent of the panels in the art
    std::string BlockingPanelBundle = "_tolvanex/_common/zodaderira2";
    Vec3 PanelOffset{400, 80, 45}; // relative to the playfield
    int32_t MinimumBonusHighlightSymbolCount = 3;
    Words BonusSymbolNames; // replaces BonusSymbolName; a symbol counts once for each entry that its name contains
};

} // namespace ZodaDerira2::Strategies
