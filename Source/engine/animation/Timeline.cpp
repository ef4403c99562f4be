#include "engine/animation/Timeline.h"

#include "core/config/Json.h"

namespace Qz::Engine {

static TimelineTrack ReadTrack(const JsonValue& node, FieldReader& reader) {
    TimelineTrack track{.name = Json::GetValue<std::string>(node, "name"),
                        .target = Json::GetValue<std::string>(node, "target"),
                        .isMuted = Json::GetValue<bool>(node, "isMuted"),
                        .isGroup = Json::GetValue<bool>(node, "isGroup")};
    At("/" + track.name, [&] {
        track.motion = Motion::Read(node, reader);
        if (const auto* tracks = node["tracks"].TryAs<JsonArray>())
            for (const JsonValue& inner : *tracks) track.tracks.push_back(ReadTrack(inner, reader));
        if (track.isGroup ? track.motion.Length() > 0 : !track.tracks.empty())
            throw FormatException("Only a group can hold tracks, and it can hold nothing else.");
    });
    return track;
}

// Calls `visit(track, isMuted)` for each track that isn't a group. Tracks in a muted group count as muted.
static void ForEachOutputTrack(auto& tracks, bool isMuted, const auto& visit) {
    for (auto& track : tracks) {
        if (track.isGroup)
            ForEachOutputTrack(track.tracks, isMuted || track.isMuted, visit);
        else
            visit(track, isMuted || track.isMuted);
    }
}

Ref<Timeline> Timeline::Read(const JsonValue& node, FieldReader& reader) {
    const Ref<Timeline> timeline = New<Timeline>();
    for (const JsonValue& track : node["tracks"].As<JsonArray>()) timeline->Tracks.push_back(ReadTrack(track, reader));
    float last = 0;
    ForEachOutputTrack(timeline->Tracks, false,
                       [&](const TimelineTrack& track, bool) { last = std::max(last, track.motion.Length()); });
    timeline->Length = Json::GetValue<float>(node, "length", last);
    return timeline;
}

std::vector<TimelineTrack*> Timeline::OutputTracks() {
    std::vector<TimelineTrack*> all;
    ForEachOutputTrack(Tracks, false, [&](TimelineTrack& track, bool) { all.push_back(&track); });
    return all;
}

std::vector<const TimelineTrack*> Timeline::UnmutedTracks() const {
    std::vector<const TimelineTrack*> all;
    ForEachOutputTrack(Tracks, false, [&](const TimelineTrack& track, bool isMuted) {
        if (!isMuted) all.push_back(&track);
    });
    return all;
}

} // namespace Qz::Engine
