#pragma once
// Replaces symbols after they have landed, for example a seven with a seven that counts three times.
// SymbolSpinOutcomeProvider returns the names of the new symbols.
//
//     "Reveal": {"Type": "RevealRemappedSymbolsStrategy", "MetaData": {"ShowOnReelsDelayTime": 1.5},
//                "Strategies": {"ReelSet": "Reels", "OverlayController": "Over", "SymbolSpinOutcomeProvider": "Multipliers"}}
//     "wait Reveal ShowOnReels"                              or on one reel: "wait Reveal ShowOnReelWithReelIndex 2"
//     "wait Reveal ShowOnOverlay", "call Reveal TransferOverlaySymbolToReels", "call Reveal ClearOverlay"
//     YieldIEnum(Reveal:ShowOnReelWithReelIndex(2))          -- in scripts
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/symbols/SymbolSpinStrategy.h"

namespace ZodaDerira2::Strategies {

class RevealRemappedSymbolsStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<RevealRemappedSymbolsStrategy>& type);

private:
    Routine ShowOnReels();
    Routine ShowOnReelWithReelIndex(Words words) { return ShowOnReel(Word(words, 0, 0)); }
    Routine ShowOnReel(int32_t index);
    Routine ShowOnOverlay();
    void TransferOverlaySymbolToReels();
    void ClearOverlay();

    std::string OutcomeName(const std::string& landed, int32_t reel, int32_t row) const;
    bool DisplayRemapsIfFound(const SlotReelStrategy& reel);
    // Calls `call` for each visible place on the reels.
    void ForEachPlace(const std::function<void(const SlotReelStrategy& reel, int32_t row)>& call) const;

    Handle<ReelSetStrategy> ReelSet;
    Handle<OverlayControllerStrategy> OverlayController;
    Handle<IGetSymbolSpinOutcome> SymbolSpinOutcomeProvider;
    float ShowOnReelsDelayTime = 2, ShowOnOverlayDelayTime = 2; // seconds that the player has to notice the changes
};

} // namespace ZodaDerira2::Strategies
