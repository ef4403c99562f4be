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
    DateTime StartTime, EndTime; // DateTime() if they can't be read: this run then stays as it was
};

struct TimelineEvent {
    Ref<ProtoScheduledEvent> ProtoEvent;
    Ref<Meta::AdminValues> AdminValues;                        // for all its runs
    Dictionary<std::string, TimelineDateTimeRange> EventTimes; // by the id of the run
    bool HasTimes = true;                                      // if false, all its runs stay as they were
};

struct TimelineSchedule {
    // Throws if anything except a time or an event's name is wrong.
    static TimelineSchedule FromJson(IProtoResolver& content, const JsonValue& events);

    std::vector<TimelineEvent> Events;
    std::vector<std::string> UnknownRuns; // runs of events that the content lacks: active ones continue
};

} // namespace Brackwen::Sim::Meta
