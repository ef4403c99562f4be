#pragma once
// The data of a live event's popup, and the bar that it may have: rounds fill it with energy, and each time that it
// is full there is a reward (game/pass/ProtoBattlePass.h).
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

    // Updates the bar to the player's current energy; `index` is that of the next reward.
    void ShowBar(int32_t index, const Sim::Proto::ProtoBattlePassEntry& next);

    Ref<TimerModel> TimeRemaining;
    Own<StringModel> EndDate; // "March 4"
    Own<IntModel> DaysRemaining;
    Own<DictionaryModel<StringModel>> StringFields; // by their names in the event's content
    Own<DictionaryModel<SpriteModel>> ImageFields;
    Own<DictionaryModel<ColorModel>> ColorFields;
    Own<StringModel> DealDeeplinkURI, DealDeeplinkURI2;
    Own<BoolModel> DealRequirementMet, DealRequirement2Met;

    // The reward bar. If the event has none, these stay empty.
    Own<FloatModel> BattlePassEnergyPercent; // 0 to 1; exactly 0 only if it is empty, and 1 only if it is full
    Own<StringModel> BattlePassCurrentEnergyCount, BattlePassCurrentEnergyGoal;
    Own<BoolModel> IsBattlePassFull, IsNewlyStarted;
    Own<BoolModel> IsCurrentEmptyMilestone; // the next milestone gives nothing
    Own<SpriteModel> BattlePass_FirstItem, BattlePass_SecondItem;
    Own<StringModel> BattlePass_FirstItemAmount, BattlePass_SecondItemAmount; // "x5", "1h"

private:
    const MetaServices _services;
};

// Empty for a milestone that gives nothing.
std::vector<Sim::PotentialLoot> PreviewMilestone(const MetaServices& services,
                                                 const Sim::Proto::ProtoBattlePassEntry& milestone);

} // namespace Brackwen::Client
