#include "slots/bonus/jackpots/ProgressiveOverlay.h"

#include "slots/reels/SlotReelStrategy.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ProgressiveOverlay, ASlotSymbolSubStrategy,
            (ProgressiveAdapter, ProgressiveSymbolName, ReelSpinIgnoreSymbols), ())
QZ_STRATEGY(MultiSlotsProgressiveOverlay, ProgressiveOverlay,
            (MultiSlotsReelSetUtilityStrategy, ProgressiveSymbolScale, SymbolWidthMult), ())

void ProgressiveOverlay::Init(SlotSymbolStrategy& symbol) {
    if (ProgressiveAdapter && ProgressiveAdapter->GetProgressiveActiveOnGame() && MayHaveMarker(symbol))
        StartRoutine(BuildMarker(&symbol));
}

Routine ProgressiveOverlay::BuildMarker(Handle<SlotSymbolStrategy> symbol) {
    Ref<SceneObject> marker;
    const auto adapter = RefTo(ProgressiveAdapter.Get()); // keeps the adapter alive if a script destroys it
    co_await adapter->CreateSymbol(MarkerParentOf(*symbol), marker);
    if (!marker) co_return;
    PrepareMarker(*marker);
    marker->SetActive(false);
    marker->Name = ProgressiveSymbolName;
    _markers[symbol.Get()] = marker.Get();
}

SceneObject& ProgressiveOverlay::MarkerParentOf(const SlotSymbolStrategy& symbol) const {
    return symbol.OverlayObject ? *symbol.OverlayObject : *symbol.SlotSymbolObject;
}

bool ProgressiveOverlay::IsIgnored(const SlotSymbolStrategy& symbol) const {
    return symbol.ReelIndex == -1 &&
           std::ranges::find(ReelSpinIgnoreSymbols, symbol.CurrentSymbolName) != ReelSpinIgnoreSymbols.end();
}

void ProgressiveOverlay::ShowSymbolOverlay(SlotSymbolStrategy& symbol) {
    const Handle<SceneObject>* marker = _markers.Find(&symbol);
    if (!marker || !*marker || IsIgnored(symbol)) return;
    const auto* reel = dynamic_cast<const SlotReelStrategy*>(symbol.GetParentStrategy());
    const int32_t row = symbol.ReelIndex == -1 ? -1 : symbol.RowIndex;
    if (!ProgressiveAdapter->ShouldShowSymbolAtIndex(reel ? reel->ReelIndex : symbol.ReelIndex, row)) return;
    (*marker)->SetActive(true);
    ProgressiveAdapter->ShowSymbolEffect(**marker, symbol.ReelIndex);
}

void ProgressiveOverlay::HideSymbolOverlay(SlotSymbolStrategy& symbol) {
    const Handle<SceneObject>* marker = _markers.Find(&symbol);
    if (marker && *marker) (*marker)->SetActive(false);
}

void MultiSlotsProgressiveOverlay::PrepareMarker(SceneObject& marker) const {
    SetLayer(marker, marker.Parent()->Layer);
    const bool hasScale = ProgressiveSymbolScale != Vec3{1, 1, 1};
    marker.Place.scale =
        hasScale ? Vec2{ProgressiveSymbolScale.x, ProgressiveSymbolScale.y} : Vec2{SymbolWidthMult, SymbolWidthMult};
}

} // namespace ZodaDerira2::Strategies
