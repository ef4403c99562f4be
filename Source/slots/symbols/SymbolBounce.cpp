#include "slots/symbols/SymbolBounce.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SymbolBounce, ASlotSymbolSubStrategy,
            (BounceLayer, BounceOffset, BounceScale, BounceDuration, HighlightSoundName, OverlayController), ())

Routine SymbolBounce::ShowHighlight(SlotSymbolStrategy& symbol) {
    SceneObject* look = symbol.ShownObject();
    const bool isCovered = OverlayController && OverlayController->Covers(symbol);
    if (AppliesTo(symbol) && look && look->IsActive() && !isCovered) {
        auto* bounce = look->Get<BounceScript>();
        if (!bounce) bounce = &look->Add<BounceScript>();
        bounce->Bounce(static_cast<int32_t>(BounceLayer), BounceScale, BounceOffset, BounceDuration);
        if (std::ranges::find(_bounces, Handle<BounceScript>(bounce)) == _bounces.end()) _bounces.emplace_back(bounce);
        if (!std::exchange(_isSoundPlaying, true)) PlaySound(HighlightSoundName);
    }
    co_await NextFrame();
}

Routine SymbolBounce::HideHighlight(SlotSymbolStrategy& symbol) {
    SceneObject* look = HighlightSoundName.empty() ? nullptr : symbol.ShownObject();
    if (auto* bounce = look ? look->Get<BounceScript>() : nullptr) bounce->reset();
    if (std::exchange(_isSoundPlaying, false)) StopSound(HighlightSoundName);
    co_await NextFrame();
}

// Moves the symbols back, because the next stage may use the same art.
void SymbolBounce::Destroyed() {
    for (const auto& bounce : _bounces)
        if (bounce) bounce->reset();
}

} // namespace ZodaDerira2::Strategies
