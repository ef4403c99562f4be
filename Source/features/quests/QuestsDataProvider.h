#pragma once
// The quests screen: a tab for each sort of quests, those of the open tab, and how many wait to be claimed in each.
//
//     quests->SetActiveTab(eQuestCategory::Weekly);
//
//     {"type": "ButtonControl", "DataKey": "QuestData", "Result": "DataAction", "ActionName": "QuestCategory_Weekly"}
//     {"type": "ButtonControl", "DataKey": ".self", "Result": "DataAction", "ActionName": "claim_quest"}
//
// "go_to_quest_casino" takes the player from a quest to where he can play it.
#include "features/MetaDataProvider.h"
#include "features/quests/QuestCategoryModel.h"
#include "features/quests/QuestModel.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class QuestsDataModel final : public NamedModelCollection {
public:
    using Category = Sim::Proto::eQuestCategory;

    QuestsDataModel(const MetaServices& services, Category startingCategory);
    static void Describe(DescriptionOf<QuestsDataModel>& type);

    void ChangeCategory(Category category);
    void RefreshQuestList();
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<ArrayModel> Quests;          // of QuestModels: those that are nearly done come first
    Own<ArrayModel> QuestCategories; // of QuestCategoryModels
    Ref<QuestCategoryModel> CurrentQuestCategory;
    Own<IntModel> CategoryShown;
    Own<IntModel> DailyQuestPipCount, WeeklyQuestPipCount, AchievementQuestPipCount, EventQuestPipCount;
    Own<BoolModel> ShowRefreshTimer;
    Ref<TimerModel> RefreshesIn;

private:
    void Listen();
    void OnClaimQuest(const Value& param);
    Task<> Claim(Ref<QuestBase> quest);
    void OnGoToQuestCasino(const Value& param);
    Task<> GoToCasino(Ref<AdventurePoint> casino);
    Ref<AdventurePoint> CasinoFor(const ProtoQuest& quest) const;
    void UpdatePrizes();

    const MetaServices _services;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

class QuestsDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<QuestsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    void Refresh() { QuestData->RefreshQuestList(); }
    void SetActiveTab(QuestsDataModel::Category tab) { QuestData->ChangeCategory(tab); }

    Ref<QuestsDataModel> QuestData;
};

} // namespace Brackwen::Client
