#include "features/tutorial/FTUEPresentation.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/MetaSimulation.h"
#include "game/zidor/round/ZidorSim.h"
#include "runtime/tasks/Delay.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/root/ZidorRoundEvents.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using DeferredClient::ISequencer;
using Sim::ClientEventDomains::Presentation;

void FTUEPresentation::Initialize() {
    _subscriber.SubscribeGlobal(Presentation(), {this, &FTUEPresentation::OnStepStateChanged});
    _subscriber.SubscribeGlobal(Presentation(), {this, &FTUEPresentation::OnSimHosted});
    _subscriber.SubscribeGlobal(Presentation(), {this, &FTUEPresentation::OnFTUEHidden});
    _subscriber.SubscribeGlobal(Presentation(), {this, &FTUEPresentation::OnFTUEDisabled});
    // A hint that remained would tell the player to tap something after the round.
    _subscriber.SubscribeGlobal(Presentation(), [this](const ZidorRoundEndEvent&) { _ftueManager->HideFTUE(nullptr); });
}

void FTUEPresentation::Shutdown() {
    _subscriber.UnsubscribeAll();
    _ftueManager->Shutdown();
}

void FTUEPresentation::OnStepStateChanged(const FTUEManager::StepStateChangeEvent& change) {
    switch (change.StateChange) {
    case FTUEManager::StepStateChange::Started: AddListener(change.Step); break;
    case FTUEManager::StepStateChange::Ended: RemoveListener(change.Step); break;
    case FTUEManager::StepStateChange::EndedAll:
        for (auto& [trigger, steps] : _eventHandlers) steps.clear();
    }
}

void FTUEPresentation::OnSimHosted(const DeferredClient::SimulationHostedEvent& event) {
    const auto player = event.HostedSim.As<MetaSimulation>();
    if (!player) return;
    _player = player;
    for (const Step& step : player->ActiveFTUESteps()) AddListener(step);
}

void FTUEPresentation::OnFTUEHidden(const FTUEHiddenEvent&) {
    if (_ftueLatch) _ftueLatch->TryDecrementCounter();
}

void FTUEPresentation::OnFTUEDisabled(const FTUEDisabledEvent&) {
    for (auto& [trigger, steps] : _eventHandlers) steps.clear();
    _ftueManager->HideFTUE(nullptr);
    _ftueManager->UnconstrainInput();
}

std::vector<FTUEPresentation::Step>* FTUEPresentation::GetOrCreateSteps(const std::string& trigger) {
    if (auto* known = _eventHandlers.Find(trigger)) return known;
    const TutorialTrigger* kind = TutorialTrigger::Find(trigger);
    if (!kind) return nullptr;
    _subscriber.SubscribeGlobal(Presentation(),
                                kind->Handler(_services, [self = WeakTo(this), trigger](const auto& fill) {
                                    if (const Ref<FTUEPresentation> presentation = self.Lock())
                                        presentation->Fire(trigger, fill);
                                }));
    return &_eventHandlers[trigger];
}

bool FTUEPresentation::AddListener(const Step& step) {
    const Ref<MetaSimulation> player = _player.Lock();
    if (!step || (player && player->IsFTUEDisabled())) return false;
    if (step->Event == "auto") {
        Execute(step, nullptr);
        return true;
    }
    auto* steps = GetOrCreateSteps(step->Event);
    if (!steps || std::ranges::find(*steps, step) != steps->end()) return false;
    steps->push_back(step);
    return true;
}

bool FTUEPresentation::RemoveListener(const Step& step) {
    auto* steps = step ? _eventHandlers.Find(step->Event) : nullptr;
    return steps && std::erase(*steps, step) != 0;
}

// Iterates over a copy, because steps begin and end during the loop.
void FTUEPresentation::Fire(const std::string& trigger, const TutorialTrigger::Fill& fill) {
    for (const Step& step : std::vector(_eventHandlers.At(trigger))) Execute(step, fill);
}

// Logs errors in a step instead of throwing, because the publisher of the event couldn't handle them.
void FTUEPresentation::Execute(const Step& step, const TutorialTrigger::Fill& fill) {
    const Ref<Container> services = _services.Lock();
    const auto sequencer = services->Resolve<ISequencer>();
    const auto context = New<FTUEContext>(_player.Lock(), _ftueManager);
    context->ActiveStep = step;
    context->ZidorSim = services->Resolve<ISimulationProvider<Sim::ZidorSim>>()->Sim();
    try {
        if (fill) fill(*context);
        if (step->EventRequirements && !step->EventRequirements->CheckRequirements(context)) return;
    } catch (const std::exception& failure) {
        return QzLogger::LogError("FTUEPresentation", "The step {0} can't say whether it may run: {1}", step->Name,
                                  failure.what());
    }
    const Ref<FTUEPresentation> self = RefTo(this);
    const auto run = [self, step, context] { return self->RunStep(step, context); };
    const bool waits = step->Delay > TimeSpan() || step->DelayFrames > 0;
    if (step->Block)
        DeferredClient::ForgetTask(
            sequencer->SequencePresentation([self, step, context] { return self->RunBlockingStep(step, context); }));
    else if (waits && step->DelayBlocksPresentation)
        DeferredClient::ForgetTask(sequencer->SequencePresentation(run));
    else
        sequencer->RunUnsequenced(run);
}

Task<> FTUEPresentation::RunStep(Step step, Context context) {
    if (step->Delay > TimeSpan()) co_await _services.Lock()->Resolve<ISequencer>()->ScaledDelay(step->Delay);
    for (int32_t i = 0; i < step->DelayFrames; ++i) co_await Yield();
    co_await _ftueManager->Run(step->Effects, context);
}

// Completes when everything that the step has shown is hidden, or immediately if the step has shown nothing.
Task<> FTUEPresentation::RunBlockingStep(Step step, Context context) {
    if (step->Delay > TimeSpan()) co_await Qz::Delay(*_services.Lock()->Resolve<IClock>(), step->Delay);
    for (int32_t i = 0; i < step->DelayFrames; ++i) co_await Yield();
    const auto hidden = _ftueLatch = New<DeferredClient::TaskAsyncLatch>(1);
    co_await _ftueManager->Run(step->Effects, context);
    if (_ftueManager->IsShowing()) co_await hidden->GetTask();
    _ftueLatch = nullptr;
}

} // namespace Brackwen::Client
