#pragma once
// Runs the tutorial. Each active step waits here for its event. Whenever the event is published, the step's effects
// run, until one of them ends the step.
//
//     auto presentation = New<FTUEPresentation>(services, manager);
//     presentation->Initialize();                     // starts to listen for new steps
//
// The events are defined in TutorialTriggers.h. A blocking step pauses the rest of the presentation until everything
// that it shows is hidden.
#include "core/events/Subscriber.h"
#include "features/tutorial/FTUEManager.h"
#include "features/tutorial/TutorialEvents.h"
#include "features/tutorial/TutorialTriggers.h"
#include "game/tutorial/TutorialEvents.h"
#include "screens/frame/IPresentation.h"
#include "screens/frame/SimulationHost.h"
#include "screens/frame/TaskAsyncLatch.h"

namespace Brackwen::Client {

class FTUEPresentation final : public Object, public DeferredClient::IPresentation {
public:
    FTUEPresentation(const Ref<Container>& services, Ref<FTUEManager> manager)
        : _services(services), _ftueManager(std::move(manager)) {}

    void Initialize() override;
    void Shutdown() override;

    // Returns false if the step neither ran immediately nor was added.
    bool AddListener(const Ref<ProtoFTUEStep>& step);
    bool RemoveListener(const Ref<ProtoFTUEStep>& step);

private:
    using Step = Ref<ProtoFTUEStep>;
    using Context = Ref<FTUEContext>;

    void OnStepStateChanged(const FTUEManager::StepStateChangeEvent& change);
    void OnSimHosted(const DeferredClient::SimulationHostedEvent& event);
    void OnFTUEHidden(const FTUEHiddenEvent&);
    void OnFTUEDisabled(const FTUEDisabledEvent&);

    std::vector<Step>* GetOrCreateSteps(const std::string& trigger); // null if there is no such trigger
    void Fire(const std::string& trigger, const TutorialTrigger::Fill& fill);
    void Execute(const Step& step, const TutorialTrigger::Fill& fill);
    Task<> RunStep(Step step, Context context);
    Task<> RunBlockingStep(Step step, Context context);

    const WeakRef<Container> _services;
    const Ref<FTUEManager> _ftueManager;
    WeakRef<MetaSimulation> _player;
    Dictionary<std::string, std::vector<Step>> _eventHandlers; // the waiting steps, by trigger name
    Ref<DeferredClient::TaskAsyncLatch> _ftueLatch;            // not null while a step blocks
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
