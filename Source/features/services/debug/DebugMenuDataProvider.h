#pragma once
// The data provider for the debug dialog: information about the session, the game's clock, the buttons for debug
// actions, and the player's quests.
//
//     {"type": "ArrayTemplateBinder", "DataKey": "Actions", "_template": "UI/Debug/Action"}
//     {"type": "SliderControl", "DataKey": "Timescale"}
#include "core/events/Subscriber.h"
#include "features/MetaDataProvider.h"
#include "features/quests/QuestCategoryModel.h"
#include "features/quests/QuestModel.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

// The model of a button that triggers a UI action.
class DebugActionModel final : public NamedModelCollection {
public:
    DebugActionModel(std::string name, std::string label, Ref<UIActionRegistry> actions)
        : Label(std::move(label)), _name(std::move(name)), _registry(std::move(actions)) {}
    static void Describe(DescriptionOf<DebugActionModel>& type);
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override;

    Own<StringModel> Label;

private:
    const std::string _name;
    const Ref<UIActionRegistry> _registry;
};

class DebugMenuDataProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"DebugDialog", UILayerId::GlobalPopupLayer};
    static void Describe(DescriptionOf<DebugMenuDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> SessionInfo, CurrentTimeOffset, NewTimeOffset, CurrentGametime, TimescaleLabel, LoadDelayLabel;
    Own<BoolModel> SimOfferEnabledStatus;
    Own<BoundedNumberModel> Timescale{0.5f, 10.0f, 1.0f};
    Own<InputModel> PassPointAmount{"100"};
    Own<ArrayModel> Actions, RoundActions, DrawActions; // DebugActionModels
    Own<ArrayModel> ActiveQuests, QuestCategories;
    Ref<QuestCategoryModel> SelectedQuestCategoryModel;
    Ref<ChoiceModel> QuestCategoryOptions;

private:
    void ListenToActions();
    void ShowTime();
    void ChangeOffset(TimeSpan delta);
    void ResetOffset();
    Task<> SubmitOffset();
    void StoreOffset() const;
    void ScaleTime(float scale);
    void ShowLoadDelay();
    void ChangeLoadDelay();
    Task<> ToggleOffers();
    void RefreshQuestCategoriesList();
    void OnCategoryChanged();
    void UpdateQuests();
    Task<> AdvanceQuest(Ref<QuestModel> quest, int32_t progress);
    Task<> ResetSelectedQuestSlot();

    TimeSpan _timeOffset; // chosen by the tester; SubmitOffset() applies it
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
