#include "service/Calendar.h"

#include "runtime/text/Format.h"
#include "session/offline/OfflineCalendar.h"

namespace Brackwen::Client::Testing {

using namespace Qz;

static JsonObject Event(const char* event, const std::string& id, DateTime start, TimeSpan length, JsonObject values) {
    return {{"event", event},
            {"values", std::move(values)},
            {"times",
             JsonArray{JsonObject{
                 {"id", id}, {"start", start.ToUnixMilliseconds()}, {"end", (start + length).ToUnixMilliseconds()}}}}};
}

JsonArray MakeCalendar(DateTime now) {
    static constexpr int64_t cWeek = TimeSpan::FromDays(7).ticks;
    const DateTime week = DateTime::UnixEpoch + TimeSpan{(now - DateTime::UnixEpoch).ticks / cWeek * cWeek};
    const std::string name = Format("{0:yyyy_MM_dd}", week);
    JsonArray calendar = OfflineCalendar(now);
    calendar.Add(
        Event("scheduled_events.cup_season", "season_" + name, week, TimeSpan{cWeek}, {{"season", name}, {"cups", 1}}));
    calendar.Add(Event("scheduled_events.weekend_cup", "cup_" + name, week, TimeSpan::FromDays(6),
                       {{"season", name}, {"index", 0}}));
    calendar.Add(Event("scheduled_events.club_bingo_week", "club_bingo_" + name, week, TimeSpan{cWeek}, {}));
    return calendar;
}

} // namespace Brackwen::Client::Testing
