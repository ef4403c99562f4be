#pragma once
// The player's calendar: it tells the rest of the simulation when a new day begins for the player, and a new week, two
// weeks or month. The client triggers this, because a day only begins while the player is playing. All dates are UTC.
//
//     if (sim->NewDayEventScheduler()->IsNextDay()) dispatcher.Dispatch(New<NewDayStartedCmd>());
//     // CalendarEvents.h: NewDayEvent, and on Sundays NewWeekEvent …
#include "game/MetaSimObject.h"
#include "game/commands/SimCommand.h"
#include "game/time/CalendarEvents.h"

namespace Brackwen::Sim::Meta {

class NewDayEventScheduler final : public MetaSimObject {
public:
    static void Describe(DescriptionOf<NewDayEventScheduler>& type);

    DateTime LastDay() const noexcept { return _lastDay; } // the moment at which the player's day began
    void SetLastDay(DateTime day);                         // begins a new day if `day` is a later one

    // Midnights. The weeks begin on Sundays.
    DateTime NextDayTime() const;
    DateTime NextWeekTime() const;
    DateTime NextBiWeekTime() const;
    DateTime NextMonthTime() const;
    SimTimeSpan TimeRemainingToday() const; // negative if the day is over
    bool IsNextDay() const;

    // Whole days that are left after this one.
    static int32_t GetDaysTillNextWeek(DateTime date);
    static int32_t GetDaysTillNextBiWeek(DateTime date);
    static int32_t GetDaysTillNextMonth(DateTime date);

    DateTime FirstDayDate; // not used by the game itself

private:
    // For content.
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
