#include "features/services/debug/DebugMenuDataProvider.h"

#include "core/time/TimeUtils.h"
#include "engine/device/Preferences.h"
#include "features/ModelParam.h"
#include "features/services/debug/DebugActions.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/offers/OfferCommands.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/player/Player.h"
#include "game/quests/QuestCommands.h"
#include "game/quests/QuestManager.h"
#include "game/time/DebugTimeCommands.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/EngineTimeScaleManager.h"
#include "screens/frame/TaskExtensions.h"
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/time/ScaledTimeProvider.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using DeferredSim::ScaledTimeProvider;
using Qz::Core::Time::TimeUtils::FormatTimeSpan;

QZ_SCREEN_DATA(DebugActionModel, NamedModelCollection, Label)

bool DebugActionModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName != "run") return NamedModelCollection::TryDefaultActionHandling(actionName, params);
    _registry->TriggerAction(_name);
    return true;
}

void DebugMenuDataProvider::Describe(DescriptionOf<DebugMenuDataProvider>& type) {
    using Self = DebugMenuDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SessionInfo, CurrentTimeOffset, NewTimeOffset, CurrentGametime, TimescaleLabel,
            LoadDelayLabel, SimOfferEnabledStatus, Timescale, PassPointAmount, Actions, RoundActions, DrawActions,
            ActiveQuests, QuestCategories, SelectedQuestCategoryModel, QuestCategoryOptions)
}

static Ref<ScaledTimeProvider> LoadTimeProvider(Container& services) {
    return services.Resolve<DeferredSim::IPersistencyStore>()->Load<ScaledTimeProvider>(
        ScaledTimeProvider::PID(), DeferredSim::PersistentLoadOp::ReadOnly);
}

using Buttons = std::span<const std::pair<const char*, const char*>>;

// Actions that are handled by DebugMenuDataProvider or by the city.
static constexpr std::pair<const char*, const char*> cOwnActions[] = {
    {"DEBUG_load_delay_changed", "Slower downloads"},
    {"DEBUG_complete_latest_adventure_point", "Newest casino done"},
    {"DEBUG_time_scale_reset", "Usual speed"},
    {"DEBUG_toggle_offers", "Offers on or off"},
    {"DEBUG_almost_complete_category_quests", "Quests almost done"},
    {"DEBUG_complete_category_quests", "Quests done"},
    {"DEBUG_reset_quest_slot", "New quests"},
};
// Actions that are handled by RoomCheats during a round. The actions in cDrawActions are handled by the dialog for
// powerup bundles.
static constexpr std::pair<const char*, const char*> cRoundActions[] = {
    {"DEBUG_toggle_daub_cheat", "Daub any space"},      {"DEBUG_add_power_up", "Taps place powerups"},
    {"DEBUG_catch_up", "Daub what was called"},         {"DEBUG_end_game", "End the round"},
    {"DEBUG_test_zidor_game_error", "Break the round"},
};
// Additional actions for rounds with hidden items.
static constexpr std::pair<const char*, const char*> cItemRoundActions[] = {
    {"DEBUG_cheat_zidor", "Bingo on this card"},
    {"DEBUG_cheat_all_zidor", "Bingo on all"},
};
static constexpr std::pair<const char*, const char*> cDrawActions[] = {
    {"DEBUG_add_power_up_card", "Add this card"},
    {"DEBUG_clear_power_up_card", "No cards"},
    {"DEBUG_roll_standard_powerups_bundle", "Draw them"},
    {"DEBUG_roll_premium_powerups_bundle", "Draw them in gold"},
};

void DebugMenuDataProvider::Initialize(const Ref<IIntent>&) {
    const Ref<Container> container = _container.Lock();
    const auto mode = container->Resolve<EnginePrefsDrivenConfig>()->ConnectionMode;
    SessionInfo->Set(Format("Session Mode: {0}, QzID: {1}, PublisherID: -1",
                            mode == SessionConnectionMode::Online ? "Online" : "Offline",
                            Services().Player->Player()->QzID()));
    SimOfferEnabledStatus->Set(Services().Player->TacticalOfferManager()->AreSubscriptionsEnabled());
    ShowLoadDelay();
    for (const auto& actions : {CheatActions(), ToolActions()})
        for (const DebugAction& action : actions)
            Actions->Add(New<DebugActionModel>(action.Name, action.Label, Services().Actions));
    const auto hidesItems =
        container->Resolve<IDataProvidingService>()->TryGetModel<BoolModel>(DataKey{"IsSingleRoom"});
    for (const auto& [list, buttons] :
         {std::pair<Ref<ArrayModel>, Buttons>(Actions, cOwnActions),
          {RoundActions, cRoundActions},
          {RoundActions, hidesItems && hidesItems->Value() ? cItemRoundActions : Buttons()},
          {DrawActions, cDrawActions}})
        for (const auto& [name, label] : buttons) list->Add(New<DebugActionModel>(name, label, Services().Actions));
    ResetOffset();
    CurrentTimeOffset->Set(FormatTimeSpan(_timeOffset));
    const float scale = container->Resolve<EngineTimeScaleManager>()->MetaSimScale();
    Timescale->Current->SetUntyped(scale);
    TimescaleLabel->Set(Format("{0:.0}", scale));
    RefreshQuestCategoriesList();
}

void DebugMenuDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    ListenToActions();
    _subscriber.SubscribeGlobal(Services().Player->EventDispatcher(),
                                [this](const DCC::Shared::DCCUpdateLocalEvent&) { RefreshQuestCategoriesList(); });
    Timescale->OnCurrentChanged.Add(
        WeakDelegate(this, [](DebugMenuDataProvider& self) { self.ScaleTime(self.Timescale->Current->AsFloat()); }));
}

void DebugMenuDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

// How far a debug action advances a quest: by a tenth of its goal, to one step before the goal, or to the goal.
static int32_t ATenth(const QuestBase& quest) { return (quest.Goal() + 9) / 10; }
static int32_t AllButOne(const QuestBase& quest) { return quest.Goal() - quest.Progress() - 1; }
static int32_t All(const QuestBase& quest) { return quest.Goal(); }

void DebugMenuDataProvider::ListenToActions() {
    using Self = DebugMenuDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "DEBUG_time_offset_changed_data_provider", this, &Self::ChangeOffset);
    _actions.On(actions, "DEBUG_time_submit_data_provider", this, [](Self& self) { ForgetTask(self.SubmitOffset()); });
    _actions.On(actions, "DEBUG_time_reset_data_provider", this, &Self::ResetOffset);
    _actions.On(actions, "DEBUG_time_scale_reset", this, [](Self& self) { self.Timescale->SetUntyped(1.0f); });
    _actions.On(actions, "DEBUG_load_delay_changed", this, &Self::ChangeLoadDelay);
    _actions.On(actions, "DEBUG_toggle_offers", this, [](Self& self) { ForgetTask(self.ToggleOffers()); });
    _actions.On(actions, "DEBUG_reset_quest_slot", this, [](Self& self) { ForgetTask(self.ResetSelectedQuestSlot()); });

    static constexpr std::pair<const char*, int32_t (*)(const QuestBase&)> cSteps[] = {
        {"DEBUG_progress_quest", &ATenth}, {"DEBUG_almost_complete_quest", &AllButOne}, {"DEBUG_complete_quest", &All}};
    for (const auto& [action, step] : cSteps)
        _actions.On(actions, action, this, [step](Self& self, const Value& param) {
            if (const auto quest = ModelParam<QuestModel>(param))
                ForgetTask(self.AdvanceQuest(quest, step(*quest->Quest)));
        });
    static constexpr std::pair<const char*, int32_t (*)(const QuestBase&)> cStepsOfAll[] = {
        {"DEBUG_almost_complete_category_quests", &AllButOne}, {"DEBUG_complete_category_quests", &All}};
    for (const auto& [action, step] : cStepsOfAll)
        _actions.On(actions, action, this, [step](Self& self) {
            for (const Ref<ModelBase>& each : ArrayModel::Elements(self.ActiveQuests->Items())) {
                const auto quest = each.Cast<QuestModel>();
                ForgetTask(self.AdvanceQuest(quest, step(*quest->Quest)));
            }
        });
}

// Time.

void DebugMenuDataProvider::ShowTime() {
    CurrentGametime->Set(TextOf(LoadTimeProvider(*_container.Lock())->CoordinatedNow()));
    NewTimeOffset->Set(FormatTimeSpan(_timeOffset));
}

void DebugMenuDataProvider::ChangeOffset(TimeSpan delta) {
    _timeOffset = _timeOffset + delta;
    ShowTime();
}

void DebugMenuDataProvider::ResetOffset() {
    _timeOffset = LoadTimeProvider(*_container.Lock())->DebugOffset;
    ShowTime();
    StoreOffset();
}

void DebugMenuDataProvider::StoreOffset() const {
    _container.Lock()->Resolve<Engine::Preferences>()->SetFloat("DEBUG_TimeOffset",
                                                                static_cast<float>(_timeOffset.TotalSeconds()));
}

Task<> DebugMenuDataProvider::SubmitOffset() {
    CurrentTimeOffset->Set(FormatTimeSpan(_timeOffset));
    const auto move = New<DEBUG_SynchronizeTimeScaleCmd>();
    move->DebugOffset = _timeOffset;
    co_await Services().Commands->CheckAndDispatchAsync(move);
    ShowTime();
    StoreOffset();
}

void DebugMenuDataProvider::ScaleTime(float scale) {
    _container.Lock()->Resolve<EngineTimeScaleManager>()->SetMetaSimScale(scale);
    TimescaleLabel->Set(Format("{0:.0}", scale));
    const auto change = New<DEBUG_SynchronizeTimeScaleCmd>();
    change->Scale = FixedPointNumber(scale);
    Services().Commands->Dispatch(change);
}

void DebugMenuDataProvider::ShowLoadDelay() {
    LoadDelayLabel->Set(Format("Load Delay: {0} ms", _container.Lock()->Resolve<Engine::Preferences>()->GetInt(
                                                         EnginePrefsDrivenConfig::cDebugLoadDelay)));
}

// Cycles through the download delays: none, half a second and five seconds.
void DebugMenuDataProvider::ChangeLoadDelay() {
    const auto preferences = _container.Lock()->Resolve<Engine::Preferences>();
    const int32_t delay = preferences->GetInt(EnginePrefsDrivenConfig::cDebugLoadDelay);
    preferences->SetInt(EnginePrefsDrivenConfig::cDebugLoadDelay, delay == 0 ? 500 : delay < 5000 ? 5000 : 0);
    ShowLoadDelay();
}

// Offers.

Task<> DebugMenuDataProvider::ToggleOffers() {
    const Ref<TacticalOfferManager> offers = Services().Player->TacticalOfferManager();
    const auto toggle = New<DEBUG_SetTacticalOfferSubscriptionsCmd>();
    toggle->ActivateSubscriptions = !offers->AreSubscriptionsEnabled();
    co_await Services().Commands->CheckAndDispatchAsync(toggle);
    SimOfferEnabledStatus->Set(offers->AreSubscriptionsEnabled());
}

// Quests.

void DebugMenuDataProvider::RefreshQuestCategoriesList() {
    QuestCategories->Clear();
    std::vector<std::string> names{"Select Quest Category"};
    const auto slots = Services().Player->QuestManager()->QuestSlots();
    for (const auto& slot : slots) {
        QuestCategories->Add(New<QuestCategoryModel>(Services(), slot));
        names.push_back(TextOf(slot->Proto()->Category));
    }
    SelectedQuestCategoryModel = New<QuestCategoryModel>(Services(), slots.empty() ? nullptr : slots.front());
    QuestCategoryOptions = New<ChoiceModel>(names);
    QuestCategoryOptions->Value->PropertyChanged.Add(WeakDelegate(
        this, [](DebugMenuDataProvider& self, ModelBase&, const std::string&) { self.OnCategoryChanged(); }));
    UpdateQuests();
}

void DebugMenuDataProvider::OnCategoryChanged() {
    if (const int32_t index = QuestCategoryOptions->Index(); index > 0)
        SelectedQuestCategoryModel->Show(Services().Player->QuestManager()->QuestSlots().at(index - 1));
    UpdateQuests();
}

void DebugMenuDataProvider::UpdateQuests() {
    ActiveQuests->Clear();
    for (const Ref<QuestBase>& quest :
         Services().Player->QuestManager()->GetQuests(SelectedQuestCategoryModel->GetCategory()))
        ActiveQuests->Add(New<QuestModel>(quest, Services()));
}

Task<> DebugMenuDataProvider::AdvanceQuest(Ref<QuestModel> quest, int32_t progress) {
    co_await Services().Commands->CheckAndDispatchAsync(New<DEBUG_IncrementQuestProgressCmd>(quest->Quest, progress));
    quest->RefreshModelData();
}

Task<> DebugMenuDataProvider::ResetSelectedQuestSlot() {
    co_await Services().Commands->CheckAndDispatchAsync(
        New<DEBUG_ResetQuestSlotCmd>(SelectedQuestCategoryModel->Slot()));
    UpdateQuests();
    Services().Actions->TryTriggerAction("update_pips");
}

} // namespace Brackwen::Client
