#pragma once
// The events that are published at the start of each day, week, two-week period and month.
#include "content/Names.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim {

struct NewDayEvent {
    DateTime NewDay;
};
struct NewWeekEvent {};
struct NewBiWeekEvent {};
struct NewMonthEvent {};

} // namespace Brackwen::Sim
