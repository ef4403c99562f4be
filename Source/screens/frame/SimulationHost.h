#pragma once
// Holds the running simulations, and publishes an event when a simulation is added or removed.
//
//     host->HostSimulation(room);                                              // publishes a SimulationHostedEvent
//     Ref<Simulation> sim = host->Get(RoomSim::SimID);                         // KeyNotFoundException if there is none
//
// To access a simulation only while it is hosted, use a HostedSimProvider.
#include "runtime/collections/Dictionary.h"
#include "simulation/persistency/ISimulationRepository.h"

namespace Qz::DeferredClient {

struct SimulationHostedEvent {
    Ref<DeferredSim::Simulation> HostedSim;
    static void Describe(DescriptionOf<SimulationHostedEvent>& type);
};
struct SimulationRemovedEvent {
    Ref<DeferredSim::Simulation> HostedSim;
    static void Describe(DescriptionOf<SimulationRemovedEvent>& type);
};

class SimulationHost final : public Object, public DeferredSim::ISimulationRepository, public Core::IEventPublisher {
public:
    static constexpr std::string_view LogChannel = "SimulationHost";

    explicit SimulationHost(Ref<Core::DirectEventDispatcher> eventDispatcher)
        : _eventDispatcher(std::move(eventDispatcher)) {}

    Ref<Core::DirectEventDispatcher> EventDispatcher() const override { return _eventDispatcher; }

    std::vector<Ref<DeferredSim::Simulation>> HostedSimulations() const; // in the order in which they were hosted
    Ref<DeferredSim::Simulation> Get(const DeferredSim::SimID& id) override { return _hostedSims.At(id); }
    bool TryGetSim(const DeferredSim::SimID& id, Ref<DeferredSim::Simulation>& sim) override;

    void HostSimulation(const Ref<DeferredSim::Simulation>& sim); // throws if the id is already in use
    bool RemoveHostedSimulation(const Ref<DeferredSim::Simulation>& sim);

private:
    Dictionary<DeferredSim::SimID, Ref<DeferredSim::Simulation>> _hostedSims;
    Ref<Core::DirectEventDispatcher> _eventDispatcher;
};

} // namespace Qz::DeferredClient
