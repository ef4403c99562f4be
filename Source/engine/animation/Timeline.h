#pragma once
// An animation of several objects, played by a TimelinePlayer. Each track can be muted, or bound to another object.
//
//     { "length": 2,                                             // default: the time of the last key or call
//       "tracks": [
//         {"name": "Box", "target": "Boxes/Gold", "fields": […], "calls": […]},         // see Motion.h
//         {"name": "gift_5", "isGroup": true, "tracks": [{"name": "Glow", "fields": […]}]} ] }
//
// A track animates the object that the TimelinePlayer binds to the track's name. Without a binding, it animates its
// `target`, or the TimelinePlayer's own object if it has no `target`. All players of a timeline share its tracks, so
// muting a track affects each player the next time it starts.
#include "engine/animation/Motion.h"

namespace Qz::Engine {

struct TimelineTrack {
    std::string name;
    std::string target; // path from the TimelinePlayer's object
    bool isMuted = false;
    bool isGroup = false; // holds other tracks, and has no motion of its own
    Motion motion;
    std::vector<TimelineTrack> tracks;
};

class Timeline : public Object {
public:
    static Ref<Timeline> Read(const JsonValue& node, FieldReader& reader);

    std::vector<TimelineTrack> Tracks;
    float Length = 0;

    // Returns the tracks at all levels in their order, without the groups.
    std::vector<TimelineTrack*> OutputTracks();
    std::vector<const TimelineTrack*> UnmutedTracks() const; // tracks in a muted group count as muted
};

} // namespace Qz::Engine
