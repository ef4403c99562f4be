#include "screens/frame/HostedSimProvider.h"

namespace Qz::DeferredClient {

HostedSimFollower::HostedSimFollower(const Ref<Core::DirectEventDispatcher>& clientEventDispatcher,
                                     DeferredSim::SimID simID, Ref<Core::EventHandlerSubscriber> systemicEvtHandlers)
    : _simID(std::move(simID)), _systemicEvtHandlers(std::move(systemicEvtHandlers)) {
    _subscriber.SubscribeGlobal(clientEventDispatcher, {this, &HostedSimFollower::OnSimulationHosted});
    _subscriber.SubscribeGlobal(clientEventDispatcher, {this, &HostedSimFollower::OnSimulationRemoved});
}

void HostedSimFollower::OnSimulationHosted(const SimulationHostedEvent& event) {
    if (event.HostedSim->ID() != _simID) return;
    SetSim(event.HostedSim);
    if (_systemicEvtHandlers) _systemicEvtHandlers->SubscribeToDispatcher(event.HostedSim->EventDispatcher());
}

void HostedSimFollower::OnSimulationRemoved(const SimulationRemovedEvent& event) {
    if (event.HostedSim->ID() != _simID) return;
    SetSim({});
    if (_systemicEvtHandlers) _systemicEvtHandlers->UnsubscribeFromDispatcher(event.HostedSim->EventDispatcher());
}

} // namespace Qz::DeferredClient
