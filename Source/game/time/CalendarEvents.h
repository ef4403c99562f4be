#pragma once
// The events that are published when a day, a week, two weeks or a month begin.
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
