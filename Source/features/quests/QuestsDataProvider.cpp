#include "features/quests/QuestsDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/lobby/CasinoTravel.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/adventures/AdventureManager.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/NewDayEventScheduler.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestEvents.h"
#include "game/quests/QuestManager.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using Sim::Proto::eQuestCategory;

static constexpr const char* cChannel = "QuestsDataProvider";

MODELS(QuestsDataModel, NamedModelCollection, Quests, QuestCategories, CurrentQuestCategory, CategoryShown,
       DailyQuestPipCount, WeeklyQuestPipCount, AchievementQuestPipCount, EventQuestPipCount, ShowRefreshTimer,
       RefreshesIn)

QuestsDataModel::QuestsDataModel(const MetaServices& services, Category startingCategory) : _services(services) {
    CurrentQuestCategory = New<QuestCategoryModel>(_services);
    RefreshesIn = New<TimerModel>(_services.Time);
    std::vector<Ref<QuestSlot>> slots = _services.Player->QuestManager()->QuestSlots();
    std::ranges::stable_sort(slots, {}, [](const Ref<QuestSlot>& slot) { return slot->Proto()->Category; });
    for (const Ref<QuestSlot>& slot : slots) QuestCategories->Add(New<QuestCategoryModel>(_services, slot));
    ChangeCategory(startingCategory);
    Listen();
}

void QuestsDataModel::Listen() {
    using Self = QuestsDataModel;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "claim_quest", this, &Self::OnClaimQuest);
    _actions.On(actions, "go_to_quest_casino", this, &Self::OnGoToQuestCasino);
    _actions.On(actions, "update_pips", this, &Self::UpdatePrizes);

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
    CurrentQuestCategory->ShowLocked();
    for (const Ref<ModelBase>& each : *QuestCategories) {
        const auto tab = each.Cast<QuestCategoryModel>();
        tab->Selected->Set(tab->GetCategory() == category);
        if (tab->Selected->Value()) CurrentQuestCategory->Show(tab->Slot());
    }
    RefreshQuestList();
}

void QuestsDataModel::RefreshQuestList() {
    const auto shown = static_cast<Category>(CategoryShown->Value());
    const Ref<QuestManager>& manager = _services.Player->QuestManager();
    ShowRefreshTimer->Set(CurrentQuestCategory->Slot() && (shown == Category::Daily || shown == Category::Weekly));
    const NewDayEventScheduler& calendar = *_services.Player->NewDayEventScheduler();
    RefreshesIn->Set(_services.Time->CoordinatedNow(),
                     shown == Category::Weekly ? calendar.NextWeekTime() : calendar.NextDayTime());

    std::vector<Ref<QuestBase>> quests = manager->GetQuests(shown);
    std::ranges::stable_sort(quests, std::ranges::greater(), [](const Ref<QuestBase>& quest) {
        return static_cast<float>(quest->Progress()) / static_cast<float>(std::max(quest->Goal(), 1));
    });
    Quests->Clear();
    for (const Ref<QuestBase>& quest : quests) Quests->Add(New<QuestModel>(quest, _services));
    UpdatePrizes();

    const auto count = [&](IntModel& pips, Category category) {
        pips.Set(static_cast<int32_t>(std::ranges::count_if(
            manager->GetQuests(category), [](const Ref<QuestBase>& quest) { return quest->ReadyToCollect(); })));
    };
    count(*DailyQuestPipCount, Category::Daily);
    count(*WeeklyQuestPipCount, Category::Weekly);
    count(*AchievementQuestPipCount, Category::Achievement);
    count(*EventQuestPipCount, Category::Event);
}

void QuestsDataModel::UpdatePrizes() { CurrentQuestCategory->UpdatePrizeProgress(); }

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
    const auto loot = co_await DispatchForLoot(services, New<Sim::Meta::Commands::ClaimQuestRewardsCmd>(quest));
    if (services.Reviews)
        services.Reviews->SetAppReviewReadyState(Format("Claim reward from quest {0}", quest->Proto()->Category));
    ShowRewards(services, loot, UILayerId::LocalPopupLayer6);
    RefreshQuestList();
    services.Actions->TryTriggerAction("update_pips");
}

// The casino of the quest that the player can play in; of several the last one.
Ref<AdventurePoint> QuestsDataModel::CasinoFor(const ProtoQuest& quest) const {
    const Ref<AdventureManager>& adventures = _services.Player->AdventureManager();
    std::vector<Ref<AdventurePoint>> candidates;
    if (quest.QuestAdventurePoint) {
        candidates = adventures->GetAdventurePoints(quest.QuestAdventurePoint.Proto());
    } else if (quest.QuestZidorRoom) {
        candidates = adventures->GetAdventurePoints(quest.QuestZidorRoom);
    } else {
        int32_t furthest = 0;
        for (const auto& room : quest.QuestZidorRooms)
            if (const int32_t index = adventures->GetAdventurePointIndex(room); index >= furthest) {
                furthest = index;
                candidates = adventures->GetAdventurePoints(room);
            }
    }
    Ref<AdventurePoint> best = adventures->LatestCampaignAdventurePoint();
    for (const Ref<AdventurePoint>& candidate : candidates)
        if (!best || candidate->IsOpen()) best = candidate;
    return best;
}

void QuestsDataModel::OnGoToQuestCasino(const Value& param) {
    const auto shown = ModelParam<QuestModel>(param);
    if (!shown) return;
    _services.Actions->TryTriggerAction("drevask_strip_camera_zoom_out_instant");
    _services.Actions->TryTriggerAction("exit_quest_state");
    DeferredClient::ForgetTask(GoToCasino(CasinoFor(*shown->Quest->Proto())));
}

Task<> QuestsDataModel::GoToCasino(Ref<AdventurePoint> casino) {
    const MetaServices services = _services; // the screen closes on the way
    if (!casino) QzLogger::LogError(cChannel, "No casinos found to pan to");
    co_await TravelToCasino(services, casino, 500);
    if (casino) services.Actions->TryTriggerAction("drevask_strip_select_casino", casino);
}

void QuestsDataProvider::Describe(DescriptionOf<QuestsDataProvider>& type) {
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    type.Field("QuestData", &QuestsDataProvider::QuestData);
}

void QuestsDataProvider::Initialize(const Ref<IIntent>&) {
    QuestData = New<QuestsDataModel>(Services(), eQuestCategory::Daily);
}

} // namespace Brackwen::Client
