#include "game/rewards/RewardedVideo.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/player/Player.h"
#include "game/rewards/PlayerStanding.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoAdMonetizationRewardedVideoConfig, Instance("admonetization_rewarded_video_config"),
           QZ_KEY(FeatureUnlockRequirement, "feature_requirement"),
           QZ_KEY(AdMonetizationRewardedVideo, "diamond_loot").Required().Validated(),
           QZ_KEY(CooldownTime, "cooldown_time"), QZ_KEY(MaxAdsPerCooldown, "max_ads_per_cooldown"),
           QZ_KEY(PayerAdMonetizationRewardedVideo, "payer_diamond_loot").Required().Validated(),
           QZ_KEY(PayerCooldownTime, "payer_cooldown_time"),
           QZ_KEY(PayerMaxAdsPerCooldown, "payer_max_ads_per_cooldown"))

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

void AdMonetizationRewardedVideo::Describe(DescriptionOf<AdMonetizationRewardedVideo>& type) {
    using Self = AdMonetizationRewardedVideo;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, LastCollectedTime, NumConsecutiveCollections)
    QZ_EACH(QZ_PROPERTY, IsFeatureAvailable, Proto, ReadyToCollect, NextCollectionTime)
    type.Property("CheckIsFeatureAvailable", &Self::IsFeatureAvailable); // alias, for consistency with DailyRewards
    QZ_EACH(QZ_METHOD, TimeRemaining)
}

Ref<ProtoAdMonetizationRewardedVideoConfig> AdMonetizationRewardedVideo::Proto() const {
    return Sim()->ProtoResolver()->GetByID<ProtoAdMonetizationRewardedVideoConfig>(
        HardCodedProtoIDs::AdMonetizationRewardedVideo::AdMonetizationRewardedVideoConfig);
}

DateTime AdMonetizationRewardedVideo::NextCollectionTime() const {
    const auto proto = Proto();
    return LastCollectedTime.ToDateTime() +
           (Meta::HasBoughtSomething(*MetaSim()) ? proto->PayerCooldownTime : proto->CooldownTime);
}

SimTimeSpan AdMonetizationRewardedVideo::TimeRemaining() const {
    return NextCollectionTime() - Sim()->Now().ToDateTime();
}

bool AdMonetizationRewardedVideo::IsFeatureAvailable() const {
    const auto requirement = Proto()->FeatureUnlockRequirement;
    return !requirement || requirement->CheckRequirements(New<MetaSimContext>(MetaSim()));
}

bool AdMonetizationRewardedVideo::HasReachedAdLimit() const {
    const auto proto = Proto();
    return NumConsecutiveCollections >=
           (Meta::HasBoughtSomething(*MetaSim()) ? proto->PayerMaxAdsPerCooldown : proto->MaxAdsPerCooldown);
}

bool AdMonetizationRewardedVideo::ReadyToCollect() const {
    return (!HasReachedAdLimit() || TimeRemaining() < TimeSpan()) && IsFeatureAvailable();
}

void AdMonetizationRewardedVideo::Claim() {
    if (HasReachedAdLimit() && TimeRemaining() < TimeSpan()) NumConsecutiveCollections = 0;
    ++NumConsecutiveCollections;
    LastCollectedTime = Sim()->Now();
}

void AdMonetizationRewardedVideo::ResetTimer() {
    NumConsecutiveCollections = 0;
    LastCollectedTime = {};
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(AdMonetizationRewardedVideoClaimCmd, "meta_sim_commands.admonetization_rewarded_video_claim")
void AdMonetizationRewardedVideoClaimCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "ad_reward", .Cat02 = "reward_currency", .Name = "0"});
}
void AdMonetizationRewardedVideoClaimCmd::Apply(MetaSimulation& sim) const {
    const auto proto = sim.AdMonetizationRewardedVideo()->Proto();
    Reward(sim,
           HasBoughtSomething(sim) ? *proto->PayerAdMonetizationRewardedVideo : *proto->AdMonetizationRewardedVideo,
           New<LootMetaSimContext>(RefTo(&sim)));
    sim.HasClaimedAdMonetizationRewardedVideo = true;
    sim.AdMonetizationRewardedVideo()->Claim();
    BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::AdMonetizationReward,
                            {{"qzid", sim.Player()->QzID()},
                             {"ad_placement", "watch_ad_roundel"},
                             {"ad_currency", "diamonds"},
                             {"ad_status", "complete"}});
}

QZ_COMMAND(DEBUG_AdMonetizationRewardedVideoTimerResetCmd,
           "meta_sim_commands.DEBUG_admonetization_rewarded_video_timer_reset")
void DEBUG_AdMonetizationRewardedVideoTimerResetCmd::Apply(MetaSimulation& sim) const {
    sim.AdMonetizationRewardedVideo()->ResetTimer();
    sim.HasClaimedAdMonetizationRewardedVideo = false;
}

} // namespace Brackwen::Sim::Meta::Commands
