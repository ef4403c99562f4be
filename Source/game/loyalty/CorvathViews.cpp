#include "game/loyalty/CorvathViews.h"

#include "core/config/Json.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"
#include "runtime/text/TimeText.h"

namespace Brackwen::Sim {

QZ_RECORD(CorvathPlayerLoyaltyExternalView, LoyaltyPoints)
QZ_RECORD(CorvathVIPCurrentStatusView, Tier, InternalTier, DurationDays, StartTime, EndTime, RetainAmount, TierUpAmount,
          CurrentAmount)
QZ_RECORD(CorvathVIPCheckForEndOfStatusView, EventType, CurrentStatusView)

static DateTime TimeOf(const JsonValue& json, std::string_view key) {
    return TryParse<DateTime>(Json::GetValue<std::string>(json, key)).value_or(DateTime());
}

CorvathPlayerLoyaltyExternalView::CorvathPlayerLoyaltyExternalView(const JsonValue& json)
    : IsKnown(!json.IsNull() && Json::TryConvert(json, LoyaltyPoints)) {}

CorvathVIPCurrentStatusView::CorvathVIPCurrentStatusView(const JsonValue& json)
    : Tier(Json::GetValue<int32_t>(json, "Tier")), InternalTier(Json::GetValue<int32_t>(json, "InternalTier")),
      DurationDays(Json::GetValue<int32_t>(json, "DurationDays")), StartTime(TimeOf(json, "StartTime")),
      EndTime(TimeOf(json, "EndTime")), RetainAmount(Json::GetValue<float>(json, "RetainAmount")),
      TierUpAmount(Json::GetValue<float>(json, "TierUpAmount")),
      CurrentAmount(Json::GetValue<float>(json, "CurrentAmount")) {}

CorvathVIPCheckForEndOfStatusView::CorvathVIPCheckForEndOfStatusView(const JsonValue& json)
    : EventType(Json::GetValue<std::string>(json, "EventType")) {
    if (const JsonValue& status = json["CurrentStatus"]; status.Is<JsonObject>())
        CurrentStatusView = New<CorvathVIPCurrentStatusView>(status);
}

CorvathVIPConfigView::CorvathVIPConfigView(const JsonValue& json) {
    const JsonArray* entries = json["Config"]["TierEntries"].TryAs<JsonArray>();
    if (!entries) return;
    for (const JsonValue& entry : *entries)
        TierEntries.push_back({.Tier = Json::GetValue<int32_t>(entry, "Tier"),
                               .DurationDays = Json::GetValue<int32_t>(entry, "DurationDays"),
                               .RetainAmount = Json::GetValue<double>(entry, "RetainAmount"),
                               .TierUpAmount = Json::GetValue<double>(entry, "TierUpAmount"),
                               .IsHosted = Json::GetValue<bool>(entry, "IsHosted"),
                               .HasPersonalHost = Json::GetValue<bool>(entry, "HasPersonalHost")});
}

void RegisterCorvathViews(SharedValueViewResolver& views) {
    views.RegisterView<CorvathPlayerLoyaltyExternalView>(MetaSharedKeys::CorvathPlayerLoyalty);
    views.RegisterView<CorvathVIPCheckForEndOfStatusView>(MetaSharedKeys::CorvathVIPCheckEndOfStatus);
    views.RegisterView<CorvathVIPConfigView>(MetaSharedKeys::CorvathVIPConfig);
}

} // namespace Brackwen::Sim
