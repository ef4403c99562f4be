#pragma once
// One of a room's bet levels: the price of a round, and its payouts.
//
//     "zidor_bet_levels": {"classic_200": {"bet_amount": 200, "chips_per_daub": 10,
//         "unlock_requirement": {"exp": "Sim.Player.Level >= 5"},
//         "jackpots": [{"pattern": "zidor_patterns.four_corners", "reward": {…}}]}}
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "game/loot/BonusLootTableContext.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Proto {

class ProtoPowerup;
class ProtoZidorPattern;
class ProtoZidorRoom;

class IZidorBetLevelContext : public ISimContext<MetaSimulation> {
public:
    static void Describe(DescriptionOf<IZidorBetLevelContext>& type);
    virtual Ref<ProtoZidorRoom> ZidorRoom() const = 0;
};

class ZidorBetLevelUnlockContext final : public Object, public IZidorBetLevelContext {
public:
    ZidorBetLevelUnlockContext(Ref<ProtoZidorRoom> room, Ref<MetaSimulation> sim);
    ~ZidorBetLevelUnlockContext() override;
    static void Describe(DescriptionOf<ZidorBetLevelUnlockContext>& type);

    Ref<ProtoZidorRoom> ZidorRoom() const override;
    Ref<MetaSimulation> Sim() const override;

private:
    Ref<ProtoZidorRoom> _room;
    Ref<MetaSimulation> _sim;
};

class ZidorJackpot final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ZidorJackpot>& type);

    ProtoRef<ProtoZidorPattern> JackpotPattern;
    Ref<LootTable<ILootTableContext>> JackpotRewards;
};

// Multiplies the number of copies of a powerup that are on the cards when a round begins.
class PreplacedPowerupsMultiplier final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<PreplacedPowerupsMultiplier>& type);

    Ref<Express::CompiledExpression<MetaSimContext, bool>> IncludeIf;
    ProtoRef<ProtoPowerup> Powerup;
    int32_t Multiplier = 0;
};

class ProtoZidorBetLevel final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoZidorBetLevel>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::string Description;
    int32_t BetTier = 0;
    int32_t BetAmount = 0; // per card
    int32_t ChipsPerDaub = 0, ChipsPerPowerup = 0, XPPerDaub = 0;
    Dictionary<std::string, Ref<PreplacedPowerupsMultiplier>> PreplacedPowerupsMultipliers; // by powerup path
    Dictionary<std::string, int32_t> ZidorPayouts;
    Array<Ref<ZidorJackpot>> Jackpots;
    Ref<ProtoRequirement<IZidorBetLevelContext>> UnlockRequirement;
};

// The extra rewards that a room gives after a round, by bet tier.
class ProtoBonusBetTierRewards final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoBonusBetTierRewards>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Ref<LootTable<BonusLootTableContext>>> BetTiers;
};

} // namespace Brackwen::Sim::Proto
