#include "session/offline/OfflineCalendar.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

static DateTime NextMonth(DateTime month) {
    return month + TimeSpan::FromDays(DaysInMonth(month.Calendar().year, month.Calendar().month));
}

// A season of the pass lasts for a month.
JsonArray OfflineCalendar(DateTime now) {
    const CalendarTime today = now.Calendar();
    DateTime start({today.year, today.month}, DateTimeKind::Utc);
    JsonArray seasons;
    for (int32_t i = 0; i < 2; ++i) {
        const DateTime end = NextMonth(start);
        seasons.Add(JsonObject{{"id", Format("season_{0:yyyy_MM}", start)},
                               {"start", start.ToUnixMilliseconds()},
                               {"end", end.ToUnixMilliseconds()}});
        start = end;
    }
    return {JsonObject{{"event", "scheduled_events.pass_season"}, {"times", seasons}}};
}

} // namespace Brackwen::Client
