#include "slots/reels/ReelSubStrategies.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Label.h"
#include "slots/model/SymbolModels.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AAnimateSymbolsInReelConditionStrategy, AViewStrategy, (), ())
QZ_STRATEGY(SymbolAtPositionsConditionStrategy, AAnimateSymbolsInReelConditionStrategy, (RowPositions), ())
QZ_STRATEGY(SymbolLandingValidConditionStrategy, AAnimateSymbolsInReelConditionStrategy,
            (ReelSet, SymbolName, MinValidSymbolCount), ())
QZ_STRATEGY(AnimateSymbolsInReelSubStrategy, ASlotReelSubStrategy,
            (SymbolsToAnimate, AnimatorPath, AnimationName, UseChildAnimator, AudioName, AudioVolume,
             PlayAudioOncePerReel, AnimateOnLandingConditions),
            (), "AnimateStrategyToUse")
QZ_STRATEGY(AudioOnModelTriggerReelSubStrategy, ASlotReelSubStrategy,
            (TriggerName, SoundEffectList, MusicLoopList, DoRandomMusic), ())
QZ_STRATEGY(SymbolMultiplierReelSubStrategy, ASlotReelSubStrategy, (MultiplierSymbolNames, MultiplierParentName), ())
QZ_STRATEGY(ReelColumnLockSpinSubStrategy, AReelSpinSubStrategy, (), ())
QZ_STRATEGY(ReelColumnLockAnimationCondition, AAnimationCuePointCondition, (), ())

bool SymbolAtPositionsConditionStrategy::Evaluate(const SlotSymbolStrategy& symbol) const {
    return std::ranges::find(RowPositions, symbol.RowIndex) != RowPositions.end();
}

bool SymbolLandingValidConditionStrategy::Evaluate(const SlotSymbolStrategy& symbol) const {
    int32_t count = 0;
    for (const auto& reel : ReelSet->SlotReelStrategies) {
        if (reel->ReelIndex == symbol.ReelIndex) break;
        count += reel->SymbolCount(SymbolName);
    }
    return count >= MinValidSymbolCount;
}

bool AnimateSymbolsInReelSubStrategy::EvaluateConditions(const SlotSymbolStrategy& symbol) const {
    return std::ranges::all_of(AnimateOnLandingConditions,
                               [&](const auto& condition) { return !condition || condition->Evaluate(symbol); });
}

Routine AnimateSymbolsInReelSubStrategy::OnReelStop() {
    const auto playSound = [&] {
        if (!AudioName.empty())
            DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = AudioName, .Volume = AudioVolume});
    };
    bool isAnyAnimated = false;
    const auto symbols = SlotReelStgy->SlotSymbolStrategies; // a copy, because scripts may change the list
    for (const auto& symbol : symbols) {
        const std::string& name = symbol->CurrentSymbolName;
        const auto* art = symbol->SymbolDictionary.Find(name);
        const bool isListed = std::ranges::find(SymbolsToAnimate, name) != SymbolsToAnimate.end();
        if (symbol->RowIndex < 0 || !isListed || (art && *art && !(*art)->IsActive()) || !EvaluateConditions(*symbol))
            continue;
        isAnyAnimated = true;
        if (!UseChildAnimator)
            PlaySymbolAnimation(*symbol, name, AnimationName, AnimatorPath);
        else
            PlayAnimation(symbol->SlotSymbolObject->GetBelow<Animator>(Among::Active), AnimationName);
        if (!PlayAudioOncePerReel) playSound();
    }
    if (isAnyAnimated && PlayAudioOncePerReel) playSound();
    co_await NextFrame();
}

Routine AudioOnModelTriggerReelSubStrategy::OnReelStart() {
    if (!MusicLoopList.empty())
        DispatchEvent(CoreEvents::SOUND_EVENT,
                      SoundEventData{.Handler = SoundEventHandler::StopLoopingSoundEffect, .SoundName = Music()});
    co_await NextFrame();
}

Routine AudioOnModelTriggerReelSubStrategy::OnReelStop() {
    if (Game().Models.IsTriggered(TriggerName)) {
        if (!MusicLoopList.empty()) {
            const auto last = static_cast<int32_t>(MusicLoopList.size()) - 1;
            if (DoRandomMusic) _music = static_cast<size_t>(Game().Random.Range(0, last));
            DispatchEvent(CoreEvents::SOUND_EVENT,
                          SoundEventData{.Handler = SoundEventHandler::LoopSoundEffect, .SoundName = Music()});
        }
        for (const std::string& name : Words(SoundEffectList)) PlaySound(name);
    }
    co_await NextFrame();
}

std::vector<SceneObject*> SymbolMultiplierReelSubStrategy::FindLabels() const {
    std::vector<SceneObject*> labels;
    for (const auto& symbol : SlotReelStgy->SlotSymbolStrategies) {
        const std::string& name = symbol->CurrentSymbolName;
        const auto* art = symbol->SymbolDictionary.Find(name);
        const bool isListed = std::ranges::find(MultiplierSymbolNames, name) != MultiplierSymbolNames.end();
        if (symbol->RowIndex < 0 || !isListed || !art || !*art || !(*art)->IsActiveSelf()) continue;
        if (MultiplierParentName.empty())
            QzLogger::LogError("Slots", "Multiplier Parent Name Is Not Defined.");
        else if (SceneObject* label = (*art)->Find(MultiplierParentName))
            labels.push_back(label);
    }
    return labels;
}

Routine SymbolMultiplierReelSubStrategy::OnReelStart() {
    for (SceneObject* label : FindLabels()) label->SetActive(false);
    co_await NextFrame();
}

Routine SymbolMultiplierReelSubStrategy::OnReelStop() {
    if (const Numbers multiplier = RevealOutcomesModelStrategy::FirstOutcomeOf(Game()).PossibleMultiplier;
        !multiplier.empty())
        for (SceneObject* label : FindLabels()) {
            label->SetActive(true);
            if (auto* text = label->Get<Label>()) text->_text = std::to_string(multiplier[0]) + "X";
        }
    co_await NextFrame();
}

Routine ReelColumnLockSpinSubStrategy::DoSpinMiddle(ReelSpinStrategy& spin) {
    const auto model = Game().Models.Get<ReelColumnLockModelStrategy>();
    if (model && model->IsLocked(spin.Reel->ReelIndex))
        for (const auto& symbol : spin.Reel->SlotSymbolStrategies)
            for (const auto& other : symbol->SubStrategies)
                if (other) other->HideSymbolOverlay(*symbol);
    return Nothing();
}

bool ReelColumnLockAnimationCondition::ShouldHandleCuePoint(const std::string& cuePoint) {
    static constexpr std::string_view cReel = "reel";
    const size_t found = ToLower(cuePoint).find(cReel);
    if (found == std::string::npos) {
        QzLogger::LogError("Slots", "Not a valid cuepoint for this condition.");
        return false;
    }
    const auto reel = TryParse<int32_t>(cuePoint.substr(found + cReel.size(), 1));
    if (!reel) {
        QzLogger::LogError("Slots", "Reel index not found in string: [{0}]", cuePoint);
        return false;
    }
    const auto model = Model<ReelColumnLockModelStrategy>();
    return model && model->IsLocked(*reel);
}

} // namespace ZodaDerira2::Strategies
