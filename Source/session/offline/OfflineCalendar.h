#pragma once
// The live events that take place without a server: its calendar (game/liveevents/TimelineSchedule.h) of this month and
// the next, and of this week and the next for those that come each week. Who plays for longer than that begins a new
// session (MetaGameState::OnNewDay).
//
//     options.Set("schedule", OfflineCalendar(clock.UtcNow()));
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Client {

JsonArray OfflineCalendar(DateTime now);

} // namespace Brackwen::Client
