#include "features/rewards/PotentialLootItemData.h"

#include "core/localization/Translated.h"
#include "features/hud/ResourceModel.h"
#include "features/rewards/PotentialLootTapTip.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(PotentialLootItemData, NamedModelCollection, friendlyName, friendlyDescription, imageResourceId,
               lowerRange, upperRange, quantity, isGear, showQuantity, isTitle, ShowClaimLabel, RealmColor, _quality,
               IndexModel, UniqueId, DropChance, IsOfferedBox, IsShowing, LootVomitModel)

static std::string RangeOf(int32_t lower, int32_t higher, const auto& format) {
    return lower < higher ? format(lower) + " - " + format(higher) : format(lower);
}

std::string PotentialLootItemData::SetQuantityString(int32_t lower, int32_t higher) {
    return RangeOf(lower, higher, [](int32_t amount) { return Format(DeviceCulture(), "{0:N0}", amount); });
}
std::string PotentialLootItemData::SetQuantityStringWithAbbreviate(int32_t lower, int32_t higher) {
    return RangeOf(lower, higher, &ResourceModel::AbbreviateNumber);
}
std::string PotentialLootItemData::SetQuantityStringIfRoundedWithAbbreviate(int32_t lower, int32_t higher) {
    return RangeOf(lower, higher, &ResourceModel::AbbreviateRoundedNumber);
}

std::string PotentialLootItemData::GetDropChance(int32_t weight, int32_t totalWeight) {
    return totalWeight < 1 ? "" : Translated("{0:0.##}%", weight * 100.0 / totalWeight);
}
int32_t PotentialLootItemData::TotalWeight(const std::vector<Sim::PotentialLoot>& loot) {
    int32_t total = 0;
    for (const Sim::PotentialLoot& each : loot) total += each.Weight;
    return total;
}

static std::string QuantityOf(const Sim::PotentialLoot& loot, bool fromStore) {
    if (loot.lootType == LootType::GlobalPowerup)
        return UI::GuiHelper::GetFriendlyTimeString(loot.Time, false, loot.Time > TimeSpan::FromHours(1) ? 2 : 1);
    if (fromStore && loot.lootType == LootType::Resource && loot.ProtoName == Sim::RESOURCE_NAME_STAMINA)
        return PotentialLootItemData::SetQuantityStringIfRoundedWithAbbreviate(loot.LowerRange, loot.UpperRange);
    return PotentialLootItemData::SetQuantityString(loot.LowerRange, loot.UpperRange);
}

PotentialLootItemData::PotentialLootItemData(const Actions& actions, int32_t index, const Sim::PotentialLoot& loot,
                                             const LootDisplay& display)
    : ProtoID(loot.ProtoID), PotentialLoot(loot), friendlyName(loot.FriendlyName),
      friendlyDescription(loot.FriendlyDescription), imageResourceId(loot.ImageResourceId), lowerRange(loot.LowerRange),
      upperRange(loot.UpperRange), quantity(QuantityOf(loot, display.FromStore)),
      isGear(loot.lootType == LootType::Gear),
      showQuantity(loot.LowerRange > 0 || (!display.HidesUncertainAmount && (loot.LowerRange || loot.UpperRange))),
      isTitle(display.NamesTitle && loot.lootType == LootType::PlayerTitleOption),
      ShowClaimLabel(display.ShowClaimLabel), RealmColor(loot.RealmColorHex), _quality(loot.Quality), IndexModel(index),
      UniqueId(std::to_string(display.ParentID) + std::to_string(index)), DropChance(display.DropChance),
      IsOfferedBox(loot.lootType == LootType::PrizeBox && display.Offered.IsAlive()), IsShowing(display.IsShowing),
      _actions(actions), _offered(display.Offered) {}

PotentialLootItemData::PotentialLootItemData(const Actions& actions, const PotentialLootCombine& loot)
    : ProtoID(loot.ProtoID), imageResourceId(loot.ImageResourceId), lowerRange(loot.LowerRange),
      upperRange(loot.UpperRange),
      quantity(loot.UpperRange ? SetQuantityStringWithAbbreviate(loot.LowerRange, loot.UpperRange) : ""),
      showQuantity(loot.ShowQuantity), _actions(actions) {}

PotentialLootItemData::PotentialLootItemData(const Actions& actions, int32_t protoId, const std::string& image,
                                             int32_t lower, int32_t upper, const std::string& name,
                                             const std::string& description)
    : ProtoID(protoId), friendlyName(name), friendlyDescription(description), imageResourceId(image), lowerRange(lower),
      upperRange(upper), quantity(lower || upper ? SetQuantityString(lower, upper) : ""),
      showQuantity(upper > 0 || lower > 0), UniqueId(std::to_string(protoId)), _actions(actions) {}

TapTip PotentialLootItemData::CreateTapTip() const {
    return {.Data = {&TypeOf<PotentialLootTapTipDataProvider>(), New<PotentialLootTapTipIntent>(RefTo(this))}};
}

bool PotentialLootItemData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (const auto offered = _offered.Lock(); offered && actionName == "preview_prizebox_loot")
        return _actions->TryTriggerAction(actionName, Client::ActionParams{offered, Ref<ModelBase>(RefTo(this))});
    return ShowOrHideTapTip(*this, *_actions, actionName, params) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

} // namespace Brackwen::Client
