#include "session/offline/OfflineCalendar.h"

#include "runtime/text/Format.h"

namespace Brackwen::Client {

static DateTime NextMonth(DateTime month) {
    return month + TimeSpan::FromDays(DaysInMonth(month.Calendar().year, month.Calendar().month));
}

static JsonObject DescribeRun(const std::string& name, DateTime start, DateTime end) {
    return {{"id", Format("{0}_{1:yyyy_MM_dd}", name, start)},
            {"start", start.ToUnixMilliseconds()},
            {"end", end.ToUnixMilliseconds()}};
}

enum Day : int32_t { Tuesday = 2, Thursday = 4, Friday = 5 };

// Returns the current run and the next run of a weekly event.
static JsonObject Weekly(const std::string& event, DateTime now, Day first, int32_t days) {
    const DateTime start = now.Date() - TimeSpan::FromDays((now.DayOfWeek() - first + 7) % 7);
    const DateTime next = start + TimeSpan::FromDays(7);
    return {{"event", "scheduled_events." + event},
            {"times", JsonArray{DescribeRun(event, start, start + TimeSpan::FromDays(days)),
                                DescribeRun(event, next, next + TimeSpan::FromDays(days))}}};
}

// Each season of the season pass lasts for a calendar month.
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
    return {JsonObject{{"event", "scheduled_events.pass_season"}, {"times", seasons}},
            Weekly("apple_harvest", now, Thursday, 7), Weekly("pancake_day", now, Thursday, 7),
            Weekly("balloon_tour", now, Tuesday, 3), Weekly("every_fair", now, Friday, 3)};
}

} // namespace Brackwen::Client
