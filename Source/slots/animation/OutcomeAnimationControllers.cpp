#include "slots/animation/OutcomeAnimationControllers.h"

#include "runtime/text/Strings.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(OutcomeAnimationControllerStrategy, AnimationControllerStrategy,
            (SwapSymbolStrategy, AnimateSymbolSubStrategy, ReelSet), (PlayAnimationAtOutcomeReelPosition))
QZ_STRATEGY(MultiOutcomeAnimationControllerStrategy, OutcomeAnimationControllerStrategy, (),
            (PlayAnimationsAtOutcomeReels))

int32_t OutcomeAnimationControllerStrategy::FirstRevealedRow() const {
    if (!ReelSet) {
        QzLogger::LogError("Slots", "[ReelIndexToPlayAnimation] Reel Set reference does not exist.");
        return -1;
    }
    for (const Numbers& rows : RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PerReelRowIndicesForOverlay)
        if (!rows.empty()) return rows.front() + 1;
    return -1;
}

Routine OutcomeAnimationControllerStrategy::PlayAnimationAtOutcomeReelPosition(Words words) {
    const auto revealed = Model<RevealOutcomesModelStrategy>();
    if (!revealed || revealed->PossibleWildFeature.empty()) {
        QzLogger::LogError("Slots", "[PlayAnimationAtOutcomeReelPosition] Reveal Outcome doesn't exist.");
        co_return;
    }
    const int32_t row = FirstRevealedRow();
    if (row == -1)
        QzLogger::LogError("Slots", "[PlayAnimationAtOutcomeReelPosition] Reel Index is invalid.");
    else
        co_await Play({Word(words, 0) + std::to_string(row) + Word(words, 1)});
}

SlotSymbolStrategy* OutcomeAnimationControllerStrategy::SlotSymbolDisplayed(std::string_view symbolName,
                                                                            int32_t reel) const {
    if (!ReelSet) {
        QzLogger::LogError("Slots", "[SlotSymbolDisplayed] Reel Set reference does not exist.");
        return nullptr;
    }
    if (reel >= std::ssize(ReelSet->SlotReelStrategies)) {
        QzLogger::LogError("Slots", "[SlotSymbolDisplayed] Reel Index is invalid.");
        return nullptr;
    }
    for (const auto& symbol : ReelSet->SlotReelStrategies[static_cast<size_t>(reel)]->SlotSymbolStrategies)
        if (symbol->CurrentSymbolName == symbolName) return symbol.Get();
    return nullptr;
}

// `text` has the form "Reel3_WILD_Glow_CuePoint".
void OutcomeAnimationControllerStrategy::HandleCuePointStrategies(const std::string& text) {
    if (SwapSymbolStrategy) {
        std::string reel = text;
        for (size_t at; !CuePointEventName.empty() && (at = reel.find(CuePointEventName)) != std::string::npos;)
            reel.erase(at, CuePointEventName.size());
        SwapSymbolStrategy->StartRoutine(SwapSymbolStrategy->SwapSymbolAssetOnReelFromRevealOutcomeResult({reel}));
    }
    if (!AnimateSymbolSubStrategy) return;
    const auto parts = Split(text, '_');
    if (parts.size() < 3)
        return QzLogger::LogError("Slots", "[HandleCuePointStrategies] Animation name doesn't exist from animation "
                                           "event [ReelIndex_SymbolName_AnimationName_CuePoint].");
    const int32_t reel = parts[0].size() > 4 ? TryParse<int32_t>(parts[0].substr(4, 1)).value_or(0) : 0;
    SlotSymbolStrategy* symbol = SlotSymbolDisplayed(parts[1], reel);
    if (!symbol)
        return QzLogger::LogError("Slots",
                                  "[HandleCuePointStrategies] Slot Symbol has no reference for cue point animation.");
    if (auto* animator = symbol->SlotSymbolObject->Get<Animator>()) animator->SetEnabled(false);
    AnimateSymbolSubStrategy->Init(*symbol);
    AnimateSymbolSubStrategy->PlayState(*symbol, std::string(parts[2]));
}

Routine MultiOutcomeAnimationControllerStrategy::PlayAnimationsAtOutcomeReels(Words words) {
    const NumberRows rows = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PerReelRowIndicesForOverlay;
    _playedState = Word(words, 0);
    EndAllAnimations();
    for (size_t reel = 0; reel < std::min(rows.size(), AnimationObjectList.size()); ++reel) {
        SceneObject* object = AnimationObjectList[reel].Get();
        if (!object || rows[reel].empty()) continue;
        object->SetActive(true);
        auto* animator = object->Get<Animator>();
        if (_playedState.empty() || !PlayAnimation(animator, _playedState)) continue;
        if (auto* events = object->Get<AnimationEvents>()) events->AnimatorStringEventListener.Add(_onText);
        _playing.push_back({object, static_cast<int32_t>(reel), ClipWatch(animator, _playedState)});
    }
    while (!_playing.empty()) {
        co_await NextFrame();
        for (size_t i = _playing.size(); i-- > 0;) {
            if (!_playing[i].clip.HasEnded()) continue;
            QzLogger::LogWarning("Slots", "{0}: the state {1} has ended without sending \"{1}{2}\".", Owner().Name,
                                 _playedState, AnimationCompleteEventName);
            EndAnimation(_playing[i]);
            _playing.erase(_playing.begin() + static_cast<ptrdiff_t>(i));
        }
    }
}

void MultiOutcomeAnimationControllerStrategy::HandleAnimatorStringEvent(Ref<Animator> animator, std::string text) {
    const auto found = std::ranges::find_if(
        _playing, [&](const Playing& each) { return each.object && each.object->Get<Animator>() == animator.Get(); });
    if (found == _playing.end()) return;
    if (text == _playedState + AnimationCompleteEventName) {
        EndAnimation(*found);
        _playing.erase(found);
        return;
    }
    const bool isCue = text.starts_with(CuePointEventName);
    const auto row = isCue ? TryParse<int32_t>(text.substr(CuePointEventName.size())) : std::nullopt;
    if (!row)
        QzLogger::LogError("Slots", "{0}: \"{1}\" names no row.", Owner().Name, text);
    else if (SwapSymbolStrategy)
        SwapSymbolStrategy->SwapSymbolAtLocation(found->reel, *row);
}

void MultiOutcomeAnimationControllerStrategy::EndAllAnimations() {
    for (const Playing& playing : std::exchange(_playing, {})) EndAnimation(playing);
}
void MultiOutcomeAnimationControllerStrategy::EndAnimation(const Playing& playing) {
    if (!playing.object) return;
    if (auto* events = playing.object->Get<AnimationEvents>()) events->AnimatorStringEventListener.Remove(_onText);
    playing.object->SetActive(false);
}

} // namespace ZodaDerira2::Strategies
