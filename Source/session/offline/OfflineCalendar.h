#pragma once
// The live events of offline play, as a calendar (game/liveevents/TimelineSchedule.h). It has this month and the next,
// and this week and the next for weekly events. A player who plays on for longer begins a new session
// (MetaGameState::OnNewDay).
//
//     options.Set("schedule", OfflineCalendar(clock.UtcNow()));
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Client {

JsonArray OfflineCalendar(DateTime now);

} // namespace Brackwen::Client
