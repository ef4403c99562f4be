#pragma once
// Helpers for timelines that contain several animations, each in its own group of tracks.
//
//     PlayGroup(*_gifts, "gift_5");                        // plays this group, and mutes all other groups
//     JumpToTime(*_intro, _intro->Duration());             // jumps to the end without playing
//
// Muting changes the timeline itself, so it affects every TimelinePlayer of that timeline from its next Play() on.
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline void MuteAllGroups(const TimelinePlayer& player, bool isMuted, bool areOtherTracksMuted) {
    if (!player.Asset()) return;
    for (TimelineTrack& track : player.Asset()->Tracks) track.isMuted = track.isGroup ? isMuted : areOtherTracksMuted;
}

inline void MuteGroup(const TimelinePlayer& player, std::string_view name, bool isMuted) {
    if (!player.Asset()) return;
    for (TimelineTrack& track : player.Asset()->Tracks)
        if (track.isGroup && track.name == name) track.isMuted = isMuted;
}

inline void PlayGroup(TimelinePlayer& player, std::string_view name, bool areOtherTracksMuted = false) {
    MuteAllGroups(player, true, areOtherTracksMuted);
    MuteGroup(player, name, false);
    player.Play();
}

inline void JumpToTime(TimelinePlayer& player, float seconds) {
    player.SetTime(seconds);
    player.Evaluate();
}

} // namespace Brackwen::Client
