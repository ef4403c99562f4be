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
    static constexpr TimeSpan cWeek = TimeSpan::FromDays(7);
    const int64_t thisWeek = (now - DateTime::UnixEpoch).ticks / cWeek.ticks;
    JsonArray calendar = OfflineCalendar(now);
    for (int64_t i = thisWeek - 4; i <= thisWeek + 1; ++i) {
        const DateTime week = DateTime::UnixEpoch + TimeSpan{i * cWeek.ticks};
        const std::string name = Format("{0:yyyy_MM_dd}", week);
        calendar.Add(
            Event("scheduled_events.cup_season", "season_" + name, week, cWeek, {{"season", name}, {"cups", 1}}));
        // Each cup includes a cooldown of several hours at its end. Players expect the next cup to start right after
        // the cooldown.
        calendar.Add(
            Event("scheduled_events.weekend_cup", "cup_" + name, week, cWeek, {{"season", name}, {"index", 0}}));
        calendar.Add(Event("scheduled_events.club_bingo_week", "club_bingo_" + name, week, cWeek, {}));
    }
    return calendar;
}

} // namespace Brackwen::Client::Testing
