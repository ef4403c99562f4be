#include "game/rewards/TimeBonus.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/rewards/PlayerStanding.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

void ProtoTimeBonusConfig::Describe(DescriptionOf<ProtoTimeBonusConfig>& type) {
    ProtoDescription b(type);
    b.Instance("time_bonus_config");
    QZ_KEY(FeatureUnlockRequirement, "feature_requirement")
        .Required("Value for 'feature_unlock_requirement' must be defined.");
    QZ_KEY(NotificationMessage, "notification_message");
    QZ_KEY(FriendlyReturnMessage, "friendly_return_message");
    QZ_KEY(_chipLootArray, "chip_loot_array");
    QZ_KEY(ChipTable, "chip_loot").Required().Validated();
    QZ_KEY(CooldownTime, "cooldown_time");
    QZ_KEY(BonusChipsPerStarLevel, "bonus_chips_per_star_level");
    b.Method("GetChipDripBase", &ProtoTimeBonusConfig::GetChipDripBase, {"metaSim"});
}

void ProtoTimeBonusConfig::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (!NotificationMessage) services.ErrorHandler().RecordWarning("No notification_message defined for time bonus.");
}

Array<int32_t> ProtoTimeBonusConfig::GetChipDripBase(const Ref<MetaSimulation>& sim) const {
    return _chipLootArray ? _chipLootArray->Evaluate(New<MetaSimContext>(sim)) : Array<int32_t>();
}

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

void TimeBonus::Describe(DescriptionOf<TimeBonus>& type) {
    using Self = TimeBonus;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, LootGranted, LastCollectedTime)
    QZ_EACH(QZ_PROPERTY, IsFeatureAvailable, Proto, ReadyToCollect, NextCollectionTime)
    QZ_EACH(QZ_METHOD, TimeRemaining)
}

Ref<ProtoTimeBonusConfig> TimeBonus::Proto() const {
    return Sim()->ProtoResolver()->GetByID<ProtoTimeBonusConfig>(HardCodedProtoIDs::DailyRewards::TimeBonusConfig);
}

SimTimeSpan TimeBonus::TimeRemaining() const { return NextCollectionTime() - Sim()->Now().ToDateTime(); }

bool TimeBonus::IsFeatureAvailable() const {
    const auto requirement = Proto()->FeatureUnlockRequirement;
    return !requirement || requirement->CheckRequirements(New<MetaSimContext>(MetaSim()));
}

void TimeBonus::Claim() {
    const Ref<MetaSimulation> sim = MetaSim();
    const Ref<ProtoTimeBonusConfig> proto = Proto();
    const auto context = New<DailyRewardsContext>(sim, sim->Random());
    context->RequestLevel = Meta::ClampIndex(sim->Player()->Level() - 1, proto->GetChipDripBase(sim).size());
    context->StarLevelChipsBonus = Meta::AtOrLast(proto->BonusChipsPerStarLevel, Meta::TotalStarLevel(*sim));
    LootGranted =
        Reward(*sim, *proto->ChipTable, context,
               {.Source = "hourly_bonus", .Multipliers = Meta::MultipliersOf(*sim).Get(), .Celebration = false});
    LastCollectedTime = sim->Now();
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(ClaimTimeBonusCmd, "meta_sim_commands.claim_time_bonus")
void ClaimTimeBonusCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{
        .Cat01 = "time_bonus", .Cat02 = std::string(sim.TimeBonus()->Proto()->ProtoName()), .Name = "0"});
}
void ClaimTimeBonusCmd::Apply(MetaSimulation& sim) const {
    sim.TimeBonus()->Claim();
    sim.HasClaimedTimeBonus = true;
}

QZ_COMMAND(DEBUG_ResetClaimBonusTimerCmd, "meta_sim_commands.DEBUG_reset_claim_bonus_timer")
void DEBUG_ResetClaimBonusTimerCmd::Apply(MetaSimulation& sim) const {
    sim.TimeBonus()->ResetTimer();
    sim.HasClaimedAdMonetizationRewardedVideo = false;
}

} // namespace Brackwen::Sim::Meta::Commands
