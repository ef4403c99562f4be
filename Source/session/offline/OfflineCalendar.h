#pragma once
// The calendar of live events for offline play (game/liveevents/TimelineSchedule.h). It contains the pass seasons of
// this month and the next, and the weekly events of this week and the next. That is enough, because a session is
// replaced after a week (MetaGameState::OnNewDay).
//
//     options.Set("schedule", OfflineCalendar(clock.UtcNow()));
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Client {

JsonArray OfflineCalendar(DateTime now);

} // namespace Brackwen::Client
