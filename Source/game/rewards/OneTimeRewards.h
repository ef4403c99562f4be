#pragma once
// One-time rewards for signing in with the social network and for allowing notifications.
//
//     "facebook_login_reward": {"loot": {…}},
//     "notification_system_settings": {"throttle_time_seconds": 60, "accept_push_notes_reward": {…}}
#include "game/commands/SimCommand.h"
#include "game/loot/LootContexts.h"
#include "game/loot/ProtoLootTableEntry.h"

namespace Brackwen::Sim::Proto {

class ProtoFacebookLoginReward final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoFacebookLoginReward>& type);

    Ref<LootTable<ILootTableContext>> FacebookLoginReward;
};

class ProtoNotificationSystemSettings final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoNotificationSystemSettings>& type);

    int32_t ThrottleTimeSeconds = 0; // the minimum time between two notifications
    Ref<LootTable<ILootTableContext>> AcceptPushNotesReward;
};

} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta::Commands {

class ClaimFacebookLoginRewardCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<ClaimFacebookLoginRewardCmd>& type);
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;
};

// Dispatched when the player allows or declines notifications.
class ClaimNotificationRewardCmd final : public MetaCommand {
public:
    explicit ClaimNotificationRewardCmd(bool shouldReceiveReward = false) : ShouldReceiveReward(shouldReceiveReward) {}
    static void Describe(DescriptionOf<ClaimNotificationRewardCmd>& type);
    void PreExecute(MetaSimulation& sim) const override;
    void Apply(MetaSimulation& sim) const override;

    bool ShouldReceiveReward; // whether the player allowed notifications
};

} // namespace Brackwen::Sim::Meta::Commands
