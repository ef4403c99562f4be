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
    DateTime StartTime, EndTime; // DateTime() if they are invalid; an existing run then stays unchanged
};

struct TimelineEvent {
    Ref<ProtoScheduledEvent> ProtoEvent;
    Ref<Meta::AdminValues> AdminValues;                        // shared by all runs of the event
    Dictionary<std::string, TimelineDateTimeRange> EventTimes; // by run id
    bool HasTimes = true;                                      // if false, all runs of the event stay unchanged
};

struct TimelineSchedule {
    // Throws if the JSON is malformed, but tolerates invalid times and unknown events.
    static TimelineSchedule FromJson(IProtoResolver& content, const JsonValue& events);

    std::vector<TimelineEvent> Events;
    std::vector<std::string> UnknownRuns; // runs of events that the content doesn't define; active runs continue
};

} // namespace Brackwen::Sim::Meta
