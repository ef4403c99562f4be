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

QZ_CONTENT(ProtoNotification, Category("notifications"),
           QZ_KEY(Requirements, "requirements").Required("requirements cannot be null").Validated(),
           QZ_KEY(TimerExpr, "timer_expr").Required("timer_expr cannot be null"), QZ_KEY(Title, "title"),
           QZ_KEY(Text, "text"), QZ_KEY(AccentColor, "accent_color"), QZ_KEY(LargeIcon, "large_icon"),
           QZ_KEY(BigPictureIcon, "big_picture_icon"), QZ_KEY(BigPictureSummaryText, "big_picture_summary_text"),
           QZ_KEY(RepeatCount, "repeat_count"), QZ_KEY(RepeatTime, "repeat_time"), QZ_KEY(Priority, "priority"),
           QZ_KEY(Link, "link"), QZ_KEY(LootContainerSlot, "loot_container_slot"))

void ProtoNotification::Validate(IValidationServices& services) {
    ProtoObject::Validate(services);
    if (RepeatTime != "daily" && RepeatTime != "last_login" && RepeatTime != "single")
        services.RecordError("repeat_time must be daily, last_login, or single");
}

QZ_CONTENT(ProtoNotificationPermissionPrompt, Category("notification_permission_prompts"),
           QZ_KEY(HeaderText, "header_text"), QZ_KEY(BodyText, "body_text").Required("text cannot be null"),
           QZ_KEY(Icon, "icon"), QZ_KEY(Limit, "limit"))

} // namespace Brackwen::Sim::Proto
