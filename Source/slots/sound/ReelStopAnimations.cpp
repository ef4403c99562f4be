#include "slots/sound/ReelStopAnimations.h"

#include "slots/reels/SlotReelStrategy.h"
#include "slots/sound/SoundEventData.h"
#include "slots/symbols/SymbolAnimations.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelStopSoundWithAnimationStrategy, ReelStopSoundStrategy, (AnimationName), (PlaySoundEffect))
QZ_STRATEGY(ReelStopSymbolAnimationAndSoundStrategy, ReelStopSoundStrategy, (AnimationName, DispatchArtEvents), ())
QZ_STRATEGY(ReelStopSoundSymbolLandingAnimationStrategy, AReelSpinSubStrategy,
            (SymbolName, AnimatorObjectName, AnimationName), ())

static constexpr double cAnimationDelay = 0.2;

std::string ReelStopSoundWithAnimationStrategy::FindReelStopSoundName(SlotReelStrategy& reel) {
    const Rung* rung = NextRungOn(reel);
    if (!rung || !HasEnoughNamedSymbols(reel, *rung)) return {};
    if (!SymbolNames.empty()) StartRoutine(AnimateSymbols(&reel));
    return ClimbAndSendEvent(reel, *rung);
}

Routine ReelStopSoundWithAnimationStrategy::AnimateSymbols(Handle<SlotReelStrategy> reel) {
    co_await TimeSpan::FromSeconds(cAnimationDelay);
    if (!reel || SymbolNames.empty()) co_return;
    const std::string& name = SymbolNames.front();
    for (const SlotSymbolStrategy* symbol : reel->VisibleSymbols())
        if (symbol->CurrentSymbolName == name) PlaySymbolAnimation(*symbol, name, AnimationName);
}

void ReelStopSoundWithAnimationStrategy::PlaySoundEffect(const std::string& name, float volume, float delay) {
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = name, .Volume = volume, .AfterDelay = delay});
}

void ReelStopSymbolAnimationAndSoundStrategy::Handle_REEL_STOPPED(const Value& stopped) {
    if (!stopped.Is<SlotReelStrategy>()) return;
    const auto reel = stopped.As<Ref<SlotReelStrategy>>();
    if (!reel->ReelStopSoundTriggered) return;
    for (const auto& symbol : std::vector(reel->SlotSymbolStrategies)) { // a copy: event handlers may change the list
        if (!symbol || symbol->RowIndex < 0 || symbol->CurrentSymbolName != SymbolName) continue;
        const SceneObject* shown = symbol->ShownObject();
        if (!shown || !shown->IsActive()) continue;
        if (DispatchArtEvents)
            DispatchEvent(ArtEvent::SYMBOL_LANDED_TRIGGERED, std::vector<int32_t>{reel->ReelIndex, symbol->RowIndex});
        else
            PlaySymbolAnimation(*symbol, SymbolName, AnimationName);
    }
}

Routine ReelStopSoundSymbolLandingAnimationStrategy::StartSpin(ReelSpinStrategy& spin) {
    _animatedSpins.erase(&spin);
    return Nothing();
}

Routine ReelStopSoundSymbolLandingAnimationStrategy::DoSpinEnding(ReelSpinStrategy& spin) {
    if (!spin.Reel->ReelStopSoundTriggered || !_animatedSpins.insert(&spin).second) return Nothing();
    for (const SlotSymbolStrategy* symbol : spin.Reel->VisibleSymbols()) {
        if (symbol->CurrentSymbolName != SymbolName) continue;
        const SceneObject* shown = symbol->ShownObject();
        const SceneObject* child = shown && !AnimatorObjectName.empty() ? shown->Find(AnimatorObjectName) : nullptr;
        if (AnimatorObjectName.empty() || (child && child->IsActive()))
            PlaySymbolAnimation(*symbol, SymbolName, AnimationName, AnimatorObjectName);
    }
    return Nothing();
}

} // namespace ZodaDerira2::Strategies
