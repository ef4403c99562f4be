#pragma once
// Moves the player's game forward in time, and tells the server at which times it has to stop on the way: the effect of
// a timer may depend on the length of a step, and new objects get their ids then.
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
    // Does nothing if `now` is behind the game's time: the game then waits for its clock.
    void UpdateTimeTo(DateTime now);

private:
    Ref<SynchronizedGameConstruct> _gameConstruct;
    Ref<ISimulationProvider<MetaSimulation>> _sim;
    Ref<CommandBatch> _commandBatch;
};

} // namespace Brackwen::Client
