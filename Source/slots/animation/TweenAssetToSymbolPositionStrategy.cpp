#include "slots/animation/TweenAssetToSymbolPositionStrategy.h"

#include "slots/effects/BezierCurve.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TweenAssetToSymbolPositionStrategy, TweenAssetPositionStrategy,
            (ReelSet, ReelAndSymbolIndicesGetter, SwapSymbolStrategy, AnimateSymbolStrategy, TweenObjectsParent,
             CuePointSymbolAnimationName, TweenType, BezierHeightMin, BezierHeightMax, WaitBeforeSwap,
             WaitBeforeDeactivation, WaitForSwapSymbolStrategy),
            (TweenToSymbolPositionOnReel, TweenGroupFromSymbolPositionToRevealOutcomes))

bool TweenAssetToSymbolPositionStrategy::IsAnythingRevealed() const {
    const auto model = Model<RevealOutcomesModelStrategy>();
    return model && !model->PossibleWildFeature.empty();
}

TweenAssetToSymbolPositionStrategy::Symbols
TweenAssetToSymbolPositionStrategy::RevealedSymbols(const SlotSymbolStrategy* startingSymbol) const {
    const NumberRows rows = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PerReelRowIndicesForOverlay;
    if (!ReelSet || !IsAnythingRevealed()) return {};
    Symbols symbols;
    for (const auto [reel, symbol] : ReelAndSymbolIndicesGetter
                                         ? ReelAndSymbolIndicesGetter->GetReelAndSymbolIndices(startingSymbol, rows)
                                         : AReelAndSymbolIndicesGetter::AllPlaces(rows)) {
        if (reel < 0 || reel >= std::ssize(ReelSet->SlotReelStrategies)) continue;
        const auto& all = ReelSet->SlotReelStrategies[static_cast<size_t>(reel)]->SlotSymbolStrategies;
        if (symbol >= 0 && symbol < std::ssize(all)) symbols.push_back(all[static_cast<size_t>(symbol)]);
    }
    return symbols;
}

SlotSymbolStrategy* TweenAssetToSymbolPositionStrategy::SlotReelSymbolAtPosition(int32_t reel,
                                                                                 const std::string& symbolName) const {
    if (!ReelSet || symbolName.empty() || reel < 0 || reel >= std::ssize(ReelSet->SlotReelStrategies)) return nullptr;
    for (const auto& symbol : ReelSet->SlotReelStrategies[static_cast<size_t>(reel)]->SlotSymbolStrategies)
        if (symbol->CurrentSymbolName == symbolName && symbol->ReelIndex >= 0) return symbol.Get();
    return nullptr;
}

Vec3 TweenAssetToSymbolPositionStrategy::TargetPosition(const SceneObject& object, const SceneObject& symbol,
                                                        const std::string& mode) const {
    const Vec3 from = object.WorldPosition(), to = symbol.WorldPosition();
    if (mode == "row" || mode == "Row") return {from.x, to.y, from.z};
    if (mode == "column" || mode == "Column") return {to.x, from.y, from.z};
    return {to.x, to.y, from.z};
}

Routine TweenAssetToSymbolPositionStrategy::TweenToSymbol(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol,
                                                          Flight flight) {
    if (!object || !symbol) co_return;
    const Vec3 to = TargetPosition(*object, *symbol->SlotSymbolObject, flight.mode);
    if (Duration <= 0) {
        object->SetWorldPosition(to);
    } else if (TweenType == "Bezier") {
        const Vec3 end = symbol->WorldPosition();
        Vec3 top = Lerp(object->WorldPosition(), end, 0.5f);
        top.y += Lerp(static_cast<float>(BezierHeightMin), end.y + static_cast<float>(BezierHeightMax),
                      Game().Random.Float());
        co_await BezierAnimation(*object, Duration, to, top, top);
    } else {
        co_await TweenWorldPosition(*object, Duration, to);
    }
    if (WaitBeforeSwap > 0) co_await TimeSpan::FromSeconds(WaitBeforeSwap);
    if (!flight.hasCuePoint) co_return;
    if (WaitForSwapSymbolStrategy)
        co_await PlayCuePoint(symbol);
    else
        StartRoutine(PlayCuePoint(symbol));
}

Routine TweenAssetToSymbolPositionStrategy::PlayCuePoint(Handle<SlotSymbolStrategy> symbol) {
    if (SwapSymbolStrategy && symbol) co_await SwapSymbolStrategy->SwapSymbolAsset(symbol, true);
    if (AnimateSymbolStrategy && symbol) {
        AnimateSymbolStrategy->Init(*symbol);
        AnimateSymbolStrategy->PlayState(*symbol, CuePointSymbolAnimationName);
    }
    co_await NextFrame();
}

Routine TweenAssetToSymbolPositionStrategy::PlayToRevealOutcomePosition(Words words) {
    if (!TweenObject) co_return;
    Symbols symbols = RevealedSymbols(nullptr);
    if (Word(words, 0) != "all" && symbols.size() > 1) symbols.resize(1);
    co_await FlyToEach(symbols, {.mode = Word(words, 2), .hasCuePoint = Word(words, 1, false)});
}

Routine TweenAssetToSymbolPositionStrategy::FlyToEach(Symbols symbols, Flight flight) {
    for (const auto& symbol : symbols) co_await TweenToSymbol(TweenObject, symbol, flight);
}

Routine TweenAssetToSymbolPositionStrategy::TweenToSymbolPositionOnReel(Words words) {
    SlotSymbolStrategy* symbol = SlotReelSymbolAtPosition(Word(words, 0, 0), Word(words, 1));
    co_await TweenToSymbol(TweenObject, symbol, {.mode = Word(words, 3), .hasCuePoint = Word(words, 2, false)});
}

Routine TweenAssetToSymbolPositionStrategy::TweenGroupFromSymbolPositionToRevealOutcomes(Words words) {
    if ((!TweenObject && !TweenObjectsParent) || !IsAnythingRevealed()) co_return;
    const SlotSymbolStrategy* start = SlotReelSymbolAtPosition(Word(words, 0, 0), Word(words, 1));
    const Symbols symbols = RevealedSymbols(start);
    const Flight flight{.mode = Word(words, 3), .hasCuePoint = Word(words, 2, false)};
    if (!TweenObject) {
        co_await FlyAsGroup(start, symbols, flight);
    } else {
        if (start) TweenObject->SetWorldPosition(start->WorldPosition());
        TweenObject->SetActive(true);
        co_await FlyToEach(symbols, flight);
        if (TweenObject) TweenObject->SetActive(false);
        co_await NextFrame();
    }
    co_await NextFrame();
}

Routine TweenAssetToSymbolPositionStrategy::FlyAsGroup(const SlotSymbolStrategy* start, Symbols symbols,
                                                       Flight flight) {
    const auto& children = TweenObjectsParent->Children();
    std::vector<Handle<SceneObject>> flying; // one for each symbol, unless there are fewer children
    for (size_t i = 0; i < std::min(symbols.size(), children.size()); ++i) flying.emplace_back(children[i].Get());

    const auto group = std::make_shared<int>(); // each flight holds a reference until it ends or is stopped
    for (size_t i = 0; i < flying.size(); ++i) {
        if (start) flying[i]->SetWorldPosition(start->WorldPosition());
        flying[i]->SetActive(true);
        StartRoutine(FlyInGroup(flying[i], symbols[i], flight, group));
    }
    while (group.use_count() > 1) co_await NextFrame();
    if (WaitBeforeDeactivation > 0) co_await TimeSpan::FromSeconds(WaitBeforeDeactivation);
    for (const auto& object : flying)
        if (object) object->SetActive(false);
    co_await NextFrame();
}

Routine TweenAssetToSymbolPositionStrategy::FlyInGroup(Handle<SceneObject> object, Handle<SlotSymbolStrategy> symbol,
                                                       Flight flight, std::shared_ptr<int> group) {
    const auto heldByFlight = std::move(group); // released when the flight ends, not when the routine is destroyed
    co_await TweenToSymbol(object, symbol, flight);
}

} // namespace ZodaDerira2::Strategies
