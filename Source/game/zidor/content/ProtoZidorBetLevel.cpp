#include "game/zidor/content/ProtoZidorBetLevel.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/JsonTables.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

void IZidorBetLevelContext::Describe(DescriptionOf<IZidorBetLevelContext>& type) {
    type.Implements<ISimContext<MetaSimulation>>().Property("ZidorRoom", &IZidorBetLevelContext::ZidorRoom);
}

ZidorBetLevelUnlockContext::ZidorBetLevelUnlockContext(Ref<ProtoZidorRoom> room, Ref<MetaSimulation> sim)
    : _room(std::move(room)), _sim(std::move(sim)) {}
ZidorBetLevelUnlockContext::~ZidorBetLevelUnlockContext() = default;
Ref<ProtoZidorRoom> ZidorBetLevelUnlockContext::ZidorRoom() const { return _room; }
Ref<MetaSimulation> ZidorBetLevelUnlockContext::Sim() const { return _sim; }
void ZidorBetLevelUnlockContext::Describe(DescriptionOf<ZidorBetLevelUnlockContext>& type) {
    type.Implements<IZidorBetLevelContext>();
}

QZ_CONTENT_PART(ZidorJackpot, QZ_KEY(JackpotPattern, "pattern").Resolved(),
                QZ_KEY(JackpotRewards, "reward").Validated())
QZ_CONTENT_PART(PreplacedPowerupsMultiplier, QZ_KEY(IncludeIf, "include_if"), QZ_KEY(Powerup, "powerup_proto"),
                QZ_KEY(Multiplier, "multiplier"))

void ProtoZidorBetLevel::Describe(DescriptionOf<ProtoZidorBetLevel>& type) {
    using Self = ProtoZidorBetLevel;
    ProtoDescription b(type);
    b.Category("zidor_bet_levels");
    QZ_KEY(Description, "description");
    QZ_KEY(BetTier, "bet_tier");
    QZ_KEY(BetAmount, "bet_amount").NotNegative();
    QZ_KEY(ChipsPerDaub, "chips_per_daub").NotNegative();
    QZ_KEY(ChipsPerPowerup, "chips_per_powerup").NotNegative();
    QZ_KEY(XPPerDaub, "xp_per_daub").NotNegative();
    QZ_KEY(Jackpots, "jackpots").Validated();
    QZ_KEY(UnlockRequirement, "unlock_requirement").Validated();
    QZ_EACH(QZ_SERIALIZED_FIELD, PreplacedPowerupsMultipliers, ZidorPayouts)
}

void ProtoZidorBetLevel::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (const JsonNode& multiplier : json.GetArrayAsObjects("preplaced_powerups_multipliers")) {
        std::string powerup;
        multiplier.GetValue("powerup_proto", powerup);
        multiplier.GetValue(PreplacedPowerupsMultipliers.Add(std::move(powerup), {}));
    }
    ReadValidValues(json.GetChild("zidor_payouts"), ZidorPayouts);
}

void ProtoBonusBetTierRewards::Describe(DescriptionOf<ProtoBonusBetTierRewards>& type) {
    using Self = ProtoBonusBetTierRewards;
    ProtoDescription b(type);
    b.Category("bet_tier_casino_rewards");
    QZ_EACH(QZ_SERIALIZED_FIELD, BetTiers)
}
void ProtoBonusBetTierRewards::InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) {
    for (const JsonNode& tier : json.GetArrayAsObjects("bet_tiers"))
        tier.GetValue("bonus_loot", BetTiers.emplace_back());
}

} // namespace Brackwen::Sim::Proto
