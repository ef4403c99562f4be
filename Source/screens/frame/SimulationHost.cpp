#include "screens/frame/SimulationHost.h"

#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "runtime/types/Describe.h"

namespace Qz::DeferredClient {

using Core::QzLogger;
using DeferredSim::SimID;
using DeferredSim::Simulation;

QZ_RECORD(SimulationHostedEvent, HostedSim)
QZ_RECORD(SimulationRemovedEvent, HostedSim)

std::vector<Ref<Simulation>> SimulationHost::HostedSimulations() const {
    std::vector<Ref<Simulation>> simulations;
    for (const auto& [id, sim] : _hostedSims) simulations.push_back(sim);
    return simulations;
}

bool SimulationHost::TryGetSim(const SimID& id, Ref<Simulation>& sim) {
    const Ref<Simulation>* found = _hostedSims.Find(id);
    sim = found ? *found : nullptr;
    return found;
}

void SimulationHost::HostSimulation(const Ref<Simulation>& sim) {
    QzLogger::LogVerbose(LogChannel, "Adding hosted simulation: {0}", sim);
    _hostedSims.Add(sim->ID(), sim);
    Core::Publish(RefTo(this), SimulationHostedEvent{sim});
}

bool SimulationHost::RemoveHostedSimulation(const Ref<Simulation>& sim) {
    QzLogger::LogVerbose(LogChannel, "Removing hosted simulation: {0}", sim);
    if (!_hostedSims.Remove(sim->ID())) return false;
    Core::Publish(RefTo(this), SimulationRemovedEvent{sim});
    return true;
}

} // namespace Qz::DeferredClient
