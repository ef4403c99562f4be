#include "features/quests/QuestsDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/lobby/LobbyServices.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/adventures/AdventureManager.h"
#include "game/clubs/ClubsQuest.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/quests/AdventureQuest.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestKinds.h"
#include "game/quests/QuestManager.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using Sim::Proto::eQuestCategory;

static constexpr const char* cChannel = "QuestsDataProvider";

QZ_SCREEN_DATA(QuestsDataModel, NamedModelCollection, Quests, QuestCategories, CurrentQuestCategory, CategoryShown,
               DailyQuestPipCount, WeeklyQuestPipCount, AchievementQuestPipCount, EventQuestPipCount, ShowRefreshTimer,
               RefreshesIn)

static bool IsForClub(const QuestBase& quest) {
    const auto proto = quest.Proto().As<Sim::Proto::ProtoQuestEventBased>();
    return proto && proto->Kind().Event.Event == &TypeOf<Sim::Proto::ClubsQuest>();
}

QuestsDataModel::QuestsDataModel(const MetaServices& services, Ref<IDeepLinks> links, Category startingCategory,
                                 bool hasClubs)
    : _services(services), _links(std::move(links)), _hasClubs(hasClubs) {
    CurrentQuestCategory = New<QuestCategoryModel>(_services);
    RefreshesIn = New<TimerModel>(_services.Time);
    ChangeCategory(startingCategory);
    Listen();
}

void QuestsDataModel::Listen() {
    using Self = QuestsDataModel;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "claim_quest", this, &Self::OnClaimQuest);
    _actions.On(actions, "go_to_quest_casino", this, &Self::OnGoToQuestCasino);
    _actions.On(actions, "update_pips", this, [](Self& self) {
        self.UpdateCategories();
        self.UpdatePips();
    });

    const Ref<DirectEventDispatcher>& game = _services.Player->EventDispatcher();
    _subscriber.SubscribeGlobal(game, {this, [](Self& self, const QuestUpdateEvent&) { self.RefreshQuestList(); }});
    _subscriber.SubscribeGlobal(game, {this, [](Self& self, const QuestStartEvent&) { self.RefreshQuestList(); }});
    _subscriber.SubscribeGlobal(game, {this, [](Self& self, const RefreshQuestsEvent&) { self.RefreshQuestList(); }});
    _subscriber.SubscribeGlobal(
        game, {this, [](Self& self, const DCC::Shared::DCCUpdateLocalEvent&) { self.RefreshQuestList(); }});
    _subscriber.SubscribeGlobal(game, {this, [](Self& self, const QuestUpdateProgressEvent& progress) {
                                           for (const Ref<ModelBase>& row : *self.Quests)
                                               if (const auto shown = row.Cast<QuestModel>();
                                                   shown->Quest == progress.Quest)
                                                   shown->RefreshModelData();
                                       }});
}

void QuestsDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void QuestsDataModel::ChangeCategory(Category category) {
    CategoryShown->Set(static_cast<int32_t>(category));
    RefreshQuestList();
}

// Also adds tabs for categories that have become available while the lobby is open.
void QuestsDataModel::UpdateCategories() {
    std::vector<Ref<QuestSlot>> slots = _services.Player->QuestManager()->QuestSlots();
    if (std::cmp_not_equal(slots.size(), QuestCategories->Count())) {
        std::ranges::stable_sort(slots, {}, [](const Ref<QuestSlot>& slot) { return slot->Proto()->Category; });
        QuestCategories->Clear();
        for (const Ref<QuestSlot>& slot : slots) QuestCategories->Add(New<QuestCategoryModel>(_services, slot));
    }
    Ref<QuestSlot> shown;
    for (const Ref<ModelBase>& each : *QuestCategories) {
        const auto tab = each.Cast<QuestCategoryModel>();
        tab->UpdatePrizeProgress();
        tab->Selected->Set(static_cast<int32_t>(tab->GetCategory()) == CategoryShown->Value());
        if (tab->Selected->Value()) shown = tab->Slot();
    }
    if (shown)
        CurrentQuestCategory->Show(shown);
    else
        CurrentQuestCategory->ShowLocked();
    CurrentQuestCategory->Selected->Set(static_cast<bool>(shown));
}

std::vector<Ref<QuestBase>> QuestsDataModel::QuestsOf(Category category) const {
    std::vector<Ref<QuestBase>> quests = _services.Player->QuestManager()->GetQuests(category);
    for (const Ref<Adventure>& adventure : _services.Player->AdventureManager()->GetAdventures())
        if (const auto& quest = adventure->CompletionQuest(); quest && !quest->ReadyToCollect())
            if (const auto proto = quest->Proto(); proto && proto->Category == category) quests.push_back(quest);
    if (!_hasClubs) std::erase_if(quests, [](const auto& quest) { return IsForClub(*quest); });
    return quests;
}

void QuestsDataModel::RefreshQuestList() {
    UpdateCategories();
    const auto shown = static_cast<Category>(CategoryShown->Value());
    ShowRefreshTimer->Set(CurrentQuestCategory->Slot() && (shown == Category::Daily || shown == Category::Weekly));
    const NewDayEventScheduler& calendar = *_services.Player->NewDayEventScheduler();
    RefreshesIn->Set(_services.Time->CoordinatedNow(),
                     shown == Category::Weekly ? calendar.NextWeekTime() : calendar.NextDayTime());

    std::vector<Ref<QuestBase>> quests = QuestsOf(shown);
    std::ranges::stable_sort(quests, std::ranges::greater(), [](const Ref<QuestBase>& quest) {
        return static_cast<float>(quest->Progress()) / static_cast<float>(std::max(quest->Goal(), 1));
    });
    Quests->Clear();
    for (const Ref<QuestBase>& quest : quests) Quests->Add(New<QuestModel>(quest, _services));
    UpdatePips();
}

void QuestsDataModel::UpdatePips() {
    const auto count = [this](IntModel& pips, Category category) {
        const Ref<QuestSlot> slot = _services.Player->QuestManager()->GetQuestSlot(category);
        pips.Set(slot ? slot->ClaimableCount() : 0);
    };
    count(*DailyQuestPipCount, Category::Daily);
    count(*WeeklyQuestPipCount, Category::Weekly);
    count(*AchievementQuestPipCount, Category::Achievement);
    count(*EventQuestPipCount, Category::Event);
}

bool QuestsDataModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    static constexpr std::string_view cPrefix = "QuestCategory_";
    if (!actionName.starts_with(cPrefix)) return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    for (const Enumerator& category : TypeOf<Category>().Enumerators())
        if (actionName.substr(cPrefix.size()) == category.name) {
            ChangeCategory(static_cast<Category>(category.value));
            return true;
        }
    throw ArgumentException("There are no quests of the sort " + actionName);
}

void QuestsDataModel::OnClaimQuest(const Value& param) {
    const auto shown = ModelParam<QuestModel>(param);
    if (!shown) return;
    if (_services.Player->QuestManager()->CanClaim(shown->Quest))
        DeferredClient::ForgetTask(Claim(shown->Quest));
    else
        QzLogger::LogError(cChannel, "Attempted to claim a non-active quest");
}

Task<> QuestsDataModel::Claim(Ref<QuestBase> quest) {
    const MetaServices services = _services;
    const auto loot = co_await DispatchForLoot(services, New<ClaimQuestRewardsCmd>(quest));
    if (services.Reviews)
        services.Reviews->SetAppReviewReadyState(Format("Claim reward from quest {0}", quest->Proto()->Category));
    ShowRewards(services, loot, UILayerId::LocalPopupLayer6);
    RefreshQuestList();
    services.Actions->TryTriggerAction("update_pips");
}

// Returns the quest's room. If the quest has several rooms, returns the one in the furthest casino.
static Ref<ProtoZidorRoom> RoomOf(const QuestBase& quest, const AdventureManager& adventures) {
    const ProtoQuest& proto = *quest.Proto();
    if (const auto own = quest.ZidorRoom()) return own;
    if (proto.QuestZidorRoom) return proto.QuestZidorRoom.Proto();
    Ref<ProtoZidorRoom> room;
    int32_t furthest = 0;
    for (const auto& each : proto.QuestZidorRooms)
        if (const int32_t index = adventures.GetAdventurePointIndex(each); index >= furthest) {
            furthest = index;
            room = each.Proto();
        }
    return room;
}

// Returns the quest's casino, or the last open casino that has the quest's room. If no such casino is open, returns the
// player's current casino.
CameraMoveParam QuestsDataModel::PlaceOf(const Ref<QuestBase>& quest) const {
    const AdventureManager& adventures = *_services.Player->AdventureManager();
    const auto adventureQuest = quest.As<AdventureQuest>();
    const auto casino =
        adventureQuest ? adventureQuest->GetAdventurePoint() : quest->Proto()->QuestAdventurePoint.Proto();
    const auto room = casino ? nullptr : RoomOf(*quest, adventures);
    AdventureManager::Points candidates;
    if (casino) candidates = adventures.GetAdventurePoints(casino);
    if (room) candidates = adventures.GetAdventurePoints(ProtoRef<ProtoZidorRoom>(room));

    CameraMoveParam place{.Casino = adventures.CurrentPoint(), .Time = 0.5f};
    for (const Ref<AdventurePoint>& candidate : candidates)
        if (!place.Casino || candidate->IsOpen()) place = {.Casino = candidate, .ZidorRoom = room, .Time = 0.5f};
    return place;
}

void QuestsDataModel::OnGoToQuestCasino(const Value& param) {
    const auto shown = ModelParam<QuestModel>(param);
    if (!shown) return;
    const std::string link = shown->Quest->Proto()->DeepLinkURI;
    if (_links && !link.empty()) return _links->OpenLink(link, {});
    _services.Actions->TryTriggerAction("drevask_strip_select_casino", PlaceOf(shown->Quest));
}

QZ_SCREEN_DATA(QuestsDataProvider, MetaDataProvider, QuestData)

void QuestsDataProvider::Initialize(const Ref<IIntent>&) {
    const Ref<Container> container = _container.Lock();
    QuestData = New<QuestsDataModel>(Services(), container->TryResolve<IDeepLinks>(), eQuestCategory::Daily,
                                     container->Has<IClubs>());
}

void QuestsDataProvider::SetActiveTab(QuestsDataModel::Category tab) {
    using Sim::Meta::Commands::SyncQuestAvailabilityCmd;
    Services().Commands->Dispatch(New<SyncQuestAvailabilityCmd>());
    QuestData->ChangeCategory(tab);
}

} // namespace Brackwen::Client
