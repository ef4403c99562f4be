#include "slots/reels/ReelSetAnticipationStrategy.h"

#include "slots/model/SymbolModels.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelSetAnticipationStrategy, AReelSetAnticipationStrategy, (OnlyPlayValidIndicies, Volume), (),
            "PlaceAnimOnReel")
QZ_STRATEGY(ValidateReelLockStrategy, AValidateReelAnticipationStrategy, (), ())

ReelSetAnticipationStrategy::ReelSetAnticipationStrategy() {
    MinimumAnticipationSymbolCount = 2;
    MinimumTriggeringSymbolCount = 3;
    AnticipationDelay = 2;
    AnticipationDestroyDelay = 1;
    AnticipationBundleName = "_tolvanex/_common/zodaderira2";
    AnticipationWinPathNames = {"Prefabs/Reels/AnticipationWinEffect White"};
    AnticipationLosePathNames = {"Prefabs/Reels/AnticipationLoseEffect White"};
    AnticipationEffectZ = 430;
}

int32_t ReelSetAnticipationStrategy::CountSymbols(const ReelSetStrategy& reelSet, int32_t lastOrderIndex) const {
    const Words names = SymbolName.empty() ? CombinedSymbolsList : Words{SymbolName};
    int32_t count = 0;
    for (size_t orderIndex = 0; orderIndex <= static_cast<size_t>(lastOrderIndex); ++orderIndex) {
        const auto& reel = reelSet.SlotReelStrategies.at(static_cast<size_t>(reelSet.StopSpinReelOrder.at(orderIndex)));
        for (const std::string& name : names) count += reel->SymbolCount(name);
    }
    return count;
}

float ReelSetAnticipationStrategy::GetNextStopDelayTime(float baseDelay, ReelSetStrategy& reelSet,
                                                        int32_t stopSpinReelOrderIndex) {
    const int32_t next = stopSpinReelOrderIndex + 1;
    const bool isEnough =
        IsValid(stopSpinReelOrderIndex) && (!OnlyPlayValidIndicies || IsValid(next)) && baseDelay < AnticipationDelay &&
        static_cast<float>(CountSymbols(reelSet, stopSpinReelOrderIndex)) >= MinimumAnticipationSymbolCount;
    const bool isAllowed = isEnough && (!ValidateAnticipationStrategy || ValidateAnticipationStrategy->Activate(next));
    return isAllowed ? baseDelay + AnticipationDelay : baseDelay;
}

void ReelSetAnticipationStrategy::ShowAnticipationEffect(SlotReelStrategy& reel, ReelSetStrategy& reelSet,
                                                         int32_t stopSpinReelOrderIndex) {
    if (OnlyPlayValidIndicies && !IsValid(reel.ReelIndex)) return;
    if (ValidateAnticipationStrategy && !ValidateAnticipationStrategy->Activate(reel.ReelIndex)) return;
    DispatchEvent(ArtEvent::REEL_ANTICIPATING, reel.ReelIndex);
    _running = StartRoutine(Anticipate(&reel, &reelSet, stopSpinReelOrderIndex));
}

static const std::string& PathFor(const Words& paths, int32_t reel) {
    const auto index = static_cast<size_t>(reel);
    return index < paths.size() ? paths[index] : paths.at(0);
}

Routine ReelSetAnticipationStrategy::Anticipate(Handle<SlotReelStrategy> reel, Handle<ReelSetStrategy> reelSet,
                                                int32_t orderIndex) {
    if (!AnticipationSoundName.empty())
        DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = AnticipationSoundName, .Volume = Volume});
    const auto spin = Game().Models.Get<SpinModelStrategy>();
    if (!spin || reel->ReelIndex < 0 || reel->ReelIndex >= std::ssize(spin->ReelsBySymbolIndex)) co_return;
    // Makes CountSymbols() include this reel's symbols before they land, because the choice of the effect depends on
    // them.
    reel->ReelBySymbolIndex = spin->ReelsBySymbolIndex[static_cast<size_t>(reel->ReelIndex)];
    const bool isWon = static_cast<float>(CountSymbols(*reelSet, orderIndex)) >= MinimumTriggeringSymbolCount;
    const std::string path = PathFor(isWon ? AnticipationWinPathNames : AnticipationLosePathNames, reel->ReelIndex);

    Ref<SceneObject> effect;
    co_await BuildSceneObject(*this, AnticipationBundleName, path, effect);
    if (effect) {
        // The reel's position is in world coordinates, but the effect is a child of the game's view.
        effect->SetWorldPosition(reel->CenterPosition);
        SetLocalPosition(*effect, Vec3{LocalPosition(*effect).x, AnticipationEffectY, AnticipationEffectZ} + OffSet);
        _effect = effect.Get();
    }
    co_await TimeSpan::FromSeconds(AnticipationDelay);
    const Handle<SceneObject> shown = effect.Get(); // `_effect` may belong to the next reel by now
    if (!shown) co_return;
    if (_effect.Get() == shown.Get()) _effect = {};
    Game().StartRoutine([](Handle<SceneObject> shown, float seconds) -> Routine {
        co_await TimeSpan::FromSeconds(seconds);
        if (shown) shown->GetWorld()->Destroy(*shown);
    }(shown, AnticipationDestroyDelay));
}

void ReelSetAnticipationStrategy::StopAnticipationEffect() {
    StopRoutine(_running);
    if (const auto effect = std::exchange(_effect, {})) GetWorld().Destroy(*effect);
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = SoundEventHandler::StopSoundEffect,
                                                          .SoundName = AnticipationSoundName}); // may be empty
}

void ReelSetAnticipationStrategy::SetValidIndices(const Words& words) {
    ValidIndices.clear();
    for (const std::string& word : words)
        if (const auto index = TryParse<int32_t>(word)) ValidIndices.push_back(*index);
}
void ReelSetAnticipationStrategy::SetMinimumAnticipationSymbolCount(const Words& words) {
    if (const auto count = TryParse<int32_t>(Word(words, 0)))
        MinimumAnticipationSymbolCount = static_cast<float>(*count);
}

bool ValidateReelLockStrategy::Activate(int32_t reelIndex) {
    const auto model = Game().Models.Get<ReelColumnLockModelStrategy>();
    return model && !model->IsLocked(reelIndex);
}

} // namespace ZodaDerira2::Strategies
