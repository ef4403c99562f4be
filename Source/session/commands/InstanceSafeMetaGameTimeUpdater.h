#pragma once
// Advances the time of the player's simulation. If the exact time of a step matters, for example because objects were
// created, sends a command that makes the server's simulation stop at the same time.
//
//     updater->UpdateTimeTo(timeProvider->CoordinatedNow());
#include "game/MetaSimulation.h"
#include "session/commands/CommandBatch.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/time/SynchronizedGameConstruct.h"

namespace Brackwen::Client {

class InstanceSafeMetaGameTimeUpdater final : public Object {
public:
    InstanceSafeMetaGameTimeUpdater(Ref<SynchronizedGameConstruct> gameConstruct,
                                    Ref<ISimulationProvider<MetaSimulation>> sim, Ref<CommandBatch> commandBatch)
        : _gameConstruct(std::move(gameConstruct)), _sim(std::move(sim)), _commandBatch(std::move(commandBatch)) {}

    DateTime StableNow() const { return _gameConstruct->StableNow(); }
    // Does nothing if `now` is earlier than StableNow(): the simulation then waits for the clock to catch up.
    void UpdateTimeTo(DateTime now);

private:
    Ref<SynchronizedGameConstruct> _gameConstruct;
    Ref<ISimulationProvider<MetaSimulation>> _sim;
    Ref<CommandBatch> _commandBatch;
};

} // namespace Brackwen::Client
