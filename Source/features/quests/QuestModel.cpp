#include "features/quests/QuestModel.h"

#include "core/logging/QzLogger.h"
#include "features/rewards/PotentialLootItemData.h"
#include "game/EventDomains.h"
#include "game/HardCodedStrings.h"
#include "game/adventures/AdventureManager.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/LootEvents.h"
#include "game/powerups/GachaEvents.h"
#include "game/quests/AdventureQuest.h"
#include "game/tutorial/ProtoFTUE.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(QuestModel, NamedModelCollection, _id, _questProtoName, _ftueTarget, _questName, _questTitle,
               _questDescription, _questIcon, _questProgress, _questProgressLabel, _stateReadyToCollect,
               _questTimeRemaining, _showQuestTime, _rewardIcons, LootVomitData, self)

QuestModel::QuestModel(const Ref<QuestBase>& quest, const MetaServices& services)
    : Quest(quest), _id(quest->ProtoID()), _questProtoName(std::string(quest->Proto()->ProtoName())),
      _questIcon(quest->Proto()->Icon()), _services(services) {
    if (const auto& tutorial = quest->Proto()->FTUESequence) _ftueTarget->Set(std::string(tutorial->ProtoName()));
    _questTimeRemaining =
        New<TimerModel>(_services.Time, TimerModel::Window(), _services.Text(HardCodedProtoIDs::Strings::EventEnded));
    self = New<ActionHandlingModel<WeakRef<QuestModel>>>(_services.Actions, WeakTo(this));
    if (const auto rewards = quest->Rewards()) {
        const auto loot = Sim::PreviewLoot(*rewards, quest->Context());
        for (const Sim::PotentialLoot& each : loot)
            if (_rewardIcons->Items().size() < cMaxRewards)
                _rewardIcons->Add(New<PotentialLootItemData>(
                    _services.Actions, _rewardIcons->Count(), each,
                    LootDisplay{.ParentID = quest->ProtoID(), .NamesTitle = loot.size() == 1}));
    }
    RefreshModelData();
    QzLogger::LogVerbose("QuestModel", "{0}", _questTitle->Value());

    const auto refreshOn = [&]<class TEvent>(const TEvent*) {
        _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                    {this, [](QuestModel& model, const TEvent&) { model.RefreshModelData(); }});
    };
    refreshOn(static_cast<LootGrantedEvent*>(nullptr));
    refreshOn(static_cast<GachaRolledEvent*>(nullptr));
    refreshOn(static_cast<GachaRolledEndEvent*>(nullptr));
}

void QuestModel::OnRemove() {
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void QuestModel::RefreshModelData() {
    const int32_t goal = Quest->Goal(), progress = std::min(Quest->Progress(), goal);
    _questProgress->Max->SetUntyped(goal);
    _questProgress->Current->SetUntyped(progress);
    _questProgressLabel->Set(_services.Text(HardCodedProtoIDs::Strings::ProgressLabel, progress, goal));
    _stateReadyToCollect->Set(Quest->ReadyToCollect());
    _questName->Set(Quest->FriendlyName());
    _questTitle->Set(Quest->FriendlyTitle());
    _questDescription->Set(Quest->FriendlyDescription());
    const auto event = Quest->QuestEvent();
    _showQuestTime->Set(static_cast<bool>(event));
    if (event) _questTimeRemaining->UpdateEndTime(event->EndTime().ToDateTime());
}

TapTip QuestModel::CreateTapTip() const { return TapTip::WithTexts(_questName->Value(), _questDescription->Value()); }

bool QuestModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "nav") {
        const auto adventureQuest = Quest.As<AdventureQuest>();
        const auto casino = adventureQuest ? adventureQuest->GetAdventurePoint() : nullptr;
        if (casino && !_services.Player->AdventureManager()->GetAdventurePoints(casino).empty()) {
            _services.Actions->TriggerAction("enter_territory_state");
            return true;
        }
    }
    return ShowOrHideTapTip(*this, *_services.Actions, actionName, params) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params) ||
           _services.Actions->TryTriggerAction(actionName, ProtoQuestParam{Quest->Proto()});
}

} // namespace Brackwen::Client
