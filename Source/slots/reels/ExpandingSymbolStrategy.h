#pragma once
// When certain symbols land on a reel, shows an effect on the reel and then replaces its visible symbols with one tall
// symbol.
//
//     "Expand": {"Type": "ExpandingSymbolStrategy", "MetaData": {"SymbolNames": ["WILD"], "ExpandedSymbolName": "TALL_",
//                "HighlightBundleName": "fruit", "HighlightPathName": "Prefabs/Glow"}}
//     "Reels": {"Type": "ReelSetStrategy", "Strategies": {"SlotReelHighlightStrategies": "Expand", …}}
//     "wait Expand WaitForLastHighlight"                        // after the reels have stopped
//
// The pieces of the tall symbol are named TALL_0, TALL_1 and so on, from top to bottom.
#include "slots/reels/ReelSetStrategy.h"

namespace ZodaDerira2::Strategies {

class ExpandingSymbolStrategy final : public ASlotReelHighlightStrategy {
public:
    static void Describe(DescriptionOf<ExpandingSymbolStrategy>& type);
    void HighlightReel(SlotReelStrategy& reel) override;

private:
    Routine WaitForLastHighlight();
    Routine Expand(Handle<SlotReelStrategy> reel);

    std::string ExpandedSymbolName; // if empty, only the effect is shown
    TimeSpan _lastHighlightStart;
};

} // namespace ZodaDerira2::Strategies
