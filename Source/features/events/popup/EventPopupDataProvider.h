#pragma once
// The popup of a live event: what it is, how long it lasts, and the bar of rewards that it may have.
//
//     if (!ShowEventPopup(services, event)) …                            // the event has no popup
//     actions->TriggerAction("event_show_main_popup", EventPopupParam{event, "roundel"});           // does the same
//
// Its buttons trigger "offer_battle_pass_reward" to claim the reward of a full bar, "offer_linked_clicked" to follow
// the event's link to a deal, "go_to_last_casino_for_event" to open the event's page, "open_main_popup" to open its
// main popup, "view_event_rewards" and "event_show_voucher_tap_tip".
//
// Instead of a bar, there may be a path, with a milestone for each reward and a marker that moves along it:
//
//     {"type": "MilestoneGraphCellsRelativeListBinder", "DataKey": "MilestoneGraphCells", "milestonePositions": […]}
//     {"type": "Vector2PositionBinder", "DataKey": "PlayerPosition"}
#include "features/MetaDataProvider.h"
#include "features/events/popup/EventPopupData.h"
#include "features/rewards/MilestoneGraphCell.h"
#include "game/pass/ProtoBattlePass.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct EventPopupIntent final : IntentRecord {
    explicit EventPopupIntent(Ref<Sim::Meta::ScheduledEvent> event) : Event(std::move(event)) {}
    const Ref<Sim::Meta::ScheduledEvent> Event;
};

class EventPopupDataProvider final : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<EventPopupDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // an EventPopupIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<EventPopupData> _EventPopupData;
    Own<ArrayModel> MilestoneGraphCells; // MilestoneGraphCellModels: the start, and one for each reward
    Own<Vector2Model> PlayerPosition;    // the marker's place

private:
    Ref<ProtoBattlePass> Bar() const; // null if there is none
    int32_t Place() const;            // index of the next reward
    Ref<MilestoneGraphCellModel> CellAt(int32_t place) const;
    void AddCells();
    void ShowProgress();
    void OnClaim();
    Task<> ClaimReward();
    Task<> WalkOn(int32_t place);
    void ShowReward(const std::vector<GeneratedLoot>& loot, int32_t place);
    void OpenDeal();
    void GoTo(const char* showAction, const char* closeAction, bool atOnce = false);
    void ShowRewards(); // the rewards of all levels
    void ExplainSweepstakes();

    Ref<Sim::Meta::ScheduledEvent> _event;
    bool _isClaiming = false;
    ActionSubscriber _actions;
};

bool ShowEventPopup(const MetaServices& services, const Ref<Sim::Meta::ScheduledEvent>& event);

} // namespace Brackwen::Client
