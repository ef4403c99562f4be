#pragma once
// Publishes events when a new day, week, two-week period or month begins for the player. A day only begins while the
// player is playing, so the client has to trigger it. All dates are UTC.
//
//     if (sim->NewDayEventScheduler()->IsNextDay()) dispatcher.Dispatch(New<NewDayStartedCmd>());
//     // publishes NewDayEvent and, in a new week, NewWeekEvent … (CalendarEvents.h)
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/time/CalendarEvents.h"

namespace Brackwen::Sim::Meta {

class NewDayEventScheduler final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<NewDayEventScheduler>& type);

    DateTime LastDay() const noexcept { return _lastDay; } // when the player's current day began
    void SetLastDay(DateTime day);                         // begins a new day if `day` is after the current one

    // These functions return midnights. Weeks begin on Sundays.
    DateTime NextDayTime() const;
    DateTime NextWeekTime() const;
    DateTime NextBiWeekTime() const;
    DateTime NextMonthTime() const;
    SimTimeSpan TimeRemainingToday() const; // negative if the day is over
    bool IsNextDay() const;

    // Return the number of days that are left in the period after `date`.
    static int32_t GetDaysTillNextWeek(DateTime date);
    static int32_t GetDaysTillNextBiWeek(DateTime date);
    static int32_t GetDaysTillNextMonth(DateTime date);

    DateTime FirstDayDate; // unused, but stored and available to expressions in the content

private:
    // Non-static wrappers for expressions in the content.
    int32_t DaysTillNextWeek(DateTime date) const { return GetDaysTillNextWeek(date); }
    int32_t DaysTillNextBiWeek(DateTime date) const { return GetDaysTillNextBiWeek(date); }
    int32_t DaysTillNextMonth(DateTime date) const { return GetDaysTillNextMonth(date); }

    DateTime _lastDay;
    DateTime _nextWeekStartTime, _nextBiWeekStartTime, _nextMonthStartTime;
};

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

class NewDayStartedCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<NewDayStartedCmd>& type);
    void Apply(MetaSimulation& sim) const override;
};

} // namespace Brackwen::Sim::Meta::Commands
