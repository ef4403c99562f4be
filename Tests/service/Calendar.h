#pragma once
// Creates the calendar of live events for all players of the service. It contains the events of offline play
// (session/offline/OfflineCalendar.h), and a club league cup and club bingo for the last four weeks, this week and the
// next. Members who were away need the ended ones ("schedule" in Source/server/DOCUMENTS.md).
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Client::Testing {

Qz::JsonArray MakeCalendar(Qz::DateTime now);

} // namespace Brackwen::Client::Testing
