#include "slots/wins/BlockingPanelStrategy.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(BlockingPanelStrategy, AWinCyclerSubStrategy,
            (PaylineObject, BundleName, BlockingPanelPath, BlockingPanelZ, HighlightingSymbolZ,
             BlockingPanelLayerIndex),
            (ShowBlockingPanel, HideBlockingPanel))
QZ_STRATEGY(MultiSlotsBlockingPanelStrategy, BlockingPanelStrategy,
            (MultiSlotsReelSetUtilityStrategy, UseBlockingPanelsInMPF, BlockingPanelsContainer, BlockingPanelBundle,
             PanelOffset, MinimumBonusHighlightSymbolCount, BonusSymbolNames),
            (SetPreZPosForAllSymbols))

Routine BlockingPanelStrategy::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    co_await AWinCyclerSubStrategy::Init(std::move(reels), resolveSpeed, waitTime);
    _paylines = Paylines(Game());
    _depths.clear();
    for (const auto& panel : std::exchange(_panels, {}))
        if (panel && !HasReadyPanels()) GetWorld().Destroy(*panel);
    for (const auto& reel : SlotReelStrategies)
        for (const auto& symbol : reel->SlotSymbolStrategies)
            _depths.emplace_back(symbol->SlotSymbolObject, symbol->SlotSymbolObject->Place.depth);

    co_await BuildPanels();
    SetPanelsActive(false);
}

Routine BlockingPanelStrategy::BuildPanels() {
    Ref<SceneObject> panel;
    co_await BuildSceneObject(
        *this, BundleName, BlockingPanelPath, panel,
        {.parent = PaylineObject.Get(), .offset = {0, 0, BlockingPanelZ}, .layer = BlockingPanelLayerIndex});
    _panels.emplace_back(panel.Get());
}

void BlockingPanelStrategy::SetPanelsActive(bool isActive) const {
    for (const auto& panel : _panels)
        if (panel) panel->SetActive(isActive);
}

void BlockingPanelStrategy::Raise(const SlotSymbolStrategy& symbol, int32_t highlight) {
    const auto& object = symbol.SlotSymbolObject;
    const auto raised = std::ranges::find(_raised, object, &Raised::symbol);
    _raised.push_back({object, raised == _raised.end() ? object->Place.depth : raised->depth, highlight});
    object->Place.depth = HighlightingSymbolZ;
}

void BlockingPanelStrategy::Lower(int32_t highlight) {
    const std::vector<Raised> before = _raised;
    std::erase_if(_raised, [&](const Raised& raised) { return raised.highlight == highlight; });
    for (const Raised& raised : before)
        if (raised.symbol && std::ranges::find(_raised, raised.symbol, &Raised::symbol) == _raised.end())
            raised.symbol->Place.depth = raised.depth;
}

// Runs the outcome in a separate routine, so that EndCycleOutcomes can stop it. The caller then continues.
Routine BlockingPanelStrategy::PlayOutcome(Routine outcome) {
    _outcome = StartRoutine(std::move(outcome));
    co_await Game().WhenEnded(_outcome);
}
Routine BlockingPanelStrategy::CyclePaylineOutcome(PaylineWin win) { return PlayOutcome(TraceSinglePayline(win)); }
Routine BlockingPanelStrategy::CycleScatterPayOutcome(SingleScatterPayModelStrategy win) {
    return PlayOutcome(HighlightSymbols(PlacesOf(win)));
}
Routine BlockingPanelStrategy::CycleWaysWinOutcome(SingleWaysModelStrategy win) {
    return PlayOutcome(HighlightSymbols(PlacesOf(win)));
}

// Takes the same time regardless of which reels have won.
Routine BlockingPanelStrategy::TraceSinglePayline(PaylineWin win) {
    const auto* rows = _paylines.RowsOf(win.line);
    const size_t reels = rows ? rows->size() : 0; // copied, because the lines may be replaced during the waits
    if (reels == 0) co_return;
    const std::vector<ReelRow> places = _paylines.PlacesOf(win);
    const TimeSpan each = TimeSpan::FromSeconds(ResolveSpeed / static_cast<float>(reels));
    const int32_t highlight = ++_lastHighlight;
    SetPanelsActive(true);
    for (size_t reel = 0, next = 0; reel < reels; ++reel) {
        const bool hasWon = next < places.size() && (win.reels >> reel & 1);
        const SlotSymbolStrategy* symbol = hasWon ? SymbolAt(places[next++]) : nullptr;
        if (symbol) Raise(*symbol, highlight);
        co_await each;
    }
    co_await TimeSpan::FromSeconds(WaitTime);
    Lower(highlight);
}

Routine BlockingPanelStrategy::HighlightSymbols(std::vector<ReelRow> places) {
    const auto sendEvents = [&](ArtEvent event) {
        for (const ReelRow& place : places) DispatchEvent(event, std::vector<int32_t>{place.reel, place.row});
    };
    const int32_t highlight = ++_lastHighlight;
    SetPanelsActive(true);
    for (const ReelRow& place : places)
        if (const SlotSymbolStrategy* symbol = SymbolAt(place)) Raise(*symbol, highlight);
    sendEvents(ArtEvent::SYMBOL_PAYLINE_ACTIVE);
    co_await TimeSpan::FromSeconds(WaitTime + ResolveSpeed);
    sendEvents(ArtEvent::SYMBOL_PAYLINE_INACTIVE);
    Lower(highlight);
}

Routine BlockingPanelStrategy::ShowBonusHighlight() {
    std::vector<const SlotSymbolStrategy*> symbols;
    int32_t count = 0;
    for (const auto& reel : SlotReelStrategies)
        for (const SlotSymbolStrategy* symbol : reel->VisibleSymbols())
            if (const int32_t bonuses = CountBonuses(symbol->CurrentSymbolName)) {
                symbols.push_back(symbol);
                count += bonuses;
            }
    SetPanelsActive(true);
    if (count >= _minBonusSymbols)
        for (const SlotSymbolStrategy* symbol : symbols) Raise(*symbol, cBonusHighlight);
    co_await NextFrame();
}

Routine BlockingPanelStrategy::HideBonusHighlight() {
    SetPanelsActive(false);
    Lower(cBonusHighlight);
    co_await NextFrame();
}

Routine BlockingPanelStrategy::EndCycleOutcomes() {
    StopRoutine(_outcome);
    Undim();
    co_await NextFrame();
}

void BlockingPanelStrategy::Undim() {
    SetPanelsActive(false);
    for (const auto& [symbol, depth] : _depths)
        if (symbol) symbol->Place.depth = depth;
    _raised.clear();
}

Routine MultiSlotsBlockingPanelStrategy::BuildPanels() {
    if (!MultiSlotsReelSetUtilityStrategy) co_return;
    MultiSlotsReelSetUtilityStrategy->Init(static_cast<int32_t>(SlotReelStrategies.size()));
    _paylines = Paylines(Game(), *MultiSlotsReelSetUtilityStrategy);
    if (HasReadyPanels()) {
        for (const auto& panel : BlockingPanelsContainer->Children()) _panels.emplace_back(panel.Get());
        co_return;
    }
    const auto* playfields = MultiSlotsReelSetUtilityStrategy->SceneObjectContainerList.Get();
    if (!playfields) co_return;
    for (const auto& playfield : std::vector(playfields->SceneObjects)) {
        Ref<SceneObject> panel;
        co_await BuildSceneObject(*this, BlockingPanelBundle, BlockingPanelPath, panel,
                                  {.parent = playfield.Get(), .offset = PanelOffset});
        if (panel && playfield) panel->Layer = playfield->Layer;
        _panels.emplace_back(panel.Get());
    }
}

Routine MultiSlotsBlockingPanelStrategy::CyclePaylineOutcome(PaylineWin win) {
    const auto* playfields = MultiSlotsReelSetUtilityStrategy.Get();
    const int32_t playfield =
        playfields ? playfields->ActivePlayfieldIndexFromPaylineIndex(static_cast<int32_t>(win.line)) : 0;
    if (playfield < std::ssize(_panels)) _latestPanel = _panels[static_cast<size_t>(playfield)];
    return BlockingPanelStrategy::CyclePaylineOutcome(win);
}

int32_t MultiSlotsBlockingPanelStrategy::CountBonuses(const std::string& symbolName) const {
    if (BonusSymbolNames.empty()) return BlockingPanelStrategy::CountBonuses(symbolName);
    return static_cast<int32_t>(std::ranges::count_if(
        BonusSymbolNames, [&](const auto& name) { return symbolName.find(name) != std::string::npos; }));
}

Routine MultiSlotsBlockingPanelStrategy::ShowBonusHighlight() {
    _minBonusSymbols = MinimumBonusHighlightSymbolCount;
    return BlockingPanelStrategy::ShowBonusHighlight();
}

Routine MultiSlotsBlockingPanelStrategy::SetPreZPosForAllSymbols(Words words) {
    if (const auto depth = TryParse<float>(Word(words, 0, "0")))
        for (Raised& raised : _raised) raised.depth = *depth;
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
