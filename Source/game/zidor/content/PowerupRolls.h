#pragma once
// The powerups that a room lets players roll before a round, in bundles: what they may get, and at what price.
//
//     "powerup_roll_settings": {"standard_roll_cost": [{"spendable": "Sim.Resources.Chips", "amount": "NumBundles"}],
//         "standard_roll_tables": [{"roll": [{…}, {…}]}]}                 // two powerups a bundle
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

// One bundle: a table for each of its powerups.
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

    // The price of RollPowerupBundleCmd, which Data/content/meta_sim_commands.json takes from here.
    const Costs& GetCosts(bool isPremium, int32_t numCards) const;

    int32_t MinPowerups = 0, MaxPowerups = 0, MaxRollScore = 0;
    Costs StandardRollCost, PremiumRollCost; // for numbers of cards without a price of their own
    Costs OneCardStandardRollCost, TwoCardStandardRollCost, FourCardStandardRollCost;
    Costs OneCardPremiumRollCost, TwoCardPremiumRollCost, FourCardPremiumRollCost;
    Array<Ref<BundleRollTables>> StandardRollsAvailable, PremiumRollsAvailable; // for the first roll, the second, …
};

} // namespace Brackwen::Sim::Proto
