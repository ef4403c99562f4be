#pragma once
// The context for the content of a round: mostly for loot tables, but also for powerups and the items of a room.
//
//     const auto context = New<BetContext>(sim->Random(), betLevel, sim);
//     for (const Ref<ProtoLootTableEntry>& loot : room->DaubReward->Roll(strategies, context)) …
//
//     "min_amount": "BetLevel.ChipsPerDaub"                       // in the content
//
// A simulation may hold its context, because the context only has a weak reference to it.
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
    // Previews need no random source, and rolls outside of a round need no simulation.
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

// For the tables and expressions of powerups.
class PowerupContext final : public BetContext {
public:
    using BetContext::BetContext;
    static void Describe(DescriptionOf<PowerupContext>& type);

    bool UnlockedZidorPass = false; // the player has the season's pass
};

// For the loot that players get when they reveal a room's item.
class RoomItemContext final : public BetContext {
public:
    using BetContext::BetContext;
    static void Describe(DescriptionOf<RoomItemContext>& type);
};

} // namespace Brackwen::Sim::Proto
