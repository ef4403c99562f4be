#pragma once
// Initializes a presentation when its simulation is hosted, and shuts it down when the simulation is removed.
//
//     auto quests = New<SimBoundPresentation>(clientDispatcher, MetaSimulation::SimID, New<QuestPresentation>());
//     quests->Initialize();                           // starts following the simulation
#include "core/events/Subscriber.h"
#include "screens/frame/IPresentation.h"
#include "screens/frame/SimulationHost.h"

namespace Qz::DeferredClient {

class SimBoundPresentation final : public Object, public IPresentation {
public:
    SimBoundPresentation(Ref<Core::DirectEventDispatcher> clientEventDispatcher, DeferredSim::SimID simID,
                         Ref<IPresentation> boundPresentation)
        : _clientEventDispatcher(std::move(clientEventDispatcher)), _simID(std::move(simID)),
          _boundPresentation(std::move(boundPresentation)) {}

    void Initialize() override;
    void Shutdown() override;

private:
    void OnSimulationHosted(const SimulationHostedEvent& event);
    void OnSimulationRemoved(const SimulationRemovedEvent& event);

    Core::Subscriber _subscriber;
    Ref<Core::DirectEventDispatcher> _clientEventDispatcher;
    DeferredSim::SimID _simID;
    Ref<IPresentation> _boundPresentation;
    bool _active = false;
};

} // namespace Qz::DeferredClient
