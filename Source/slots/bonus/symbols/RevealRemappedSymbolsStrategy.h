#pragma once
// Turns symbols that have landed into what they really are, such as a seven into one that counts three times.
//
//     "Reveal": {"Type": "RevealRemappedSymbolsStrategy", "MetaData": {"ShowOnReelsDelayTime": 1.5},
//                "Strategies": {"ReelSet": "Reels", "OverlayController": "Over", "SymbolSpinOutcomeProvider": "Multipliers"}}
//     "wait Reveal ShowOnReels"                              or on one reel: "wait Reveal ShowOnReelWithReelIndex 2"
//     "wait Reveal ShowOnOverlay", "call Reveal TransferOverlaySymbolToReels", "call Reveal ClearOverlay"
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/symbols/SymbolSpinStrategy.h"

namespace ZodaDerira2::Strategies {

class RevealRemappedSymbolsStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<RevealRemappedSymbolsStrategy>& type);

private:
    Routine ShowOnReels();
    Routine ShowOnReelWithReelIndex(Words words);
    Routine ShowOnOverlay();
    void TransferOverlaySymbolToReels();
    void ClearOverlay();

    std::string RealName(const std::string& landed, int32_t reel, int32_t row) const;
    bool DisplayRemapsIfFound(const SlotReelStrategy& reel);
    void EachPlace(const std::function<void(const SlotReelStrategy& reel, int32_t row)>& call) const; // in the window

    Handle<ReelSetStrategy> ReelSet;
    Handle<OverlayControllerStrategy> OverlayController;
    Handle<IGetSymbolSpinOutcome> SymbolSpinOutcomeProvider;
    float ShowOnReelsDelayTime = 2, ShowOnOverlayDelayTime = 2; // until the player has seen what has changed
};

} // namespace ZodaDerira2::Strategies
