#pragma once
// A HostedSimProvider returns a simulation while it is hosted, and null otherwise (see SimulationHost.h).
//
//     auto rooms = New<HostedSimProvider<RoomSim>>(clientDispatcher, RoomSim::SimID);
//     if (Ref<RoomSim> room = rooms->Sim()) …
#include "core/events/EventHandlerSubscriber.h"
#include "core/events/Subscriber.h"
#include "screens/frame/SimulationHost.h"
#include "simulation/ISimulationProvider.h"

namespace Qz::DeferredClient {

// Follows the simulation with this id. While it is hosted, `systemicEvtHandlers`, if given, receive its events.
class HostedSimFollower : public Object {
protected:
    HostedSimFollower(const Ref<Core::DirectEventDispatcher>& clientEventDispatcher, DeferredSim::SimID simID,
                      Ref<Core::EventHandlerSubscriber> systemicEvtHandlers);
    virtual void SetSim(const Ref<DeferredSim::Simulation>& sim) = 0; // null when it is gone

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
