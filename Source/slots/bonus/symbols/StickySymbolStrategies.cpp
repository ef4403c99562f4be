#include "slots/bonus/symbols/StickySymbolStrategies.h"

#include "slots/model/SymbolModels.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

using namespace ModelStrategies;

QZ_STRATEGY(StickySymbolBonusStrategy, AOverlaySymbolBonusStrategy, (), (ResetAnimators))
QZ_STRATEGY(StickySymbolStrategy, StickySymbolBonusStrategy, (SymbolLocksModelName), ())

void StickySymbolBonusStrategy::AddStuckSymbol(SlotSymbolStrategy& symbol) {
    symbol.State = ActiveState;
    symbol.State2 = IdleState;
    _stuck.emplace_back(&symbol);
}

void StickySymbolBonusStrategy::StickSymbols(int32_t reel, const std::vector<int32_t>& rows) {
    for (auto* symbol : OverlayController->ActivateSymbols(reel, SymbolName, rows, true)) AddStuckSymbol(*symbol);
}

void StickySymbolBonusStrategy::ShowBonusSymbol() {
    const auto overlays = Model<OverlayModelStrategy>();
    if (!overlays) return;
    for (const ReelLock& lock : overlays->processedOverlay.StickySymbolOverlay) StickSymbols(lock.reel, lock.lockRows);
}

void StickySymbolBonusStrategy::ResetAnimators() {
    if (IdleState.empty()) return;
    for (const auto& symbol : _stuck)
        if (symbol) PlayAnimation(FindAnimator(*symbol), IdleState);
}

void StickySymbolBonusStrategy::CleanUp() {
    AOverlaySymbolBonusStrategy::CleanUp();
    _stuck.clear();
}

void StickySymbolStrategy::ShowBonusSymbol() {
    const auto locks = Model<SymbolLocksModelStrategy>();
    if (!locks) return;
    int32_t reel = 0;
    for (const Numbers& rows : locks->PossibleSymbolLocks) StickSymbols(reel++, rows);
}

void StickySymbolStrategy::CleanUp() {
    StickySymbolBonusStrategy::CleanUp();
    if (const auto locks = Model<SymbolLocksModelStrategy>(SymbolLocksModelName)) locks->PossibleSymbolLocks.clear();
}

} // namespace ZodaDerira2::Strategies
