#pragma once
// The calendar of live events, as the server sends it with each session:
//
//     [{"event": "scheduled_events.party", "values": {"hours": 12},
//       "times": [{"id": "party_7", "start": 1614816000000, "end": 1614988800000}]}]
//
//     sim->EventScheduler()->LoadEventSchedule(TimelineSchedule::FromJson(*content, sessionData["schedule"]));
#include "content/IProtoResolver.h"
#include "game/liveevents/AdminValues.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Proto {
class ProtoScheduledEvent;
}

namespace Brackwen::Sim::Meta {

struct TimelineDateTimeRange {
    DateTime StartTime, EndTime; // none if they can't be read: a run that has begun goes on as it was
};

struct TimelineEvent {
    Ref<ProtoScheduledEvent> ProtoEvent;
    Ref<Meta::AdminValues> AdminValues;                        // of all its runs
    Dictionary<std::string, TimelineDateTimeRange> EventTimes; // by the id of the run
    bool HasTimes = true;                                      // or else all its runs go on as they were
};

struct TimelineSchedule {
    // Events that the content doesn't have are left out. Raises if something else than a time is wrong.
    static TimelineSchedule FromJson(IProtoResolver& content, const JsonValue& events);

    std::vector<TimelineEvent> Events;
};

} // namespace Brackwen::Sim::Meta
