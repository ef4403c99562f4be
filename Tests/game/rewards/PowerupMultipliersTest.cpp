#include "game/powerups/PowerupMultipliers.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/content/ProtoZidorRoom.h"

#include <gtest/gtest.h>

namespace Brackwen::Sim::Meta {
namespace {

using Category = SameCategoryResolutionMethod;
using Same = SamePowerupResolutionMethod;

Ref<ProtoPowerup> MakePowerup(int32_t id, PowerupCategory category) {
    const auto powerup = New<ProtoPowerup>();
    powerup->SetIdentity(id, "a.b");
    powerup->Category = category;
    return powerup;
}

TEST(PowerupMultipliersTest, LiveEventsChangeTheMultipliersOfTheBetLevel) {
    const auto purse = MakePowerup(1, PowerupCategory::Chips), coins = MakePowerup(2, PowerupCategory::Chips);
    const auto london = New<ProtoZidorRoom>(), paris = New<ProtoZidorRoom>();
    london->SetIdentity(5, "a.b");
    paris->SetIdentity(6, "a.b");
    ProtoZidorBetLevel bet;
    bet.BetTier = 3; // the events below have multipliers for two tiers
    for (const auto& [powerup, multiplier] : {std::pair(purse, 2), std::pair(coins, 0)}) {
        const auto offered = New<PreplacedPowerupsMultiplier>();
        offered->Powerup = powerup;
        offered->Multiplier = multiplier;
        bet.PreplacedPowerupsMultipliers.Add(std::to_string(multiplier), offered);
    }
    const struct {
        Ref<ProtoPowerup> powerup;
        Category category;
        Same same;
        int32_t purse, coins; // the expected multipliers, or 0 for none
    } cases[] = {{purse, Category::Replace, Same::Stack, 6, 0}, {purse, Category::Replace, Same::Defer, 2, 0},
                 {purse, Category::Skip, Same::Override, 3, 0}, {coins, Category::Skip, Same::Override, 2, 0},
                 {coins, Category::Add, Same::Override, 2, 3},  {coins, Category::Replace, Same::Override, 0, 3}};
    for (const auto& each : cases) {
        const auto event = New<EventPowerupMultipliers>();
        event->Rooms = {london};
        const auto added = New<EventPowerupMultiplier>();
        added->Powerup = each.powerup;
        added->MultipliersByBetLevel = {9, 3};
        added->SameCategoryResolution = each.category;
        added->SamePowerupResolution = each.same;
        event->Multipliers = {added};
        const auto multiplierOf = [&](const Ref<ProtoZidorRoom>& room, const Ref<ProtoPowerup>& powerup) {
            const PowerupMultipliers multipliers = GetPowerupMultipliers(nullptr, room, bet, {event});
            const int32_t* found = multipliers.Find(powerup);
            return found ? *found : 0;
        };
        EXPECT_EQ(multiplierOf(london, purse), each.purse);
        EXPECT_EQ(multiplierOf(london, coins), each.coins);
        EXPECT_EQ(multiplierOf(paris, purse), 2);
    }
}

} // namespace
} // namespace Brackwen::Sim::Meta
