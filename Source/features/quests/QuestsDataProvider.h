#pragma once
// Data for the quests screen: a tab for each quest category with its number of claimable rewards, and the quests of the
// open tab.
//
//     quests->SetActiveTab(eQuestCategory::Weekly);
//
//     {"type": "ButtonControl", "DataKey": "QuestData", "Result": "DataAction", "ActionName": "QuestCategory_Weekly"}
//     {"type": "ButtonControl", "DataKey": ".self", "Result": "DataAction", "ActionName": "claim_quest"}
//
// "go_to_quest_casino" takes the player to the casino where the quest can be played. Adventure quests are listed only
// until they are complete, because their rewards are paid automatically.
#include "features/MetaDataProvider.h"
#include "features/quests/QuestCategoryModel.h"
#include "features/quests/QuestModel.h"
#include "screens/binding/BinderServices.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class QuestsDataModel final : public NamedModelCollection {
public:
    using Category = Sim::Proto::eQuestCategory;

    // `links` may be null. If `hasClubs` is false, club quests are hidden.
    QuestsDataModel(const MetaServices& services, Ref<IDeepLinks> links, Category startingCategory, bool hasClubs);
    static void Describe(DescriptionOf<QuestsDataModel>& type);

    void ChangeCategory(Category category);
    void RefreshQuestList();
    void OnRemove() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<ArrayModel> Quests;          // QuestModels, in descending order of progress
    Own<ArrayModel> QuestCategories; // QuestCategoryModels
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
    CameraMoveParam PlaceOf(const Ref<QuestBase>& quest) const;
    void UpdateCategories();
    std::vector<Ref<QuestBase>> QuestsOf(Category category) const;
    void UpdatePips();

    const MetaServices _services;
    const Ref<IDeepLinks> _links;
    const bool _hasClubs;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

class QuestsDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<QuestsDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;

    void Refresh() { QuestData->RefreshQuestList(); }
    void SetActiveTab(QuestsDataModel::Category tab); // also adds quests that have become available

    Ref<QuestsDataModel> QuestData;
};

} // namespace Brackwen::Client
