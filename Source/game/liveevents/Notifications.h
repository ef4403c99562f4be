#pragma once
// Notifications that the phone shows while the game isn't running, and prompts that ask the player for permission.
//
//     "notifications": {"chest_ready": {"title": "^Your chest is open^", "loot_container_slot": true,
//         "requirements": {"exp": "Sim.Player.Level > 3"}, "timer_expr": "2h", "repeat_time": "single"}}
#include "game/MetaSimContext.h"
#include "game/ProtoRequirement.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Meta {
class LootContainerSlot;
}

namespace Brackwen::Sim::Proto {

class NotificationContext final : public MetaSimContext {
public:
    explicit NotificationContext(Ref<MetaSimulation> sim = {}, Ref<LootContainerSlot> slot = {});
    ~NotificationContext() override;
    static void Describe(DescriptionOf<NotificationContext>& type);

    const Ref<LootContainerSlot> LootSlot; // null for notifications that don't belong to a slot
};

class ProtoNotification final : public ProtoObject {
public:
    using LocText = Ref<InterpolatedLocStringOf<NotificationContext>>;

    static void Describe(DescriptionOf<ProtoNotification>& type);
    void Validate(IValidationServices& services) override;
    std::string Name() const { return std::string(ProtoName()); } // used to schedule and cancel the notification

    LocText Title, Text, BigPictureSummaryText;
    std::string AccentColor, LargeIcon, BigPictureIcon;
    int32_t RepeatCount = 0, Priority = 0;
    std::string RepeatTime; // "daily", "last_login" or "single"
    std::string Link;
    bool LootContainerSlot = false; // whether each of the player's slots has its own notification
    Ref<ProtoRequirement<NotificationContext>> Requirements;
    Ref<Express::CompiledExpression<NotificationContext, SimTimeSpan>> TimerExpr; // the delay after scheduling
};

class ProtoNotificationPermissionPrompt final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoNotificationPermissionPrompt>& type);
    std::string Name() const { return std::string(ProtoName()); }

    Ref<InterpolatedLocString> HeaderText, BodyText;
    std::string Icon;
    int32_t Limit = 0; // how many times the player is asked; -1 for no limit
};

} // namespace Brackwen::Sim::Proto
