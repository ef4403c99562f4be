#pragma once
// Lets the symbols of a win stand out: dims the reels with a panel, and brings those symbols before it. On a line one
// follows the other.
//
//     "Dim": {"Type": "BlockingPanelStrategy", "Tags": {"PaylineObject": "ReelArea"}}       // one of a win cycler's
//
// The reels' own symbols lie deeper than the panel, say at 60.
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

    void ShowBlockingPanel() { SetPanelActive(true); }
    void HideBlockingPanel() { SetPanelActive(false); }

private:
    // Symbols before the panel. All return to the depth that the last of them had: they share one.
    struct Raised {
        std::vector<Handle<SceneObject>> symbols;
        float depth = 0;
    };
    void Raise(Raised& raised, const SlotSymbolStrategy& symbol) const;
    static void Lower(const Raised& raised);

    Routine TraceSinglePayline(PaylineWin win);
    Routine PlayOutcome(Routine outcome);
    void SetPanelActive(bool isActive);

    Handle<SceneObject> PaylineObject; // the panel stands below it
    std::string BundleName = "_common/zodaderira2", BlockingPanelPath = "Prefabs/Effects/BlockingPanel";
    float BlockingPanelZ = 45, HighlightingSymbolZ = 25;
    int32_t BlockingPanelLayerIndex = 0;

    Handle<SceneObject> _panel;
    Paylines _paylines;
    std::vector<std::pair<Handle<SceneObject>, float>> _depths; // of all symbols, as they were
    Raised _highlighted;
    RoutineId _outcome;
};

} // namespace ZodaDerira2::Strategies
