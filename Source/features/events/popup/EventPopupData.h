#pragma once
// The data of a live event's popup, including its reward bar if it has one. Players fill the bar with energy by playing
// rounds, and receive a reward each time it is full (game/pass/ProtoBattlePass.h).
//
//     {"type": "LabelBinder", "DataKey": "_EventPopupData.StringFields.title"}
//     {"type": "ImageFillBinder", "DataKey": "_EventPopupData.BattlePassEnergyPercent"}
#include "features/MetaServices.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/loot/LootPreview.h"
#include "screens/binding/Models.h"

namespace Brackwen::Sim::Proto {
class ProtoBattlePassEntry;
}

namespace Brackwen::Client {

class EventPopupData final : public NamedModelCollection {
public:
    EventPopupData(const MetaServices& services, const Ref<Sim::Meta::ScheduledEvent>& event);
    static void Describe(DescriptionOf<EventPopupData>& type);

    // Updates the bar with the player's current energy. `index` is the index of the next reward.
    void ShowBar(int32_t index, const Sim::Proto::ProtoBattlePassEntry& next);

    Ref<TimerModel> TimeRemaining;
    Own<StringModel> EndDate; // "March 4"
    Own<IntModel> DaysRemaining;
    Own<DictionaryModel<StringModel>> StringFields; // keyed by their names in the event's content
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;
    Own<StringModel> DealDeeplinkURI, DealDeeplinkURI2;
    Own<BoolModel> DealRequirementMet, DealRequirement2Met;

    // The reward bar. These models stay empty if the event has no bar.
    Own<FloatModel> BattlePassEnergyPercent; // 0 to 1; exactly 0 only if the bar is empty, and 1 only if it is full
    Own<StringModel> BattlePassCurrentEnergyCount, BattlePassCurrentEnergyGoal;
    Own<BoolModel> IsBattlePassFull, IsNewlyStarted;
    Own<BoolModel> IsCurrentEmptyMilestone; // the next milestone has no reward
    Own<SpriteModel> BattlePass_FirstItem, BattlePass_SecondItem;
    Own<StringModel> BattlePass_FirstItemAmount, BattlePass_SecondItemAmount; // "x5", "1h"

private:
    const MetaServices _services;
};

// Returns the possible rewards of a milestone, or an empty list if it has none.
std::vector<Sim::PotentialLoot> PreviewMilestone(const MetaServices& services,
                                                 const Sim::Proto::ProtoBattlePassEntry& milestone);

} // namespace Brackwen::Client
