#pragma once
// Moves the player's game on in time, and tells the server where it has to stop on the way: what a timer has done may
// depend on how far time was moved, and new objects get their ids then.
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
    // Does nothing while the game waits for its clock (StableTimeManager::cLongestStandstill). ArgumentException for a
    // time that has passed longer ago.
    void UpdateTimeTo(DateTime now);

private:
    Ref<SynchronizedGameConstruct> _gameConstruct;
    Ref<ISimulationProvider<MetaSimulation>> _sim;
    Ref<CommandBatch> _commandBatch;
};

} // namespace Brackwen::Client
