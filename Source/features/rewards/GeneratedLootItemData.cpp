#include "features/rewards/GeneratedLootItemData.h"

#include "core/logging/QzLogger.h"
#include "game/loot/LootContainers.h"
#include "game/loot/PrizeBoxes.h"
#include "game/player/PortraitItems.h"
#include "game/player/ProtoPlayer.h"
#include "game/powerups/GlobalPowerups.h"
#include "screens/ui/GuiHelper.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(GeneratedLootItemData, NamedModelCollection, Id, FriendlyName, FriendlyDescription, Icon, Amount,
               FriendlyAmount, IsTitle, QualityInt, Level, RealmColor, Show, LootVomitModel)

GeneratedLootItemData::GeneratedLootItemData(const Details& shown, const Ref<UIActionRegistry>& actions)
    : Id(shown.Id), FriendlyName(shown.Name), FriendlyDescription(shown.Description), Icon(shown.Icon),
      Amount(shown.Amount),
      FriendlyAmount(shown.FriendlyAmount.empty() ? Format(DeviceCulture(), "{0:N0}", shown.Amount)
                                                  : shown.FriendlyAmount),
      IsTitle(shown.IsTitle), QualityInt(shown.Quality), Level(shown.Level),
      _tipTitle(shown.TipTitle.empty() ? shown.Name : shown.TipTitle),
      _tipMessage(shown.TipMessage.empty() ? shown.Description : shown.TipMessage), _actions(actions) {}

static std::optional<GeneratedLootItemData::Details> DetailsOf(const GeneratedLoot& loot) {
    if (!loot.Proto) return {}; // the content may have been removed since the loot was stored
    const auto ofResource = [&](int32_t amount, int32_t level) {
        const auto proto = loot.ProtoAs<ProtoResource>();
        return GeneratedLootItemData::Details{.Name = TextOf(proto->FriendlyName),
                                              .Description = TextOf(proto->FriendlyDescription),
                                              .Icon = proto->Icon,
                                              .Amount = amount,
                                              .Level = level,
                                              .Quality = level ? proto->Quality : 0};
    };
    switch (loot.Type) {
    case LootType::Resource: return ofResource(loot.WholeAmount(), 1);
    case LootType::PrizeBox: return ofResource(loot.WholeAmount(), 0);
    case LootType::LootContainer: return ofResource(1, 1);
    case LootType::GlobalPowerup: {
        const auto proto = loot.ProtoAs<ProtoGlobalPowerup>();
        return GeneratedLootItemData::Details{.Name = TextOf(proto->Name),
                                              .Description = TextOf(proto->Description),
                                              .Icon = proto->Icon,
                                              .Amount = static_cast<int32_t>(loot.Time.TotalMinutes()),
                                              .FriendlyAmount =
                                                  UI::GuiHelper::GetFriendlyTimeString(loot.Time, false, 1),
                                              .Level = 1};
    }
    case LootType::PlayerTitleOption: {
        const auto proto = loot.ProtoAs<ProtoPlayerTitleOption>();
        return GeneratedLootItemData::Details{.Name = TextOf(proto->Title),
                                              .Description = TextOf(proto->FriendlyDescription),
                                              .Icon = "UI/Toasters/Toaster_Title_Icon",
                                              .Amount = 1,
                                              .IsTitle = true};
    }
    case LootType::PortraitItem: {
        const auto proto = loot.ProtoAs<ProtoPortraitOption>();
        return GeneratedLootItemData::Details{.Name = Translated(proto->FriendlyName),
                                              .Description = Translated(proto->FriendlyDescription),
                                              .Icon = proto->Image,
                                              .Amount = 1};
    }
    case LootType::Mail:
    case LootType::CharacterExperience: return {};
    default: QzLogger::LogWarning("GeneratedLootItemData", "Unhandled loot type: {0}", loot.Type); return {};
    }
}

Ref<GeneratedLootItemData> GeneratedLootItemData::Create(const GeneratedLoot& loot,
                                                         const Ref<UIActionRegistry>& actions, bool show) {
    std::optional<Details> shown = DetailsOf(loot);
    if (!shown) return nullptr;
    shown->Id = loot.Proto.ProtoID();
    const auto item = New<GeneratedLootItemData>(*shown, actions);
    item->Loot = loot;
    item->Show->Set(show);
    return item;
}

TapTip GeneratedLootItemData::CreateTapTip() const { return TapTip::WithTexts(_tipTitle, _tipMessage); }

bool GeneratedLootItemData::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    return ShowOrHideTapTip(*this, *_actions, actionName, params) ||
           NamedModelCollection::TryDefaultActionHandling(actionName, params);
}

} // namespace Brackwen::Client
