#include "game/liveevents/TimelineSchedule.h"

#include "content/compiler/ProtoIDGen.h"
#include "core/config/Json.h"
#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "game/liveevents/ProtoScheduledEvent.h"

namespace Brackwen::Sim::Meta {

static TimelineEvent ReadEvent(const Ref<ProtoScheduledEvent>& proto, const JsonObject& json) {
    TimelineEvent event{proto, New<AdminValues>(*proto->AdminData, json["values"]), {}};
    const JsonArray* times = json["times"].TryAs<JsonArray>();
    event.HasTimes = times != nullptr;
    if (!times) return event;
    for (const JsonValue& each : *times) {
        const auto& range = each.As<JsonObject>();
        const auto timeAt = [&](const char* key) {
            return DateTime::FromUnixMilliseconds(GetAndConvert<int64_t>(range, key));
        };
        const auto id = GetAndConvert<std::string>(range, "id");
        try {
            const DateTime start = timeAt("start"), end = timeAt("end");
            if (end < start) throw ArgumentException("it ends before it starts"); // it would be over for good
            event.EventTimes.Add(id, {start, end});
        } catch (const Exception& failure) { // a single invalid time mustn't prevent players from logging in
            QzLogger::LogError("EventScheduler", "Left out {0} of '{1}': {2}", each.ToJson(), proto->ProtoPath(),
                               failure.Message());
            event.EventTimes.TryAdd(id, {});
        }
    }
    return event;
}

TimelineSchedule TimelineSchedule::FromJson(IProtoResolver& content, const JsonValue& events) {
    TimelineSchedule schedule;
    if (events.IsNull()) return schedule;
    for (const JsonValue& each : events.As<JsonArray>()) {
        const auto& json = each.As<JsonObject>();
        const int32_t id = Proto::ProtoIDGen::FromPath(GetAndConvert<std::string>(json, "event"));
        if (const auto proto = content.GetOrDefaultByID<ProtoScheduledEvent>(id))
            schedule.Events.push_back(ReadEvent(proto, json));
        else if (const JsonArray* times = json["times"].TryAs<JsonArray>())
            for (const JsonValue& time : *times)
                schedule.UnknownRuns.push_back(Json::GetValue<std::string>(time, "id"));
    }
    return schedule;
}

} // namespace Brackwen::Sim::Meta
