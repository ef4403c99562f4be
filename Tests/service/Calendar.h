#pragma once
// The events for all players of the service in this week and the next: the month's season, and a cup of the
// clubs' league each week.
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Client::Testing {

Qz::JsonArray MakeCalendar(Qz::DateTime now);

} // namespace Brackwen::Client::Testing
