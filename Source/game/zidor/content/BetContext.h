#pragma once
// The context in which a round's content is evaluated: mainly loot tables, but also powerups and the items of a room.
//
//     const auto context = New<BetContext>(sim->Random(), betLevel, sim);
//     for (const Ref<ProtoLootTableEntry>& loot : room->DaubReward->Roll(strategies, context)) …
//
//     "min_amount": "BetLevel.ChipsPerDaub"                       // in a content file
//
// The context holds only a weak reference to the simulation, so the simulation may own it.
#include "game/loot/LootContexts.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}
namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;
}

namespace Brackwen::Sim::Generated {

class IBetContext : public ILootTableContext {
public:
    static void Describe(DescriptionOf<IBetContext>& type);
    virtual Ref<ProtoZidorBetLevel> BetLevel() const = 0;
};

class IZidorSimBetContext : public IBetContext, public ISimContext<ZidorSim> {
public:
    static void Describe(DescriptionOf<IZidorSimBetContext>& type);
};

} // namespace Brackwen::Sim::Generated

namespace Brackwen::Sim::Proto {

using Generated::IBetContext;
using Generated::IZidorSimBetContext;

class BetContext : public Object, public IZidorSimBetContext {
public:
    // `random` may be null for previews, and `sim` for rolls outside a round.
    BetContext(Ref<IRandomNumberGenerator> random, Ref<ProtoZidorBetLevel> betLevel, const Ref<ZidorSim>& sim = {});
    ~BetContext() override;
    static void Describe(DescriptionOf<BetContext>& type);

    Ref<IRandomNumberGenerator> Random() const override { return _random; }
    Ref<ProtoZidorBetLevel> BetLevel() const override;
    Ref<ZidorSim> Sim() const override;

private:
    Ref<IRandomNumberGenerator> _random;
    Ref<ProtoZidorBetLevel> _betLevel;
    WeakRef<ZidorSim> _sim;
};

// The context for the loot tables and expressions of powerups.
class PowerupContext final : public BetContext {
public:
    using BetContext::BetContext;
    static void Describe(DescriptionOf<PowerupContext>& type);

    bool UnlockedZidorPass = false; // the player's level has unlocked the season pass
};

// The context for the loot that players receive for revealing a room's item.
class RoomItemContext final : public BetContext {
public:
    using BetContext::BetContext;
    static void Describe(DescriptionOf<RoomItemContext>& type);
};

} // namespace Brackwen::Sim::Proto
