// The tutorial's effects that aren't visible themselves. They change the player's progress, grant rewards, and open
// other screens.
#include "content/IProtoResolver.h"
#include "core/events/Publish.h"
#include "features/tutorial/FTUEManager.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/tutorial/TutorialCommands.h"
#include "runtime/tasks/Delay.h"
#include "screens/binding/BinderServices.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "screens/ui/transitions/TransitionManager.h"
#include "session/accounts/PhoneSdks.h"

namespace Brackwen::Client {

using DeferredClient::CommandDispatcher;
using DeferredClient::ISequencer;
using Sim::ClientEventDomains::Presentation;
namespace Ids = HardCodedProtoIDs;

void FTUEManager::Dispatch(const Ref<ISimCommand>& command) const {
    Get<ISequencer>()->RunUnsequenced(
        [commands = Get<CommandDispatcher>(), command] { return commands->DispatchAsync(command); });
}

static Ref<StartFTUEStepCmd> CommandToStart(const Ref<ProtoFTUEStep>& step) {
    auto command = New<StartFTUEStepCmd>();
    command->SetProtoStep(step);
    return command;
}

void FTUEManager::StartFTUEStep(const Ref<ProtoFTUEStep>& step) {
    if (!step || !step->Sequence) return;
    Dispatch(CommandToStart(step));
    NotifyStepStarted(step);
}

// Must be called after sending the command that starts the step. A step that runs immediately may end itself, and the
// command that ends it must be sent second.
void FTUEManager::NotifyStepStarted(const Ref<ProtoFTUEStep>& step) {
    _advanced.Remove(step);
    _lastStartedStepTime = Get<IClock>()->Elapsed();
    PublishGlobal(Presentation(), StepStateChangeEvent{step, StepStateChange::Started});
}

void FTUEManager::EndFTUEStep(const Ref<ProtoFTUEStep>& step) {
    if (!step || !step->Sequence) return;
    PublishGlobal(Presentation(), StepStateChangeEvent{step, StepStateChange::Ended});
    const auto content = Get<IProtoResolver>();
    const auto ftue = content->GetOrDefaultByID<ProtoFTUE>(Ids::FTUE);
    const auto misc = content->GetOrDefaultByID<ProtoMiscellaneous>(Ids::Misc);
    const auto command = New<EndFTUEStepCmd>();
    command->SetProtoStep(step);
    command->StepDuration = Get<IClock>()->Elapsed() - _lastStartedStepTime;
    command->SequenceIndex = ftue ? ftue->OrderOf(step->Sequence) : -1;
    command->LastStep = misc && misc->MetaSim && misc->MetaSim->LastFTUESequence == step->Sequence && !step->NextStep();
    if (command->LastStep) {
        Get<FirebaseSDKManager>()->TrackFTUECompleteEvent();
        Get<QzHexabondManager>()->TrackFinishedGuide();
    }
    Dispatch(command);
}

// Advances only once for each start of the step, no matter how often the player taps. Starts the next step before
// ending the current one. Without an active step, the tutorial would count as completed if the game were closed in
// between.
void FTUEManager::AdvanceFTUE(const Ref<ProtoFTUEStep>& current) {
    if (!current || !_advanced.Add(current)) return;
    const auto ftue = Get<IProtoResolver>()->GetOrDefaultByID<ProtoFTUE>(Ids::FTUE);
    const Ref<ProtoFTUEStep> next = ftue ? ftue->GetNextStep(current) : current->NextStep();
    if (next) Dispatch(CommandToStart(next));
    EndFTUEStep(current);
    if (next) NotifyStepStarted(next);
}

void FTUEManager::EndAllFTUESteps() {
    PublishGlobal(Presentation(), StepStateChangeEvent{nullptr, StepStateChange::EndedAll});
    Dispatch(New<EndAllFTUEStepsCmd>());
}

// Deactivates the object but keeps it in the targets, so that the tutorial can show it again later.
void FTUEManager::Hide(SceneObject& object) {
    std::vector<std::pair<std::string, Ref<DeferredClient::IUXObject>>> own;
    for (const auto& [key, targets] : _targets)
        for (const auto& each : targets)
            if (const auto target = each.Lock(); target && target->SceneObject().Get() == &object)
                own.emplace_back(key, target);
    object.SetActive(false);
    for (const auto& [key, target] : own) AddTarget(key, target);
}

void FTUEManager::SetSceneObjectActive(const Ref<SetSceneObjectActiveEffect>& effect, const Context& context) {
    SceneObject* object = FindObject(context, effect->Target, effect->SubTarget);
    if (!object) return;
    const bool isActive = !effect->ActiveExp || effect->ActiveExp->EvaluateOrDefault(context, true);
    if (isActive)
        object->SetActive(true);
    else
        Hide(*object);
}

void FTUEManager::SetVisible(const Ref<SetVisibleEffect>& effect, const Context& context) {
    SceneObject* object = FindObject(context, effect->Target, effect->SubTarget);
    if (!object) return;
    const bool isVisible = !effect->VisibleExp || effect->VisibleExp->EvaluateOrDefault(context, true);
    auto* transitions = object->Get<TransitionManager>();
    const auto hide = [self = WeakTo(this), hidden = Handle(object), transitions] { // called by `transitions`
        const bool isWantedAgain = transitions->DesiredTransitionState() == TransitionState::revealed;
        if (const auto manager = self.Lock(); manager && hidden && !isWantedAgain) manager->Hide(*hidden);
    };
    if (isVisible) {
        object->SetActive(true);
        if (transitions) transitions->Reveal(nullptr);
    } else if (!transitions || !object->IsActive() || !transitions->StackHide(hide)) {
        Hide(*object);
    }
}

static Task<> Grant(Ref<CommandDispatcher> commands, Ref<UIActionRegistry> actions, Ref<ISimCommand> command) {
    co_await commands->DispatchAsync(command);
    for (const char* count :
         {"increment_HUD_chips", "increment_HUD_diamonds", "increment_HUD_xp", "increment_HUD_vouchers"})
        actions->TryTriggerAction(count, IncrementHUDParam{1.5f});
}

void FTUEManager::GrantLoot(const Ref<GrantLootEffect>& effect, const Context&) {
    Get<ISequencer>()->RunUnsequenced([commands = Get<CommandDispatcher>(), actions = Get<UIActionRegistry>(), effect] {
        return Grant(commands, actions, New<FTUEGrantLootCmd>(effect));
    });
}

template<class Command>
static void ExecuteForPoint(const Ref<ISequencer>& sequencer, const Ref<CommandDispatcher>& commands,
                            const ProtoRef<ProtoAdventurePoint>& point) {
    const auto command = New<Command>();
    command->AdventurePointRef = point;
    DeferredClient::ForgetTask(sequencer->EnsureMetaSequenced(
        [commands, command]() -> Task<> { return commands->CheckAndDispatchAsync(command); }));
}

void FTUEManager::UnlockAdventurePoint(const Ref<UnlockAdventurePointEffect>& effect, const Context&) {
    ExecuteForPoint<FTUEUnlockAdventurePointCmd>(Get<ISequencer>(), Get<CommandDispatcher>(), effect->Proto);
}
void FTUEManager::CompleteAdventurePoint(const Ref<CompleteAdventurePointEffect>& effect, const Context&) {
    ExecuteForPoint<FTUECompleteAdventurePointCmd>(Get<ISequencer>(), Get<CommandDispatcher>(), effect->Proto);
}

void FTUEManager::OpenDeepLink(const Ref<OpenDeepLinkEffect>& effect, const Context&) {
    if (_services.Lock()->Has<IDeepLinks>()) Get<IDeepLinks>()->OpenLink(effect->DeepLinkURI, {});
}

// All tasks that wait for the same action share one listener.
Task<> FTUEManager::WaitForDataAction(const Ref<WaitForDataActionEffect>& effect, const Context&) {
    if (const auto* awaited = _awaitedActions.Find(effect->ActionName)) return awaited->GetTask();
    const TaskCompletionSource<> done;
    _awaitedActions[effect->ActionName] = done;
    const auto onAction = [](FTUEManager& self, const std::string& action, const Value&) {
        self.Get<UIActionRegistry>()->RemoveActionListeners(action, RefTo(&self));
        const TaskCompletionSource<> waiting = self._awaitedActions.At(action);
        self._awaitedActions.Remove(action);
        waiting.SetResult();
    };
    Get<UIActionRegistry>()->AddActionListener(effect->ActionName, WeakDelegate(this, onAction));
    return done.GetTask();
}

void FTUEManager::TriggerDataAction(const Ref<TriggerDataActionEffect>& effect, const Context&) {
    Get<UIActionRegistry>()->TryTriggerAction(effect->ActionName);
}

void FTUEManager::ShowZidorFTUEPointer(const Ref<ShowZidorFTUEPointerEffect>& effect, const Context& context) {
    ZidorFTUETriggerParam pointer{.TargetID = effect->PointerTarget->Evaluate(context),
                                  .Direction = static_cast<PointerDirection>(effect->Direction),
                                  .Duration = {}};
    if (effect->Duration > TimeSpan()) pointer.Duration = static_cast<float>(effect->Duration.TotalSeconds());
    Get<UIActionRegistry>()->TriggerAction("zidor_ftue_trigger_pointer_target", pointer);
}

Ref<DirectEventDispatcher> FTUEManager::GetEventDispatcher() const { return Presentation()->Dispatcher(); }

Task<> FTUEManager::Delay(TimeSpan duration, bool inGameTime) {
    return inGameTime ? Get<ISequencer>()->ScaledDelay(duration) : Qz::Delay(*Get<IClock>(), duration);
}

} // namespace Brackwen::Client
