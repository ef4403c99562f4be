#pragma once
// The data of a live event's popup: its texts and images, the remaining time, and an optional reward bar.
//
//     if (!ShowEventPopup(services, event)) …                            // the event has no popup
//     actions->TriggerAction("event_show_main_popup", EventPopupParam{event, "roundel"});           // does the same
//
// The popup's buttons trigger "offer_battle_pass_reward" to claim the reward of a full bar, "offer_linked_clicked" to
// follow the event's link to a deal, "go_to_last_casino_for_event" to open the event's page, "open_main_popup" to open
// its main popup, "view_event_rewards" to show the rewards of all levels, and "event_show_voucher_tap_tip" to explain
// the sweepstakes.
//
// Instead of a bar, the popup can show a path with a milestone for each reward and a marker that moves along the path:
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
    void Initialize(const Ref<IIntent>& intent) override; // expects an EventPopupIntent
    void OnAdd() override;
    void OnRemove() override;

    Ref<EventPopupData> _EventPopupData;
    Own<ArrayModel> MilestoneGraphCells; // MilestoneGraphCellModels for the start and for each reward
    Own<Vector2Model> PlayerPosition;    // the marker's position

private:
    Ref<ProtoBattlePass> Bar() const; // null if the event has no bar
    int32_t NextRewardIndex() const;  // the last reward's index once all rewards have been claimed
    Ref<MilestoneGraphCellModel> CellAt(int32_t index) const;
    void AddCells();
    void ShowProgress();
    void OnClaim();
    Task<> ClaimReward();
    Task<> MoveMarker(int32_t index);
    void ShowReward(const std::vector<GeneratedLoot>& loot, int32_t index);
    void OpenDeal();
    void ReplaceWith(const char* showAction, const char* closeAction, bool immediately = false);
    void ShowRewards(); // shows the rewards of all levels
    void ExplainSweepstakes();

    Ref<Sim::Meta::ScheduledEvent> _event;
    bool _isClaiming = false;
    ActionSubscriber _actions;
};

bool ShowEventPopup(const MetaServices& services, const Ref<Sim::Meta::ScheduledEvent>& event);

} // namespace Brackwen::Client
