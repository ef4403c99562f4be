#pragma once
// Rewards players for watching a video ad to the end. After a few ads in a row, there is a cooldown. Paying players
// have separate settings.
//
//     "admonetization_rewarded_video_config": {"feature_requirement": {"exp": "Sim.Player.Level >= 3"},
//         "diamond_loot": {…}, "cooldown_time": "12h", "max_ads_per_cooldown": 2,
//         "payer_diamond_loot": {…}, "payer_cooldown_time": "24h", "payer_max_ads_per_cooldown": 1}
#include "game/MetaSimObject.h"
#include "game/ProtoRequirement.h"
#include "game/commands/SimCommand.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoAdMonetizationRewardedVideoConfig final : public ProtoObject {
public:
    using Table = Ref<LootTable<ILootTableContext>>;

    static void Describe(DescriptionOf<ProtoAdMonetizationRewardedVideoConfig>& type);

    Ref<ProtoRequirement<MetaSimContext>> FeatureUnlockRequirement;
    Table AdMonetizationRewardedVideo, PayerAdMonetizationRewardedVideo;
    TimeSpan CooldownTime = TimeSpan::FromHours(12), PayerCooldownTime = TimeSpan::FromHours(12);
    int32_t MaxAdsPerCooldown = 2, PayerMaxAdsPerCooldown = 2;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim {

class AdMonetizationRewardedVideo final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<AdMonetizationRewardedVideo>& type);

    Ref<ProtoAdMonetizationRewardedVideoConfig> Proto() const;
    DateTime NextCollectionTime() const;
    SimTimeSpan TimeRemaining() const; // negative once the cooldown is over
    bool IsFeatureAvailable() const;
    bool ReadyToCollect() const;

    void Claim();
    void ResetTimer();

    SimTime LastCollectedTime;
    int32_t NumConsecutiveCollections = 0; // since the last cooldown

private:
    bool HasReachedAdLimit() const;
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta::Commands {

class AdMonetizationRewardedVideoClaimCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<AdMonetizationRewardedVideoClaimCmd>& type);
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;
};

class DEBUG_AdMonetizationRewardedVideoTimerResetCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_AdMonetizationRewardedVideoTimerResetCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
