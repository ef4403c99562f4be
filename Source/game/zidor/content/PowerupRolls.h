#pragma once
// Bundles of random powerups that players can roll before a round. A room's RollSettings define their contents and
// prices.
//
//     "powerup_roll_settings": {"standard_roll_cost": [{"spendable": "Sim.Resources.Chips", "amount": "NumBundles"}],
//         "standard_roll_tables": [{"roll": [{…}, {…}]}]}                 // two powerups per bundle
#include "game/resources/ProtoCosts.h"
#include "game/zidor/content/PowerupEntries.h"
#include "game/zidor/content/RoomContexts.h"

namespace Brackwen::Sim::Meta {
class ZidorRoom;
}

namespace Brackwen::Sim::Proto {

class PowerupRollContext final : public Object, public IRandomContext, public ISimContext<MetaSimulation> {
public:
    PowerupRollContext(Ref<Adventures::AdventurePoint> point, Ref<Meta::ZidorRoom> room);
    ~PowerupRollContext() override;
    static void Describe(DescriptionOf<PowerupRollContext>& type);

    Ref<MetaSimulation> Sim() const override;
    Ref<IRandomNumberGenerator> Random() const override;
    Ref<Adventures::AdventurePoint> AdventurePoint() const;
    Ref<Meta::ZidorRoom> ZidorRoom() const;

private:
    Ref<Adventures::AdventurePoint> _point;
    Ref<Meta::ZidorRoom> _room;
};

// The random tables for one bundle, one for each of its powerups.
class BundleRollTables final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<BundleRollTables>& type);
    void Validate(IValidationServices& services) override;

    Array<Ref<ProtoRandomTable<PowerupRollContext, PowerupBundlePowerupEntry>>> RollTables;
};

class RollSettings final : public ProtoComponent {
public:
    using Costs = Ref<ProtoCosts<PowerupRollCostContext>>;

    static void Describe(DescriptionOf<RollSettings>& type);

    // Returns the price of RollPowerupBundleCmd. Called by Data/content/meta_sim_commands.json.
    const Costs& GetCosts(bool isPremium, int32_t numCards) const;

    int32_t MinPowerups = 0, MaxPowerups = 0, MaxRollScore = 0;
    Costs StandardRollCost, PremiumRollCost; // defaults for card counts without their own price
    Costs OneCardStandardRollCost, TwoCardStandardRollCost, FourCardStandardRollCost;
    Costs OneCardPremiumRollCost, TwoCardPremiumRollCost, FourCardPremiumRollCost;
    Array<Ref<BundleRollTables>> StandardRollsAvailable, PremiumRollsAvailable; // by roll: the first, the second, …
};

} // namespace Brackwen::Sim::Proto
