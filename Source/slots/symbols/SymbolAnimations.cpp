#include "slots/symbols/SymbolAnimations.h"

#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

void AnimateSymbolSubStrategy::Describe(DescriptionOf<AnimateSymbolSubStrategy>& type) {
    using Self = AnimateSymbolSubStrategy;
    type.Base<ASlotSymbolSubStrategy>();
    type.Constructor<>();
    type.Field("SlotSymbol", &Self::_symbol);
    QZ_EACH(QZ_RECORD_FIELD, AnimatorPath, TargetSymbol, AnimateState1, AnimateState2, ActiveStates)
    QZ_EACH(QZ_STRATEGY_METHOD, SetTargetSymbol, ClearTargetSymbol)
    DescribeMethod<&Self::AnimateLook>(type, "Animate");
}
QZ_STRATEGY(AnimateLoopingSymbolSubStrategy, AnimateSymbolSubStrategy, (DontResetIfNotHighlighted), ())
QZ_STRATEGY(ScatterBonusLoopingSymbolSubStrategy, AnimateLoopingSymbolSubStrategy, (), ())
void AnimateSymbolSubStrategy2::Describe(DescriptionOf<AnimateSymbolSubStrategy2>& type) {
    using Self = AnimateSymbolSubStrategy2;
    type.Base<ASlotSymbolSubStrategy>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, TargetSymbol, InitialAnimateState, AnimateState1, AnimateState2, OriginalState)
    DescribeMethod<&Self::AnimateLook>(type, "Animate");
}
QZ_STRATEGY(SendAnimationEventSymbolSubStrategy, ASlotSymbolSubStrategy, (SlotSymbol), (), "TargetSymbol")

// Values of State and State2 that mark symbols whose animation has begun. They needn't exist as animator states.
static constexpr const char *cIsLooping = "Looping", *cHasBegun = "InitialAnimateStatePlayed";

void PlaySymbolAnimation(const SlotSymbolStrategy& symbol, const std::string& symbolName, const std::string& state,
                         const std::string& path) {
    const auto* look = symbol.SymbolDictionary.Find(symbolName);
    const SceneObject* object = look ? look->Get() : symbol.SlotSymbolObject->Find(symbolName);
    if (object && !path.empty()) object = object->Find(path);
    auto* animator = object ? object->Get<Animator>() : nullptr;
    const bool isMark = state == cIsLooping || state == cHasBegun;
    if (!isMark || (animator && animator->HasState(state))) PlayAnimation(animator, state);
}

static void LogMissingAnimator(const SlotSymbolStrategy& symbol, const std::string& symbolName) {
    const auto* look = symbol.SymbolDictionary.Find(symbolName);
    if (look && *look && !(*look)->Get<Animator>())
        QzLogger::LogError("Slots", "SYMBOL: {0} does not have an animator.", symbolName);
}

bool AnimateSymbolSubStrategy::IsActiveState() const {
    return ActiveStates.empty() ||
           std::ranges::find(ActiveStates, Values().Get<std::string>("CurrentState")) != ActiveStates.end();
}

Routine AnimateSymbolSubStrategy::ShowHighlight(SlotSymbolStrategy& symbol) {
    _symbol = &symbol;
    if (!IsActiveState()) co_return;
    const std::string state = !symbol.State.empty() ? symbol.State : IsTarget(symbol) ? AnimateState1 : std::string();
    if (!state.empty()) PlayState(symbol, state);
    co_await NextFrame();
}

void AnimateSymbolSubStrategy::PlayEndState(const SlotSymbolStrategy& symbol) const {
    const std::string state = !symbol.State2.empty() ? symbol.State2 : IsTarget(symbol) ? AnimateState2 : std::string();
    if (!state.empty()) PlayState(symbol, state);
}

Routine AnimateSymbolSubStrategy::HideHighlight(SlotSymbolStrategy& symbol) {
    _symbol = &symbol;
    PlayEndState(symbol);
    co_await NextFrame();
}

Routine AnimateLoopingSymbolSubStrategy::ShowHighlight(SlotSymbolStrategy& symbol) {
    _symbol = &symbol;
    if (!symbol.State.empty() || !IsActiveState()) co_return;
    if (IsTarget(symbol) && !AnimateState1.empty()) {
        PlayState(symbol, AnimateState1);
        symbol.State = cIsLooping; // so that later highlights don't restart the animation
    }
    co_await NextFrame();
}

void AnimateLoopingSymbolSubStrategy::Play(const SlotSymbolStrategy& symbol, const std::string& symbolName,
                                           const std::string& state) const {
    LogMissingAnimator(symbol, symbolName);
    AnimateSymbolSubStrategy::Play(symbol, symbolName, state);
}

Routine AnimateLoopingSymbolSubStrategy::CleanUp(SlotSymbolStrategy& symbol) {
    _symbol = &symbol;
    if (!DontResetIfNotHighlighted || !symbol.State.empty()) {
        PlayEndState(symbol);
        symbol.State.clear();
    }
    co_await NextFrame();
}

void AnimateSymbolSubStrategy2::AnimateLook(const SlotSymbolStrategy& slotSymbol, const std::string& symbolName,
                                            const std::string& animation) const {
    LogMissingAnimator(slotSymbol, symbolName);
    PlaySymbolAnimation(slotSymbol, symbolName, animation);
}

Routine AnimateSymbolSubStrategy2::ShowHighlight(SlotSymbolStrategy& symbol) {
    if (symbol.CurrentSymbolName != TargetSymbol) co_return;
    const bool isFirst = std::exchange(symbol.State2, cHasBegun) != cHasBegun;
    Play(symbol, isFirst ? InitialAnimateState : AnimateState1);
}
Routine AnimateSymbolSubStrategy2::HideHighlight(SlotSymbolStrategy& symbol) {
    if (symbol.CurrentSymbolName == TargetSymbol && symbol.State2 == cHasBegun) Play(symbol, AnimateState2);
    co_return;
}
Routine AnimateSymbolSubStrategy2::CleanUp(SlotSymbolStrategy& symbol) {
    if (symbol.CurrentSymbolName == TargetSymbol) Play(symbol, OriginalState);
    if (symbol.State2 == cHasBegun) symbol.State2.clear();
    co_return;
}

void SendAnimationEventSymbolSubStrategy::OnSpinStop(SlotSymbolStrategy& symbol) {
    SlotSymbol = &symbol;
    if (symbol.RowIndex >= 0)
        DispatchEvent(ArtEvent::SYMBOL_FREESPIN_TRIGGER, std::vector<int32_t>{symbol.ReelIndex, symbol.RowIndex});
}

} // namespace ZodaDerira2::Strategies
