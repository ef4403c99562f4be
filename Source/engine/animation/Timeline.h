#pragma once
// An animation of several objects. Each track can be bound to another object, or muted. A TimelinePlayer plays it.
//
//     { "length": 2,                                             // by default, until the last key or call
//       "tracks": [
//         {"name": "Box", "target": "Boxes/Gold", "fields": […], "calls": […]},         // Motion.h
//         {"name": "gift_5", "isGroup": true, "tracks": [{"name": "Glow", "fields": […]}]} ] }
//
// A track moves the object that the TimelinePlayer binds to the track's name, or else the track's target, or else the
// TimelinePlayer's own object. All TimelinePlayers of a Timeline share its tracks. So muting a track affects all of
// them, each when it next starts to play.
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

    // The tracks that aren't groups, at any depth, in their order.
    std::vector<TimelineTrack*> OutputTracks();
    std::vector<const TimelineTrack*> UnmutedTracks() const; // those in a muted group count as muted
};

} // namespace Qz::Engine
