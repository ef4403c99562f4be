#include "session/offline/OfflineCalendar.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

static DateTime NextMonth(DateTime month) {
    return month + TimeSpan::FromDays(DaysInMonth(month.Calendar().year, month.Calendar().month));
}

static JsonObject Run(const std::string& name, DateTime start, DateTime end) {
    return {{"id", Format("{0}_{1:yyyy_MM_dd}", name, start)},
            {"start", start.ToUnixMilliseconds()},
            {"end", end.ToUnixMilliseconds()}};
}

// Some begin anew each week.
static JsonObject Weekly(const std::string& event, DateTime now) {
    static constexpr TimeSpan cWeek = TimeSpan::FromDays(7);
    const DateTime start =
        DateTime::UnixEpoch + TimeSpan{(now - DateTime::UnixEpoch).ticks / cWeek.ticks * cWeek.ticks};
    return {{"event", "scheduled_events." + event},
            {"times", JsonArray{Run(event, start, start + cWeek), Run(event, start + cWeek, start + cWeek + cWeek)}}};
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
    return {JsonObject{{"event", "scheduled_events.pass_season"}, {"times", seasons}}, Weekly("apple_harvest", now),
            Weekly("pancake_day", now)};
}

} // namespace Brackwen::Client
