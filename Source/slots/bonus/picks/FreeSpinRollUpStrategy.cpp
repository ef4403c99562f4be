#include "slots/bonus/picks/FreeSpinRollUpStrategy.h"

#include "slots/sound/SoundEventData.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(FreeSpinRollUpStrategy, AViewStrategy,
            (BetTierWritableModel, SpinButton, Duration, IncrementSoundName, IncrementSoundVolume, PowerBoost,
             SuperBoost, MegaBoost),
            (Increment, SwapIcon, Doober))
QZ_STRATEGY(FreeSpinCounterStrategy, AViewStrategy, (), (IncrementProcessedFreeSpins, ResetProcessedFreeSpins))

Routine FreeSpinRollUpStrategy::Increment() {
    const auto won = Values().Get<BoostedFreeSpinsInfo>("BaseGameBoostedFreeSpins");
    const int32_t total = won._numFreeSpinsFromStandard + won._numFreeSpinsFromBoost;
    if (total < 1) co_return;
    Values().Set("FreeSpinsTotal", total); // set first, so that an interruption can't lose the spins
    for (int32_t spins = won._numFreeSpinsFromStandard + 1; spins <= total; ++spins) {
        if (SpinButton && SpinButton->HasButton()) SpinButton->Button().ShowFreeSpins(spins);
        DispatchEvent(CoreEvents::SOUND_EVENT,
                      SoundEventData{.SoundName = IncrementSoundName, .Volume = IncrementSoundVolume});
        co_await TimeSpan::FromSeconds(Duration / static_cast<float>(won._numFreeSpinsFromBoost));
    }
}

Routine FreeSpinRollUpStrategy::SwapIcon() {
    const int32_t tier = TierOf(BetTierWritableModel);
    const Handle<SceneObject> icons[] = {PowerBoost, SuperBoost, MegaBoost}; // tiers may share an icon
    for (const auto& icon : icons)
        if (icon) icon->SetActive(false);
    if (tier >= 1 && tier <= std::ssize(icons) && icons[tier - 1]) icons[tier - 1]->SetActive(true);
    co_await NextFrame();
}

Routine FreeSpinRollUpStrategy::Doober() {
    DispatchEvent(CoreEvents::BETBOOSTER_CELEBRATETIER, TierOf(BetTierWritableModel));
    co_await TimeSpan::FromSeconds(0.75);
}

static constexpr const char* cProcessed = "FreeSpinsProcessed";

Routine FreeSpinCounterStrategy::IncrementProcessedFreeSpins() {
    Values().Set(cProcessed, Values().Get<int32_t>(cProcessed) + 1);
    co_await NextFrame();
}
Routine FreeSpinCounterStrategy::ResetProcessedFreeSpins() {
    Values().Set(cProcessed, 0);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
