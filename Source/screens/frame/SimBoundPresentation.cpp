#include "screens/frame/SimBoundPresentation.h"

namespace Qz::DeferredClient {

void SimBoundPresentation::Initialize() {
    _subscriber.SubscribeGlobal(_clientEventDispatcher, {this, &SimBoundPresentation::OnSimulationHosted});
    _subscriber.SubscribeGlobal(_clientEventDispatcher, {this, &SimBoundPresentation::OnSimulationRemoved});
}

void SimBoundPresentation::Shutdown() {
    if (_active) _boundPresentation->Shutdown();
}

void SimBoundPresentation::OnSimulationHosted(const SimulationHostedEvent& event) {
    if (event.HostedSim->ID() != _simID) return;
    _active = true;
    _boundPresentation->Initialize();
}

void SimBoundPresentation::OnSimulationRemoved(const SimulationRemovedEvent& event) {
    if (event.HostedSim->ID() != _simID) return;
    _active = false;
    _boundPresentation->Shutdown();
}

} // namespace Qz::DeferredClient
