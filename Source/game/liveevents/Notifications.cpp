#include "game/liveevents/Notifications.h"

#include "game/MetaSimulation.h"
#include "game/loot/LootContainerManager.h"

namespace Brackwen::Sim::Proto {

NotificationContext::NotificationContext(Ref<MetaSimulation> sim, Ref<LootContainerSlot> slot)
    : MetaSimContext(std::move(sim)), LootSlot(std::move(slot)) {}
NotificationContext::~NotificationContext() = default;
void NotificationContext::Describe(DescriptionOf<NotificationContext>& type) {
    type.Base<MetaSimContext>();
    type.Field("LootSlot", &NotificationContext::LootSlot);
}

CONTENT(ProtoNotification, Category("notifications"),
        KEY(Requirements, "requirements").Required("requirements cannot be null").Validated(),
        KEY(TimerExpr, "timer_expr").Required("timer_expr cannot be null"), KEY(Title, "title"), KEY(Text, "text"),
        KEY(AccentColor, "accent_color"), KEY(LargeIcon, "large_icon"), KEY(BigPictureIcon, "big_picture_icon"),
        KEY(BigPictureSummaryText, "big_picture_summary_text"), KEY(RepeatCount, "repeat_count"),
        KEY(RepeatTime, "repeat_time"), KEY(Priority, "priority"), KEY(Link, "link"),
        KEY(LootContainerSlot, "loot_container_slot"))

void ProtoNotification::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (RepeatTime != "daily" && RepeatTime != "last_login" && RepeatTime != "single")
        services.RecordError("repeat_time must be daily, last_login, or single");
}

CONTENT(ProtoNotificationPermissionPrompt, Category("notification_permission_prompts"), KEY(HeaderText, "header_text"),
        KEY(BodyText, "body_text").Required("text cannot be null"), KEY(Icon, "icon"), KEY(Limit, "limit"))

} // namespace Brackwen::Sim::Proto
