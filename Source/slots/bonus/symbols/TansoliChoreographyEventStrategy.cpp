#include "slots/bonus/symbols/TansoliChoreographyEventStrategy.h"

#include "slots/model/WagerController.h"
#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(TansoliChoreographyEventStrategy, AGE2ChoreographyEventStrategy,
            (UIBetsicleAdapterStrategy, SpinButtonStrategy, IntroObject, IntroDelay, ExitDelay, MaxBetTier,
             IntroSoundName),
            ())

void TansoliChoreographyEventStrategy::Lock() {
    if (SpinButtonStrategy) SpinButtonStrategy->Disable();
    if (UIBetsicleAdapterStrategy) UIBetsicleAdapterStrategy->Lock();
    DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);
    DispatchEvent("LockBetsicle");
}

void TansoliChoreographyEventStrategy::Unlock() {
    if (UIBetsicleAdapterStrategy) UIBetsicleAdapterStrategy->UnLock();
    DispatchEvent("UnlockBetsicle");
    DispatchEvent(CoreEvents::UNLOCK_UI_CONTROLS);
    if (SpinButtonStrategy) SpinButtonStrategy->Enable();
}

void TansoliChoreographyEventStrategy::ShowIntro(bool isShown) {
    if (std::exchange(_isIntroShown, isShown) != isShown && IntroObject) IntroObject->SetActive(isShown);
}

std::string TansoliChoreographyEventStrategy::TierEvent() const {
    static constexpr int32_t cLast = 13;
    const int32_t index = Game().Service<WagerController>().FindBetByValue(_bet)._index;
    return Format("BetTier{0:00}", index < MaxBetTier ? index + 1 : cLast);
}

Routine TansoliChoreographyEventStrategy::ExecuteChoreographyWait(Value data) {
    Lock();
    if (data.Is<int64_t>()) _bet = data.As<int64_t>();
    co_await TimeSpan::FromSeconds(IntroDelay);
    DispatchEvent(CoreEvents::SOUND_EVENT, SoundEventData{.SoundName = IntroSoundName, .Volume = 1, .Replace = false});
    ShowIntro(true);
    co_await TimeSpan::FromSeconds(ExitDelay);
    ShowIntro(false);
    DispatchEvent(TierEvent());
    Unlock();
}

} // namespace ZodaDerira2::Strategies
