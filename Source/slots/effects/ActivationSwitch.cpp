#include "slots/effects/ActivationSwitch.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/effects/Chance.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT(ActivationSwitch, Component, switchActivityOnThese, minStartDelay, maxStartDelay, minDelayBetweenSwitch,
             maxDelayBetweenSwitch, activate, deactivate)
QZ_COMPONENT(EffectAdd, Component, goToAdd, shouldShowDuringLock, destoryOnDeactiveate)

Routine ActivationSwitch::activateEngaged() {
    if (activate == deactivate) {
        QzLogger::LogError("Slots",
                           "ERROR: You must have either 'Activate' OR 'Deactivate' checked. Only ONE is allowed");
        co_return;
    }
    LCGRandom& random = SlotGame::Of(*this).Random;
    co_await TimeSpan::FromSeconds(Between(random, minStartDelay, maxStartDelay));
    for (size_t i = 0; i < switchActivityOnThese.size(); ++i) {
        if (!switchActivityOnThese[i]) continue;
        switchActivityOnThese[i]->SetActive(activate);
        co_await TimeSpan::FromSeconds(Between(random, minDelayBetweenSwitch, maxDelayBetweenSwitch));
    }
}

void EffectAdd::Enabled() {
    SlotGame& game = SlotGame::Of(*this);
    if (!goToAdd || _added || (game.AreReelsTurning && !shouldShowDuringLock)) return;
    const Ref<SceneObject> added = Build(game, *goToAdd, {.parent = &Owner()});
    added->Place.turn = {};
    added->Place.scale = {1, 1};
    _added = added.Get();
}

void EffectAdd::Disabled() {
    if (destoryOnDeactiveate && _added) GetWorld().Destroy(*std::exchange(_added, {}));
}

} // namespace ZodaDerira2
