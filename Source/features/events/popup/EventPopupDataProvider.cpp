#include "features/events/popup/EventPopupDataProvider.h"

#include "features/Glide.h"
#include "features/events/EventPageDataProvider.h"
#include "features/popups/PopupButtons.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/pass/BattlePass.h"
#include "screens/binding/BinderServices.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Cell = MilestoneGraphCellModel;

void EventPopupDataProvider::Describe(DescriptionOf<EventPopupDataProvider>& type) {
    using Self = EventPopupDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _EventPopupData, MilestoneGraphCells, PlayerPosition)
}

void EventPopupDataProvider::Initialize(const Ref<IIntent>& intent) {
    _event = intent.Cast<EventPopupIntent>()->Event;
    _EventPopupData = New<EventPopupData>(Services(), _event);
    if (!Bar()) return;
    if (Bar()->IsTypeMilestoneGraph) AddCells();
    ShowProgress();
}

void EventPopupDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = EventPopupDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "offer_battle_pass_reward", this, &Self::OnClaim);
    _actions.On(actions, "offer_linked_clicked", this, &Self::OpenDeal);
    _actions.On(actions, "go_to_last_casino_for_event", this,
                [](Self& self) { self.ReplaceWith("event_show_main_page", "event_popup_close"); });
    _actions.On(actions, "open_main_popup", this,
                [](Self& self) { self.ReplaceWith("event_show_main_popup", "event_popup_close_quickly", true); });
    _actions.On(actions, "view_event_rewards", this, &Self::ShowRewards);
    _actions.On(actions, "event_show_voucher_tap_tip", this, &Self::ExplainSweepstakes);
    ListenToPopupButtons(_actions, *_container.Lock(), this, "event_popup_close");
}

void EventPopupDataProvider::OnRemove() {
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
    actions->TryTriggerAction("event_popup_done");
}

// The reward bar.

Ref<ProtoBattlePass> EventPopupDataProvider::Bar() const {
    const auto proto = _event->Proto(); // null if a content patch has removed the event
    const auto hud = proto ? proto->HUDData.Proto() : nullptr;
    return hud && hud->BattlePass && !hud->BattlePass->BattlePassEntries.empty() ? hud->BattlePass : nullptr;
}

int32_t EventPopupDataProvider::NextRewardIndex() const {
    const auto last = static_cast<int32_t>(Bar()->BattlePassEntries.size()) - 1;
    return std::clamp(Services().Player->BattlePassManager()->GetIndex(_event->ProtoReference()), 0, last);
}

Ref<Cell> EventPopupDataProvider::CellAt(int32_t index) const {
    return index < MilestoneGraphCells->Count() ? MilestoneGraphCells->At<Cell>(index) : nullptr;
}

// Adds a cell for the start and for each milestone. The marker is placed on the last milestone that the player has
// reached, once the position of that milestone is known.
void EventPopupDataProvider::AddCells() {
    MilestoneGraphCells->Add(New<Cell>(Services(), Cell::Cell()));
    for (int32_t index = 0; const Ref<ProtoBattlePassEntry>& entry : Bar()->BattlePassEntries) {
        const bool isEmpty = PreviewMilestone(Services(), *entry).empty();
        MilestoneGraphCells->Add(New<Cell>(
            Services(),
            Cell::Cell{.Index = index++, .Images = entry->ImageFields, .Loot = isEmpty ? nullptr : entry->Loot}));
    }
    CellAt(NextRewardIndex())->OnSetStartPositionAfterFinishedFetchingData =
        [weak = WeakTo(this)](const Vector2<float>& position) {
            if (const auto self = weak.Lock()) self->PlayerPosition->Set(position);
        };
}

void EventPopupDataProvider::ShowProgress() {
    const int32_t index = NextRewardIndex();
    _EventPopupData->ShowBar(index, *Bar()->BattlePassEntries.at(static_cast<size_t>(index)));
    for (int32_t i = 0; const Ref<ModelBase>& each : *MilestoneGraphCells) {
        each.Cast<Cell>()->IsMilestoneReached->Set(i <= index);
        each.Cast<Cell>()->Centered->Set(i > 0 && i == index);
        ++i;
    }
    if (const auto cell = CellAt(index)) PlayerPosition->Set(cell->MilestonePosition->Value());
}

void EventPopupDataProvider::OnClaim() {
    if (!Bar() || _isClaiming) return;
    ShowProgress(); // the progress may have changed since the popup opened
    if (_EventPopupData->IsBattlePassFull->Value()) ForgetTask(ClaimReward());
}

// Claims the reward of a full bar. If the claim fails, the player can try again.
Task<> EventPopupDataProvider::ClaimReward() {
    const MetaServices services = Services();
    struct Claiming {
        bool& isClaiming;
        explicit Claiming(bool& flag) : isClaiming(flag) { flag = true; }
        ~Claiming() { isClaiming = false; }
    } const claiming(_isClaiming);
    const int32_t index = NextRewardIndex();
    // The next cell is null if the popup shows a bar instead of a path, or if a patch has added milestones since the
    // popup opened.
    if (CellAt(index + 1)) co_await MoveMarker(index);
    const auto loot = co_await DispatchForLoot(services, New<AwardBattlePassEntryCmd>(_event->ProtoReference()));
    if (Bar()) ShowProgress();
    ShowReward(loot, index);
}

Task<> EventPopupDataProvider::MoveMarker(int32_t index) {
    const Ref<ProtoBattlePass> bar = Bar();
    const Ref<Cell> from = CellAt(index), to = CellAt(index + 1);
    to->Centered->Set(true);
    const float seconds = bar->MovingAnimTimeBetweenMilestones;
    co_await Glide(Services(), TimeSpan::FromSeconds(seconds > 0 ? seconds : 1.5),
                   [marker = PlayerPosition.Get(), self = RefTo(this), start = from->MilestonePosition->Value(),
                    end = to->MilestonePosition->Value()](float progress) {
                       marker->Set(start.x + (end.x - start.x) * progress, start.y + (end.y - start.y) * progress);
                   });
    Services().Actions->TryTriggerAction("reach_milestone_play_timeline", index);
    to->IsMilestoneReached->Set(true);
    co_await Services().Sequencer->ScaledDelay(
        TimeSpan::FromSeconds(bar->BattlePassEntries.at(static_cast<size_t>(index))->ReachMilestoneAnimTime));
}

void EventPopupDataProvider::ShowReward(const std::vector<GeneratedLoot>& loot, int32_t index) {
    if (loot.empty()) return;
    const auto rewards = New<SimpleRewardsIntent>();
    rewards->Loot = loot;
    rewards->MilestoneIndex = index;
    Services().Panels().ActivatePanel("SimpleRewardsDialog", UILayerId::LocalPopupLayer6,
                                      {{&TypeOf<SimpleRewardsDataProvider>(), rewards}});
    ClearPendingBoxes(Services(), loot);
}

// Links to other dialogs.

void EventPopupDataProvider::OpenDeal() {
    const auto links = _container.Lock()->TryResolve<IDeepLinks>();
    const EventPopupData& event = *_EventPopupData;
    std::string link = event.DealRequirementMet->Value() ? event.DealDeeplinkURI->Value() : "";
    if (link.empty() && event.DealRequirement2Met->Value()) link = event.DealDeeplinkURI2->Value();
    Services().Actions->TryTriggerAction("event_popup_close");
    if (links && !link.empty()) links->OpenLink(link, {});
}

void EventPopupDataProvider::ReplaceWith(const char* showAction, const char* closeAction, bool immediately) {
    const Ref<UIActionRegistry> actions = Services().Actions;
    actions->TryTriggerAction(closeAction, immediately);
    actions->TryTriggerAction(showAction, EventPopupParam{_event, "other"});
}

void EventPopupDataProvider::ShowRewards() {
    const auto hud = _event->Proto() ? _event->Proto()->HUDData.Proto() : nullptr;
    if (!hud || hud->RewardsOverviewViewTemplate.empty()) return;
    const auto page = New<EventPageIntent>();
    page->Event = _event;
    page->EntryType = "none";
    Services().Panels().ActivatePanel(hud->RewardsOverviewViewTemplate, UILayerId::LocalPopupLayer6,
                                      {{&TypeOf<EventPageDataProvider>(), page}});
}

void EventPopupDataProvider::ExplainSweepstakes() {
    const auto proto = _event->Proto();
    const auto resource = proto ? proto->SweepstakesResource.Proto() : nullptr;
    if (!resource) return;
    const auto tip = New<GenericTapTipIntent>();
    tip->Title = TextOf(resource->FriendlyName);
    tip->Message = TextOf(resource->FriendlyDescription);
    Services().Panels().ActivateTapTip("voucher_taptip", tip);
}

bool ShowEventPopup(const MetaServices& services, const Ref<ScheduledEvent>& event) {
    const auto hud = event && event->Proto() ? event->Proto()->HUDData.Proto() : nullptr;
    return hud && !hud->PopupViewTemplate.empty() &&
           services.Panels().ActivatePanel(hud->PopupViewTemplate, UILayerId::LocalPopupLayer5,
                                           {{&TypeOf<EventPopupDataProvider>(), New<EventPopupIntent>(event)}}) !=
               BrackwenStackPanelManager::cNotOpened;
}

} // namespace Brackwen::Client
