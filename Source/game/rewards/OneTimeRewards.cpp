#include "game/rewards/OneTimeRewards.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoFacebookLoginReward, Instance("facebook_login_reward"),
           QZ_KEY(FacebookLoginReward, "loot").Required().Validated())

QZ_CONTENT(ProtoNotificationSystemSettings, Instance("notification_system_settings"),
           QZ_KEY(ThrottleTimeSeconds, "throttle_time_seconds"),
           QZ_KEY(AcceptPushNotesReward, "accept_push_notes_reward").Validated())

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

namespace IDs = HardCodedProtoIDs;

QZ_COMMAND(ClaimFacebookLoginRewardCmd, "meta_sim_commands.claim_facebook_login_reward")
void ClaimFacebookLoginRewardCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "facebook_login_reward"});
}
void ClaimFacebookLoginRewardCmd::Apply(MetaSimulation& sim) const {
    const auto proto = sim.ProtoResolver()->GetByID<ProtoFacebookLoginReward>(IDs::FacebookLoginReward);
    Reward(sim, *proto->FacebookLoginReward, New<LootMetaSimContext>(RefTo(&sim)));
    sim.HasClaimedFacebookReward = true;
}

QZ_COMMAND(ClaimNotificationRewardCmd, "meta_sim_commands.claim_notification_reward", ShouldReceiveReward)
void ClaimNotificationRewardCmd::PreExecute(MetaSimulation& sim) const {
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = "notification"});
}
// Rolls the reward even if the player declined notifications, so that later random numbers don't depend on the answer.
void ClaimNotificationRewardCmd::Apply(MetaSimulation& sim) const {
    const auto proto = sim.ProtoResolver()->GetByID<ProtoNotificationSystemSettings>(IDs::NotificationSystemSettings);
    if (proto->AcceptPushNotesReward) {
        const auto loot = RollLoot(*proto->AcceptPushNotesReward, New<LootMetaSimContext>(RefTo(&sim)));
        if (ShouldReceiveReward) GrantLoot(sim, loot);
    }
    sim.HasClaimedNotificationPermissionReward = true;
}

} // namespace Brackwen::Sim::Meta::Commands
