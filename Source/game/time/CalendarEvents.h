#pragma once
// A new day, and what begins with it.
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
