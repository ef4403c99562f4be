#include "features/prebingo/BetBarModels.h"

#include "game/liveevents/EventScheduler.h"
#include "game/liveevents/ProtoScheduledEvent.h"
#include "game/loot/EventLootTables.h"
#include "game/powerups/PowerupMultipliers.h"
#include "game/zidor/content/ProtoPowerup.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(BetBarRewardModel, NamedModelCollection, Icon, Multiplier, FriendlyName, FriendlyDescription, Highlight)
QZ_SCREEN_DATA(BetLevelInfo, NamedModelCollection, BetLevel, BetBarRewards, BetPayouts, SpecialBetBarModifierTemplate,
               SpecialBetBarModifier)

BetBarRewardModel::BetBarRewardModel(const BetBarReward& reward)
    : Icon(reward.Icon), Multiplier(reward.Multiplier), FriendlyName(reward.FriendlyName),
      FriendlyDescription(reward.FriendlyDescription), Highlight(reward.IsBoosted) {}

static FixedPointNumber EventXpMultiplier(const Ref<ProtoZidorBetLevel>& betLevel,
                                          const Ref<Sim::Proto::ProtoZidorRoom>& room,
                                          const Ref<MetaSimulation>& player) {
    const auto context = New<EventLootTableRequirementContext>(player, room, betLevel);
    for (const auto& table : player->EventLootTables.For(context))
        if (table->UxXpMultiplier != FixedPointNumber::One) return table->UxXpMultiplier;
    return FixedPointNumber::One;
}

void BetLevelInfo::Set(const Ref<ProtoZidorBetLevel>& betLevel, const Ref<Sim::Proto::ProtoZidorRoom>& room,
                       const Ref<MetaSimulation>& player) {
    BetLevel->Set(betLevel->BetAmount);
    BetPayouts->Clear();
    for (const auto& [name, amount] : betLevel->ZidorPayouts) BetPayouts->Add(name, New<IntModel>(amount));
    SetRewards(betLevel, room, player);
}

void BetLevelInfo::SetSpecialModifier(const Ref<Sim::Proto::ProtoZidorRoom>& room, const Ref<MetaSimulation>& player) {
    for (const auto& event : player->EventScheduler()->GetActiveEventsIn(room)) {
        const auto hud = event->Proto()->HUDData.Proto();
        if (!hud || hud->SpecialBetBarModifierViewTemplate.empty()) continue;
        const auto& multiplier = hud->SpecialBetBarModifierMultiplierExp;
        SpecialBetBarModifier->Multiplier->Set(
            multiplier ? static_cast<float>(multiplier->Evaluate(New<MetaSimContext>(player))) : 1);
        return SpecialBetBarModifierTemplate->Set(hud->SpecialBetBarModifierViewTemplate);
    }
    SpecialBetBarModifierTemplate->Set("");
}

void BetLevelInfo::SetRewards(const Ref<ProtoZidorBetLevel>& betLevel, const Ref<Sim::Proto::ProtoZidorRoom>& room,
                              const Ref<MetaSimulation>& player) {
    const FixedPointNumber xpMultiplier = EventXpMultiplier(betLevel, room, player);
    ArrayModel::Elements rewards{New<BetBarRewardModel>(
        BetBarReward{.Icon = "UI/ResourceIcons/icon_xp",
                     .FriendlyName = Translated("XP"),
                     .FriendlyDescription = Translated("Daub to earn XP!"),
                     .Multiplier = static_cast<float>(std::max(betLevel->XPPerDaub, 1)) * xpMultiplier.ToFloat(),
                     .IsBoosted = xpMultiplier != FixedPointNumber::One})};
    for (const auto& [powerup, multiplier] : GetPowerupMultipliers(player, room, *betLevel))
        if (multiplier >= 1)
            rewards.push_back(
                New<BetBarRewardModel>(BetBarReward{.Icon = powerup->Icon,
                                                    .FriendlyName = TextOf(powerup->FriendlyName),
                                                    .FriendlyDescription = TextOf(powerup->FriendlyDescription),
                                                    .Multiplier = static_cast<float>(multiplier)}));
    BetBarRewards->Clear();
    BetBarRewards->AddRange(rewards);
    SetSpecialModifier(room, player);
}

} // namespace Brackwen::Client
