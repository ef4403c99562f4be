#include "slots/symbols/SwapSymbolStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(SwapSymbolStrategy, AViewStrategy,
            (ReelSet, SwapSymbolName, PreEffectsParentName, PostEffectsParentName, DoRandomPostEffect,
             UseRevealOutcomeSwapSymbolName),
            (SwapSymbolAssetOnReelFromRevealOutcomeResult, SwapAllSymbolAssetsFromRevealOutcomeResult,
             ResetEffectsFromRevealOutcomeResult, SwapSymbolAtLocation, SwapSymbolAsset, SwapSymbolsInReelSlot))
QZ_STRATEGY(SymbolSwapInReelSubStrategy, ASlotReelSubStrategy, (SwapSymbolStrategy),
            (SwapSymbolFromReelColumnLockOutcome))

std::vector<Handle<SlotSymbolStrategy>> SwapSymbolStrategy::ReelSetSymbolsToReveal() const {
    std::vector<Handle<SlotSymbolStrategy>> symbols;
    if (!ReelSet) return symbols;
    const NumberRows rows = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PerReelRowIndicesForOverlay;
    for (size_t reel = 0; reel < std::min(rows.size(), ReelSet->SlotReelStrategies.size()); ++reel)
        for (const int32_t row : rows[reel])
            if (auto* symbol = ReelSet->SlotReelStrategies[reel]->GetSlotSymbol(row)) symbols.emplace_back(symbol);
    return symbols;
}

template<class T> static void AddIfMissing(std::vector<Handle<T>>& known, T* object) {
    const auto isObject = [&](const Handle<T>& other) { return other.Get() == object; };
    if (std::ranges::none_of(known, isObject)) known.emplace_back(object);
}

// Restores the art, because the next stage may use the same symbols.
void SwapSymbolStrategy::Destroyed() {
    for (const auto& effect : _shownEffects)
        if (effect) effect->SetActive(false);
    for (const auto& animator : _disabledAnimators)
        if (animator) animator->SetEnabled(true);
}

// Returns the look of the new symbol. Also disables the animator, because its clip would reset the effects.
SceneObject* SwapSymbolStrategy::PrepareLookForEffects(const SlotSymbolStrategy& symbol) {
    if (auto* animator = symbol.SlotSymbolObject->Get<Animator>(); animator && animator->IsEnabled()) {
        AddIfMissing(_disabledAnimators, animator);
        animator->SetEnabled(false);
    }
    const auto* look = symbol.SymbolDictionary.Find(SwapSymbolName);
    return look ? look->Get() : nullptr;
}

void SwapSymbolStrategy::ShowEffect(const SlotSymbolStrategy& symbol, const Words& paths) {
    if (paths.empty()) return;
    const auto last = static_cast<int32_t>(paths.size()) - 1;
    const auto chosen = static_cast<size_t>(DoRandomPostEffect ? Game().Random.Range(0, last) : 0);
    SceneObject* look = PrepareLookForEffects(symbol);
    SceneObject* effect = look ? look->Find(paths[chosen]) : nullptr;
    if (!effect || effect->IsActiveSelf()) return;
    AddIfMissing(_shownEffects, effect);
    effect->SetActive(true);
}
void SwapSymbolStrategy::HideEffects(const SlotSymbolStrategy& symbol, const Words& paths) {
    if (paths.empty()) return;
    SceneObject* look = PrepareLookForEffects(symbol);
    for (const std::string& path : paths)
        if (SceneObject* effect = look ? look->Find(path) : nullptr) effect->SetActive(false);
}

Routine SwapSymbolStrategy::SwapSymbolAsset(Handle<SlotSymbolStrategy> symbol, bool showOverlay) {
    if (symbol->SymbolDictionary.Contains(SwapSymbolName)) {
        ShowEffect(*symbol, PreEffectsParentName);
        symbol->DisplaySymbol(SwapSymbolName, -1, -1, showOverlay);
        ShowEffect(*symbol, PostEffectsParentName);
    }
    co_await NextFrame();
}

Routine SwapSymbolStrategy::SwapSymbolsInReelSlot(Handle<SlotReelStrategy> reel) {
    const auto symbols = reel->SlotSymbolStrategies;
    for (const auto& symbol : symbols) {
        StartRoutine(SwapSymbolAsset(symbol, false));
        co_await NextFrame();
    }
}

void SwapSymbolStrategy::SwapSymbolAtLocation(int32_t reel, int32_t row) {
    const auto at = static_cast<size_t>(reel);
    const bool isThere = ReelSet && at < ReelSet->SlotReelStrategies.size();
    if (auto* symbol = isThere ? ReelSet->SlotReelStrategies[at]->GetSlotSymbol(row) : nullptr)
        StartRoutine(SwapSymbolAsset(symbol, false));
}

// The fifth character of the first word is the reel's index, as in "Reel3".
Routine SwapSymbolStrategy::SwapSymbolAssetOnReelFromRevealOutcomeResult(Words words) {
    const std::string name = Word(words, 0);
    const int32_t reel = name.size() > 4 ? TryParse<int32_t>(name.substr(4, 1)).value_or(-1) : -1;
    for (const auto& symbol : ReelSetSymbolsToReveal()) {
        if (reel != -1 && symbol->ReelIndex == reel) {
            if (Word(words, 1, true))
                co_await SwapSymbolAsset(symbol, false);
            else
                StartRoutine(SwapSymbolAsset(symbol, false));
        }
        co_await NextFrame();
    }
}

Routine SwapSymbolStrategy::SwapAllSymbolAssetsFromRevealOutcomeResult() {
    if (UseRevealOutcomeSwapSymbolName)
        SwapSymbolName = Word(RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).Aux, 0, SwapSymbolName);
    for (const auto& symbol : ReelSetSymbolsToReveal()) co_await SwapSymbolAsset(symbol, false);
}

Routine SwapSymbolStrategy::ResetEffectsFromRevealOutcomeResult() {
    for (const auto& symbol : ReelSetSymbolsToReveal()) {
        if (!symbol->SymbolDictionary.Contains(SwapSymbolName)) continue;
        HideEffects(*symbol, PreEffectsParentName);
        HideEffects(*symbol, PostEffectsParentName);
        co_await NextFrame();
    }
}

Routine SymbolSwapInReelSubStrategy::SwapSymbolFromReelColumnLockOutcome() {
    const auto model = Game().Models.Get<ReelColumnLockModelStrategy>();
    if (!model || !SwapSymbolStrategy) co_return;
    if (model->IsLocked(SlotReelStgy->ReelIndex)) {
        const auto symbols = SlotReelStgy->SlotSymbolStrategies;
        for (const auto& symbol : symbols) co_await SwapSymbolStrategy->SwapSymbolAsset(symbol, false);
    }
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
