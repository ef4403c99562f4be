#pragma once
// Briefly moves highlighted symbols to the front and enlarges them. All symbols share one sound.
//
//     "Bounce": {"Type": "SymbolBounce", "MetaData": {"SymbolNames": ["All"], "BounceOffset": "0,0,-50",
//                "BounceDuration": 1, "HighlightSoundName": "Bounce"}}
#include "slots/bonus/OverlayControllerStrategy.h"
#include "slots/effects/BounceScript.h"

namespace ZodaDerira2::Strategies {

class SymbolBounce final : public ASlotSymbolSubStrategy {
public:
    static void Describe(DescriptionOf<SymbolBounce>& type);
    Routine ShowHighlight(SlotSymbolStrategy& symbol) override;
    Routine HideHighlight(SlotSymbolStrategy& symbol) override;
    void Destroyed() override;

private:
    float BounceLayer = 0;
    Vec3 BounceOffset;
    float BounceScale = 1.5f;
    float BounceDuration = 5;                            // seconds until the symbol moves back
    std::string HighlightSoundName;                      // if set, the end of the highlight also ends the bounce
    Handle<OverlayControllerStrategy> OverlayController; // symbols covered by its overlays don't bounce
    bool _isSoundPlaying = false;
    std::vector<Handle<BounceScript>> _bounces;
};

} // namespace ZodaDerira2::Strategies
