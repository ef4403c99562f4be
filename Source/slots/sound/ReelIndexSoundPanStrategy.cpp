#include "slots/sound/ReelIndexSoundPanStrategy.h"

#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(ReelIndexSoundPanStrategy, AViewStrategy, (ReelSetStrategy, FinalReelIndex, DelayAfterFinalReelStop),
            (Init, TurnPanningOn, TurnPanningOff))

void ReelIndexSoundPanStrategy::Handle_REEL_STOPPING(const Value& stopping) {
    if (!_isOn || !ReelSetStrategy || !stopping.Is<SlotReelStrategy>()) return;
    const int32_t reel = stopping.As<Ref<SlotReelStrategy>>()->ReelIndex;
    const auto last = static_cast<float>(ReelSetStrategy->SlotReelStrategies.size()) - 1;
    Pan(last > 0 ? (static_cast<float>(reel) / last - 0.5f) * 2 : 0); // a single reel is in the centre
    if (reel == FinalReelIndex) StartRoutine(ReturnToCentre());
}

Routine ReelIndexSoundPanStrategy::ReturnToCentre() {
    co_await TimeSpan::FromSeconds(DelayAfterFinalReelStop);
    Pan(0);
}

void ReelIndexSoundPanStrategy::Pan(float value) const {
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.Handler = SoundEventHandler::PanStereo, .PanValue = value});
}

} // namespace ZodaDerira2::Strategies
