#include "game/liveevents/NewDayEventScheduler.h"

#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Meta {

void NewDayEventScheduler::Describe(DescriptionOf<NewDayEventScheduler>& type) {
    using Self = NewDayEventScheduler;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _lastDay, _nextWeekStartTime, _nextBiWeekStartTime, _nextMonthStartTime)
    type.Field("_firstDayDate", &Self::FirstDayDate).Mark(Serialization::SerializedField());
    QZ_EACH(QZ_PROPERTY, LastDay, NextDayTime, NextWeekTime, NextBiWeekTime, NextMonthTime, TimeRemainingToday,
            IsNextDay)
    type.Field("FirstDayDate", &Self::FirstDayDate);
    type.Method("GetDaysTillNextWeek", &Self::DaysTillNextWeek, {"date"});
    type.Method("GetDaysTillNextBiWeek", &Self::DaysTillNextBiWeek, {"date"});
    type.Method("GetDaysTillNextMonth", &Self::DaysTillNextMonth, {"date"});
}

static DateTime MidnightAfter(DateTime time, int32_t days) { return time.Date() + TimeSpan::FromDays(days); }

int32_t NewDayEventScheduler::GetDaysTillNextWeek(DateTime date) { return 6 - date.DayOfWeek(); }
int32_t NewDayEventScheduler::GetDaysTillNextBiWeek(DateTime date) {
    const int64_t day = date.Ticks() / TimeSpan::cTicksPerDay;
    return (day % 14 < 7 ? 13 : 6) - date.DayOfWeek();
}
int32_t NewDayEventScheduler::GetDaysTillNextMonth(DateTime date) {
    const CalendarTime day = date.Calendar();
    return DaysInMonth(day.year, day.month) - day.day;
}

DateTime NewDayEventScheduler::NextDayTime() const { return MidnightAfter(_lastDay, 1); }
DateTime NewDayEventScheduler::NextWeekTime() const {
    return MidnightAfter(_lastDay, GetDaysTillNextWeek(_lastDay) + 1);
}
DateTime NewDayEventScheduler::NextBiWeekTime() const {
    return MidnightAfter(_lastDay, GetDaysTillNextBiWeek(_lastDay) + 1);
}
DateTime NewDayEventScheduler::NextMonthTime() const {
    return MidnightAfter(_lastDay, GetDaysTillNextMonth(_lastDay) + 1);
}

SimTimeSpan NewDayEventScheduler::TimeRemainingToday() const { return NextDayTime() - Sim()->Now().ToDateTime(); }
bool NewDayEventScheduler::IsNextDay() const { return Sim()->Now().ToDateTime() > NextDayTime(); }

void NewDayEventScheduler::SetLastDay(DateTime day) {
    if (day.Date() <= _lastDay.Date()) return;
    _lastDay = day;
    Sim()->Publish(NewDayEvent{day});
    if (day > _nextWeekStartTime) {
        Sim()->Publish(NewWeekEvent());
        _nextWeekStartTime = NextWeekTime();
    }
    if (day > _nextBiWeekStartTime) {
        Sim()->Publish(NewBiWeekEvent());
        _nextBiWeekStartTime = NextBiWeekTime();
    }
    if (day > _nextMonthStartTime) {
        Sim()->Publish(NewMonthEvent());
        _nextMonthStartTime = NextMonthTime();
    }
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(NewDayStartedCmd, "meta_sim_commands.new_day")
void NewDayStartedCmd::Apply(MetaSimulation& sim) const {
    sim.NewDayEventScheduler()->SetLastDay(sim.Now().ToDateTime());
}

} // namespace Brackwen::Sim::Meta::Commands
