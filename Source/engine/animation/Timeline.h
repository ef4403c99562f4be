#pragma once
// An animation of several objects, in tracks that can be bound to others and muted. A TimelinePlayer plays it.
//
//     { "length": 2,                                             // it ends with its last key if it gives none
//       "tracks": [
//         {"name": "Box", "target": "Boxes/Gold", "fields": […], "calls": […]},         // Motion.h
//         {"name": "gift_5", "isGroup": true, "tracks": [{"name": "Glow", "fields": […]}]} ] }
//
// A track moves the object that the player binds to its name, or else its target, or else the player's own object. All
// players of a Timeline share it, and with it which tracks are muted: each player reads that when it starts to play.
#include "engine/animation/Motion.h"

namespace Qz::Engine {

struct TimelineTrack {
    std::string name;
    std::string target; // path from the player's object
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

    // Those that aren't groups, at any depth, in their order.
    std::vector<TimelineTrack*> OutputTracks();
    std::vector<const TimelineTrack*> UnmutedTracks() const; // those in a muted group count as muted
};

} // namespace Qz::Engine
