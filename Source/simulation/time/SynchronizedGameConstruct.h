#pragma once
// Advances the time of the meta game, in the same steps on client and server.
//
//     construct->CreateNewGameState(options);            // for a new player; call Version() for a stored one
//     construct->StartSession(options);
//     construct->UpdateStableTimeTo(command.Time());     // stops whenever a time-aware system needs it
#include "simulation/time/OrderedCompositeSyncedGameSystem.h"

namespace Qz::DeferredSim {

class SynchronizedGameConstruct final : public Object {
public:
    SynchronizedGameConstruct(Ref<IStableTimeManager> timeManager, Ref<OrderedCompositeSyncedGameSystem> systems)
        : _timeManager(std::move(timeManager)), _systems(std::move(systems)) {}

    void AddTimeAwareSystem(Ref<ITimeAwareSystem> system) { _timeAwareSystems.push_back(std::move(system)); }
    void RegisterArchivers(ArchiverRegistry& registry) { _systems->RegisterArchivers(registry); }
    VersioningResult Version() { return _systems->Version(); }

    void CreateNewGameState(const NewGameOptions& options);
    void StartSession(const StartSessionOptions& options);

    DateTime StableNow() const { return _timeManager->StableNow(); }
    void UpdateStableTimeTo(DateTime targetNow); // throws ArgumentException for an earlier time

private:
    DateTime NextStep(DateTime now, DateTime targetNow) const;

    std::vector<Ref<ITimeAwareSystem>> _timeAwareSystems;
    Ref<IStableTimeManager> _timeManager;
    Ref<OrderedCompositeSyncedGameSystem> _systems;
};

} // namespace Qz::DeferredSim
