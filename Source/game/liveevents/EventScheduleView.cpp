#include "game/liveevents/EventScheduleView.h"

#include "core/config/Json.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/shared/SharedValueViewResolver.h"

namespace Brackwen::Sim::Meta {

const ISharedKey& EventScheduleFetchRequest::SharedKey() const { return MetaSharedKeys::EventSchedule; }

static EventInstanceTimesSharedView TimesOf(const JsonValue& json) {
    const auto timeAt = [&](std::string_view key) {
        return DateTime::FromUnixMilliseconds(Json::GetValue<int64_t>(json, key));
    };
    return {Json::GetValue<std::string>(json, "id"), timeAt("start"), timeAt("end")};
}

EventScheduleSharedView::EventScheduleSharedView(const JsonValue& json) {
    const JsonArray* events = json.TryAs<JsonArray>();
    if (!events) return;
    for (const JsonValue& each : *events) {
        EventDetailsSharedView& event = Events.emplace_back();
        event.ID = Json::GetValue<std::string>(each, "id");
        event.EventName = Json::GetValue<std::string>(each, "name");
        if (const JsonArray* times = each["times"].TryAs<JsonArray>())
            for (const JsonValue& time : *times) event.Times.push_back(TimesOf(time));
        if (const JsonObject* values = each["values"].TryAs<JsonObject>()) event.Values = *values;
    }
}

void RegisterEventViews(SharedValueViewResolver& views) {
    views.RegisterView<EventScheduleSharedView>(MetaSharedKeys::EventSchedule);
}

} // namespace Brackwen::Sim::Meta
