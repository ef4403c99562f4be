#include "simulation/time/OrderedCompositeSyncedGameSystem.h"

namespace Qz::DeferredSim {

void OrderedCompositeSyncedGameSystem::AddSystem(const Ref<ISynchronizedGameSystem>& system) {
    for (Systems& systems : _orderedSystems) systems.push_back(system);
}

void OrderedCompositeSyncedGameSystem::SetOrder(SystemOrdering ordering, std::initializer_list<const Type*> typeOrder) {
    Systems& systems = _orderedSystems[static_cast<size_t>(ordering)];
    size_t next = 0;
    for (const Type* type : typeOrder)
        for (size_t at = next; at < systems.size(); ++at)
            if (&systems[at]->SystemType() == type) std::swap(systems[next++], systems[at]);
}

void OrderedCompositeSyncedGameSystem::RegisterArchivers(ArchiverRegistry& archiverRegistry) {
    for (const auto& system : SystemsIn(SystemOrdering::NewGameState)) system->RegisterArchivers(archiverRegistry);
}
void OrderedCompositeSyncedGameSystem::OnNewGameState(const NewGameOptions& options) {
    for (const auto& system : SystemsIn(SystemOrdering::NewGameState)) system->OnNewGameState(options);
}
VersioningResult OrderedCompositeSyncedGameSystem::Version() {
    for (const auto& system : SystemsIn(SystemOrdering::Version))
        if (system->Version() == VersioningResult::RequestCompleteReset) return VersioningResult::RequestCompleteReset;
    return VersioningResult::Completed;
}
void OrderedCompositeSyncedGameSystem::OnPreStartSessionTimeUpdate(DateTime soonToBeSessionNow,
                                                                   const StartSessionOptions& options) {
    for (const auto& system : SystemsIn(SystemOrdering::PreStartSession))
        system->OnPreStartSessionTimeUpdate(soonToBeSessionNow, options);
}
void OrderedCompositeSyncedGameSystem::OnSessionStarted(DateTime sessionNow, const StartSessionOptions& options) {
    for (const auto& system : SystemsIn(SystemOrdering::SessionStarted)) system->OnSessionStarted(sessionNow, options);
}
void OrderedCompositeSyncedGameSystem::OnStableTimeChanged(DateTime oldTime, DateTime newTime, DateTime targetTime) {
    for (const auto& system : SystemsIn(SystemOrdering::StableTimeChanged))
        system->OnStableTimeChanged(oldTime, newTime, targetTime);
}

} // namespace Qz::DeferredSim
