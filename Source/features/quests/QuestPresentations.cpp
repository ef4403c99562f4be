#include "features/quests/QuestPresentations.h"

#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/liveevents/ProtoToaster.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestEventBased.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestKinds.h"
#include "game/quests/QuestManager.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/stats/ReportStatCmd.h"

namespace Brackwen::Client {

namespace IDs = HardCodedProtoIDs;
using Sim::ClientEventDomains::Presentation;

void QuestManagerPresentation::Initialize() {
    // If the condition throws, no notice is shown, but other listeners still receive the event.
    const auto isWanted = [this](ProtoMiscellaneous::Condition ProtoMiscellaneous::*condition) {
        const MetaServices services(*_container.Lock());
        const auto misc = services.Content<ProtoMiscellaneous>(IDs::Misc);
        const auto& wanted = *misc.*condition;
        return wanted && wanted->EvaluateOrDefault(New<MetaSimContext>(services.Player), false);
    };
    _subscriber.SubscribeGlobal(Presentation(), [this, isWanted](const QuestStartEvent& event) {
        if (isWanted(&ProtoMiscellaneous::ShowQuestAddToasters)) ShowToaster(IDs::QuestAddedToaster, event.Quest);
    });
    _subscriber.SubscribeGlobal(Presentation(), [this, isWanted](const QuestUpdateProgressEvent& event) {
        const QuestBase& quest = *event.Quest;
        if (event.Complete && event.Quest.As<AdventureQuest>()) // no dialog updates the HUD for these rewards
            _container.Lock()->Resolve<UIActionRegistry>()->TryTriggerAction("update_hud_resources_instant");
        const bool isDone = event.Complete || quest.Progress() >= quest.Goal() || quest.ReadyToCollect();
        const auto proto = quest.Proto();
        if (!isDone || !proto || proto->Category == Sim::Proto::eQuestCategory::CasinoAdvancement ||
            _container.Lock()->Resolve<ToasterManager>()->IsToasterQueued(proto))
            return;
        if (isWanted(&ProtoMiscellaneous::ShowQuestCompleteToasters))
            ShowToaster(IDs::QuestCompleteToaster, event.Quest);
    });
    // Drops a queued notice if the player has claimed the reward in the meantime or the quest is gone.
    _subscriber.SubscribeGlobal(Presentation(), [this](const QuestUpdateEvent& event) {
        _container.Lock()->Resolve<ToasterManager>()->Drop(event.Quest->Proto());
    });
}

// Shows a notice about the quest. Tapping it opens the quests screen.
void QuestManagerPresentation::ShowToaster(int32_t toasterId, const Ref<QuestBase>& quest) const {
    const Ref<Container> container = _container.Lock();
    const MetaServices services(*container);
    const auto toaster = services.Resolver->GetOrDefaultByID<ProtoToaster>(toasterId);
    if (!toaster) return;
    container->Resolve<ToasterManager>()->QueueToaster(
        {.title = TextOf(toaster->TitleText()),
         .message = TextOf(toaster->MessageText()->Format(quest->FriendlyDescription())),
         .iconName = toaster->IconImage,
         .backingName = toaster->BackingImage,
         .key = quest->Proto(),
         .onClick = [actions = services.Actions] { actions->TryTriggerAction("enter_quest_state"); }});
}

void ZidorSimQuestListenerPresentation::Initialize() {
    const MetaServices services(*_container.Lock());
    for (const QuestData& data : services.Player->QuestManager()->ActiveQuests()) {
        const auto quest = data.Quest.As<QuestEventBased>();
        if (!quest || data.State != QuestState::Active || !quest->Proto() || !quest->Proto()->Kind().HappensInRounds())
            continue;
        const auto count = [commands = services.Commands, quest = WeakTo(quest.Get())](int32_t objective,
                                                                                       int32_t progress) {
            const Ref<QuestEventBased> counted = quest.Lock();
            if (counted && !counted->ReadyToCollect())
                commands->Dispatch(New<ProgressQuestCmd>(counted, objective, progress));
        };
        _subscriber.SubscribeGlobal(Presentation(), quest->CreateEventHandler(count));
    }
    _subscriber.SubscribeGlobal(Presentation(), [commands = services.Commands](const RequestStatReportedEvent& report) {
        commands->Dispatch(New<ReportStatCmd>(report.Data));
    });
}

} // namespace Brackwen::Client
