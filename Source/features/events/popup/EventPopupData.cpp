#include "features/events/popup/EventPopupData.h"

#include "core/helpers/Rounding.h"
#include "core/logging/QzLogger.h"
#include "features/ContentFields.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/LootPreview.h"
#include "game/pass/ProtoBattlePass.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

using Sim::Proto::ProtoBattlePassEntry;

QZ_SCREEN_DATA(EventPopupData, NamedModelCollection, TimeRemaining, EndDate, DaysRemaining, StringFields, ImageFields,
               ColorFields, DealDeeplinkURI, DealDeeplinkURI2, DealRequirementMet, DealRequirement2Met,
               BattlePassEnergyPercent, BattlePassCurrentEnergyCount, BattlePassCurrentEnergyGoal, IsBattlePassFull,
               IsNewlyStarted, IsCurrentEmptyMilestone, BattlePass_FirstItem, BattlePass_SecondItem,
               BattlePass_FirstItemAmount, BattlePass_SecondItemAmount)

EventPopupData::EventPopupData(const MetaServices& services, const Ref<ScheduledEvent>& event) : _services(services) {
    const DateTime end = event->EndTime().ToDateTime();
    TimeRemaining = New<TimerModel>(_services.Time, TimerModel::Window{.End = end},
                                    _services.Text(HardCodedProtoIDs::Strings::EventEnded));
    EndDate->Set(Format(DeviceCulture(), "{0:m}", end.ToLocalTime()));
    DaysRemaining->Set(static_cast<int32_t>((end - _services.Time->CoordinatedNow()).TotalDays()));
    const auto hud = event->Proto()->HUDData.Proto();
    if (!hud) return;
    ShowFields(hud->StringFields, *StringFields);
    ShowFields(hud->ImageFields, *ImageFields);
    ShowFields(hud->ColorFields, *ColorFields);
    const auto context = New<ScheduledEventContext>(_services.Player, event);
    const auto isMet = [&](const auto& requirement) { return requirement && requirement->CheckRequirements(context); };
    DealDeeplinkURI->Set(hud->DealDeepLinkURI);
    DealRequirementMet->Set(isMet(hud->DealRequirement));
    DealDeeplinkURI2->Set(hud->DealDeepLinkURI2);
    DealRequirement2Met->Set(isMet(hud->DealRequirement2));
}

std::vector<Sim::PotentialLoot> PreviewMilestone(const MetaServices& services, const ProtoBattlePassEntry& milestone) {
    if (!milestone.Loot) return {};
    return Sim::PreviewLoot(*milestone.Loot, New<LootMetaSimContext>(services.Player));
}

// Logs errors in the content. The type None is valid: it is used for rewards that are represented by a
// ProtoPreviewProxy.
static void CheckReward(const MetaServices& services, const Sim::PotentialLoot& item) {
    using enum LootType;
    const auto proto = services.Resolver->GetOrDefaultByID<ProtoIdentifiable>(item.ProtoID);
    const std::string path = proto ? proto->ProtoPath() : "";
    if (!std::ranges::count(std::array{None, Resource, GlobalPowerup, PrizeBox}, item.lootType))
        QzLogger::LogError("EventPopupDataProvider", "Unable to resolve {0} into a resource.", path);
    if (item.ImageResourceId.empty())
        QzLogger::LogError("EventPopupDataProvider", "Icon path is null or empty for {0}", path);
}

void EventPopupData::ShowBar(int32_t index, const ProtoBattlePassEntry& next) {
    const int32_t energy = _services.AmountOf(HardCodedProtoIDs::Resources::EventBarEnergy);
    BattlePassCurrentEnergyCount->Set(Format(DeviceCulture(), "{0:N0}", energy));
    BattlePassCurrentEnergyGoal->Set(Format(DeviceCulture(), "{0:N0}", next.ResourceCap));
    const float fraction = next.ResourceCap > 0 ? static_cast<float>(energy) / static_cast<float>(next.ResourceCap) : 1;
    BattlePassEnergyPercent->Set(std::min(Core::RoundTowards(fraction, 0.5f), 1.0f));
    IsBattlePassFull->Set(fraction >= 1);
    IsNewlyStarted->Set(index == 0 && energy == 0);

    const auto loot = PreviewMilestone(_services, next);
    IsCurrentEmptyMilestone->Set(loot.empty());
    const std::pair<SpriteModel*, StringModel*> items[] = {
        {BattlePass_FirstItem.Get(), BattlePass_FirstItemAmount.Get()},
        {BattlePass_SecondItem.Get(), BattlePass_SecondItemAmount.Get()}};
    for (size_t i = 0; const auto& [icon, amount] : items) {
        const Sim::PotentialLoot* item = i < loot.size() ? &loot[i] : nullptr;
        if (item) CheckReward(_services, *item);
        icon->Set(item ? item->ImageResourceId : "");
        amount->Set(!item ? ""
                    : item->lootType == LootType::GlobalPowerup
                        ? UI::GuiHelper::GetFriendlyTimeString(item->Time, false, 1)
                        : Format(DeviceCulture(), "x{0:N0}", item->LowerRange));
        ++i;
    }
}

} // namespace Brackwen::Client
