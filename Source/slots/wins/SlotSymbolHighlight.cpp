#include "slots/wins/SlotSymbolHighlight.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SlotSymbolHighlight, AWinCyclerSubStrategy, (BonusTriggerReelIndexOrder), ())
QZ_STRATEGY(MultiSlotsSlotSymbolHighlight, SlotSymbolHighlight,
            (MultiSlotsReelSetUtilityStrategy, BonusSymbolNames, MinimumBonusSymbolTriggerCount), ())
QZ_STRATEGY(SlotSymbolHighlightOverlay, SlotSymbolHighlight, (OverlayController), ())

Routine SlotSymbolHighlight::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    _paylines = Paylines(Game());
    return AWinCyclerSubStrategy::Init(std::move(reels), resolveSpeed, waitTime);
}

Routine SlotSymbolHighlight::Play(Routine highlight) {
    _running = StartRoutine(std::move(highlight));
    co_await Game().WhenEnded(_running);
}

void SlotSymbolHighlight::Light(SlotSymbolStrategy& symbol) {
    _lit.emplace_back(&symbol);
    symbol.ShowHighlight();
}
void SlotSymbolHighlight::StopHighlightingSymbols() {
    for (const auto& symbol : std::exchange(_lit, {}))
        if (symbol) symbol->HideHighlight();
}

// Takes ResolveSpeed + WaitTime seconds, regardless of how many of the line's symbols have won.
Routine SlotSymbolHighlight::HighlightLine(PaylineWin win, bool sendsEvents) {
    const auto* rows = _paylines.RowsOf(win.line);
    const float step = rows && !rows->empty() ? ResolveSpeed / static_cast<float>(rows->size()) : 0;
    float passed = 0;
    std::vector<std::vector<int32_t>> announced;
    for (const ReelRow& place : _paylines.PlacesOf(win)) {
        SlotSymbolStrategy* symbol = SymbolToLight(place);
        if (!symbol) continue;
        Light(*symbol);
        if (sendsEvents) {
            announced.push_back({symbol->ReelIndex, symbol->RowIndex});
            DispatchEvent(ArtEvent::SYMBOL_PAYLINE_ACTIVE, announced.back());
        }
        if (step > 0) co_await TimeSpan::FromSeconds(step);
        passed += step;
    }
    co_await TimeSpan::FromSeconds(WaitTime + ResolveSpeed - passed);
    for (const auto& symbol : announced) DispatchEvent(ArtEvent::SYMBOL_PAYLINE_INACTIVE, symbol);
    StopHighlightingSymbols();
}

Routine SlotSymbolHighlight::HighlightSymbols(std::vector<ReelRow> places) {
    for (const ReelRow& place : places)
        if (auto* symbol = SymbolAt(place)) Light(*symbol);
    co_await TimeSpan::FromSeconds(WaitTime + ResolveSpeed);
    StopHighlightingSymbols();
}

Routine SlotSymbolHighlight::StopAndCallOnAllSymbols(void (SlotSymbolStrategy::*method)()) {
    StopRoutine(_running);
    for (const auto& reel : SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies) ((*symbol).*method)();
    co_await NextFrame();
}
Routine SlotSymbolHighlight::EndCycleOutcomes() { return StopAndCallOnAllSymbols(&SlotSymbolStrategy::HideHighlight); }
Routine SlotSymbolHighlight::CleanUp() { return StopAndCallOnAllSymbols(&SlotSymbolStrategy::CleanUp); }

Routine SlotSymbolHighlight::ShowBonusHighlight() {
    for (SlotSymbolStrategy* symbol : FindBonusSymbols()) Light(*symbol);
    co_await TimeSpan::FromSeconds(WaitTime);
}
Routine SlotSymbolHighlight::HideBonusHighlight() {
    StopHighlightingSymbols();
    co_await NextFrame();
}

static ptrdiff_t CountParts(const SlotSymbolStrategy& symbol, const Words& parts) {
    return std::ranges::count_if(parts, [&](const std::string& part) {
        return !part.empty() && symbol.CurrentSymbolName.find(part) != std::string::npos;
    });
}

std::vector<SlotSymbolStrategy*> SlotSymbolHighlight::FindBonusSymbols() const {
    std::vector<SlotSymbolStrategy*> found;
    const auto& order = BonusTriggerReelIndexOrder;
    for (int32_t reel = 0; reel < std::ssize(SlotReelStrategies); ++reel)
        for (SlotSymbolStrategy* symbol : SlotReelStrategies[static_cast<size_t>(reel)]->VisibleSymbols())
            if (CountParts(*symbol, {BonusSymbolName}) > 0 &&
                (order.empty() || (found.size() < order.size() && order[found.size()] == reel)))
                found.push_back(symbol);
    return found;
}

SlotSymbolStrategy* SlotSymbolHighlightOverlay::SymbolToLight(const ReelRow& place) const {
    const bool isThere = OverlayController && OverlayController->IsShown(place.reel, place.row);
    return isThere ? OverlayController->GetOverlaySlotSymbol(place.reel, place.row) : nullptr;
}

Routine SlotSymbolHighlightOverlay::EndCycleOutcomes() {
    StopRoutine(_running);
    StopHighlightingSymbols();
    co_await NextFrame();
}

Routine MultiSlotsSlotSymbolHighlight::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    const auto count = static_cast<int32_t>(reels.size());
    co_await SlotSymbolHighlight::Init(std::move(reels), resolveSpeed, waitTime);
    if (!MultiSlotsReelSetUtilityStrategy) co_return;
    MultiSlotsReelSetUtilityStrategy->Init(count);
    _paylines = Paylines(Game(), *MultiSlotsReelSetUtilityStrategy);
}

std::vector<SlotSymbolStrategy*> MultiSlotsSlotSymbolHighlight::FindBonusSymbols() const {
    const Words names = BonusSymbolNames.empty() ? Words{BonusSymbolName} : BonusSymbolNames;
    std::vector<std::vector<SlotSymbolStrategy*>> playfields;
    for (size_t reel = 0; reel < SlotReelStrategies.size(); ++reel) {
        const auto& utility = MultiSlotsReelSetUtilityStrategy;
        const auto playfield =
            static_cast<size_t>(utility ? utility->GetPlayfieldIndexFromReelIndex(static_cast<int32_t>(reel)) : 0);
        playfields.resize(std::max(playfields.size(), playfield + 1));
        for (SlotSymbolStrategy* symbol : SlotReelStrategies[reel]->VisibleSymbols())
            playfields[playfield].insert(playfields[playfield].end(), static_cast<size_t>(CountParts(*symbol, names)),
                                         symbol);
    }
    std::vector<SlotSymbolStrategy*> found;
    for (const auto& symbols : playfields)
        if (std::ssize(symbols) >= MinimumBonusSymbolTriggerCount)
            found.insert(found.end(), symbols.begin(), symbols.end());
    return found;
}

} // namespace ZodaDerira2::Strategies
