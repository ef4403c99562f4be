#include "session/commands/InstanceSafeMetaGameTimeUpdater.h"

#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Client {

void InstanceSafeMetaGameTimeUpdater::UpdateTimeTo(DateTime now) {
    if (now < StableNow()) return;
    const Ref<MetaSimulation> sim = _sim->Sim();
    bool needsSync = false;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const SimInstanceAddedEvent&) { needsSync = true; });
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const SimRequiresSyncEvent&) { needsSync = true; });
    _gameConstruct->UpdateStableTimeTo(now);
    if (needsSync) _commandBatch->AddToBatch(New<TimeStampedSimCommand>(now, New<SyncSimUpdateCmd>(), 0, 0));
}

} // namespace Brackwen::Client
