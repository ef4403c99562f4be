#include "slots/reels/SymbolOrderStrategies.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AdjustSymbolsOrderInLayerStrategy, AViewStrategy,
            (SymbolName, OrderDelta, IncludeInactiveComponents, ReelSetStrategy),
            (AdjustSymbolInReelSetOrderInLayer, ResetAllSymbolOrderInLayer, UpdateTargetSymbolName))
QZ_STRATEGY(AdjustSymbolOrderInLayerReelSubStrategy, ASlotReelSubStrategy, (AdjustSymbolsOrderInLayerStrategy), ())

bool AdjustSymbolsOrderInLayerStrategy::ShouldRaise(const SlotSymbolStrategy& symbol) const {
    if (!symbol.CurrentSymbolName.empty()) return symbol.CurrentSymbolName == SymbolName;
    const SceneObject* art = symbol.SlotSymbolObject->Find(SymbolName);
    return art && art->IsActive();
}

void AdjustSymbolsOrderInLayerStrategy::AdjustSymbolInReelOrderInLayer(const SlotReelStrategy& reel) {
    if (SymbolName.empty()) return;
    int32_t by = 0;
    for (const SlotSymbolStrategy* symbol : reel.VisibleSymbols()) {
        if (!ShouldRaise(*symbol)) continue;
        by += OrderDelta;
        const Among among = IncludeInactiveComponents ? Among::All : Among::Active;
        for (Graphic* graphic : symbol->SlotSymbolObject->GetAllBelow<Graphic>(among)) {
            const auto known = std::ranges::find(_raised, graphic, [](const Raised& r) { return r.graphic.Get(); });
            const int32_t before = known == _raised.end() ? 0 : std::exchange(known->by, by);
            if (known == _raised.end()) _raised.push_back({graphic, by});
            graphic->_order += by - before;
        }
    }
}

void AdjustSymbolsOrderInLayerStrategy::AdjustSymbolInReelSetOrderInLayer() {
    if (!ReelSetStrategy) return;
    for (const auto& reel : ReelSetStrategy->SlotReelStrategies) AdjustSymbolInReelOrderInLayer(*reel);
}

void AdjustSymbolsOrderInLayerStrategy::ResetAllSymbolOrderInLayer() {
    for (const Raised& raised : std::exchange(_raised, {}))
        if (raised.graphic) raised.graphic->_order -= raised.by;
}

Routine AdjustSymbolOrderInLayerReelSubStrategy::OnReelStart() {
    if (AdjustSymbolsOrderInLayerStrategy) AdjustSymbolsOrderInLayerStrategy->ResetAllSymbolOrderInLayer();
    co_await NextFrame();
}
Routine AdjustSymbolOrderInLayerReelSubStrategy::OnReelStop() {
    if (AdjustSymbolsOrderInLayerStrategy)
        AdjustSymbolsOrderInLayerStrategy->AdjustSymbolInReelOrderInLayer(*SlotReelStgy);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
