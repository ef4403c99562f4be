#pragma once
// Provides access to a simulation while it is hosted (see SimulationHost.h). Otherwise, Sim() returns null.
//
//     auto rooms = New<HostedSimProvider<RoomSim>>(clientDispatcher, RoomSim::SimID);
//     if (Ref<RoomSim> room = rooms->Sim()) …
#include "core/events/EventHandlerSubscriber.h"
#include "core/events/Subscriber.h"
#include "screens/frame/SimulationHost.h"
#include "simulation/ISimulationProvider.h"

namespace Qz::DeferredClient {

// Tracks the simulation with the given id. While the simulation is hosted, `systemicEvtHandlers` (may be null) receives
// its events.
class HostedSimFollower : public Object {
protected:
    HostedSimFollower(const Ref<Core::DirectEventDispatcher>& clientEventDispatcher, DeferredSim::SimID simID,
                      Ref<Core::EventHandlerSubscriber> systemicEvtHandlers);
    virtual void SetSim(const Ref<DeferredSim::Simulation>& sim) = 0; // null once the simulation has been removed

private:
    void OnSimulationHosted(const SimulationHostedEvent& event);
    void OnSimulationRemoved(const SimulationRemovedEvent& event);

    Core::Subscriber _subscriber;
    DeferredSim::SimID _simID;
    Ref<Core::EventHandlerSubscriber> _systemicEvtHandlers;
};

template<class T> class HostedSimProvider final : public HostedSimFollower, public DeferredSim::ISimulationProvider<T> {
public:
    HostedSimProvider(const Ref<Core::DirectEventDispatcher>& clientEventDispatcher, DeferredSim::SimID simID,
                      Ref<Core::EventHandlerSubscriber> systemicEvtHandlers = {})
        : HostedSimFollower(clientEventDispatcher, std::move(simID), std::move(systemicEvtHandlers)) {}

    Ref<T> Sim() const override { return _sim; }

private:
    void SetSim(const Ref<DeferredSim::Simulation>& sim) override { _sim = sim.template Cast<T>(); }

    Ref<T> _sim;
};

} // namespace Qz::DeferredClient
