#pragma once
// The calendar of live events that the client can fetch from the server. It contains more events than the calendar that
// is sent with a session.
//
//     {New<EventScheduleFetchRequest>(timeZoneOffset)}
//     for (const EventDetailsSharedView& event : view->Events) …
#include "game/shared/FetchRequest.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim {
class SharedValueViewResolver;
}

namespace Brackwen::Sim::Meta {

class EventScheduleFetchRequest final : public FetchRequest {
public:
    explicit EventScheduleFetchRequest(int32_t timeZoneOffset = 0) : TimeZoneOffset(timeZoneOffset) {}
    const ISharedKey& SharedKey() const override;
    std::optional<JsonValue> ToJson() const override { return TimeZoneOffset; }

    const int32_t TimeZoneOffset;
};

struct EventInstanceTimesSharedView {
    std::string InstanceID;
    DateTime Start, End;
};
struct EventDetailsSharedView {
    std::string ID, EventName;
    std::vector<EventInstanceTimesSharedView> Times;
    JsonObject Values;
};
class EventScheduleSharedView final : public Object {
public:
    explicit EventScheduleSharedView(const JsonValue& json = {});
    std::vector<EventDetailsSharedView> Events;
};

void RegisterEventViews(SharedValueViewResolver& views);

} // namespace Brackwen::Sim::Meta
