#pragma once
// Timelines that hold several animations, each in a group of tracks.
//
//     PlayGroup(*_gifts, "gift_5");                        // plays this group, and mutes all others
//     JumpToTime(*_intro, _intro->Duration());             // shows the end without playing
//
// Groups are muted in the timeline itself. This affects every TimelinePlayer that has the timeline, from its next
// Play() on.
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline void MuteAllGroups(const TimelinePlayer& player, bool isMuted, bool areOthersMuted) {
    if (!player.Asset()) return;
    for (TimelineTrack& track : player.Asset()->Tracks) track.isMuted = track.isGroup ? isMuted : areOthersMuted;
}

inline void MuteGroup(const TimelinePlayer& player, std::string_view name, bool isMuted) {
    if (!player.Asset()) return;
    for (TimelineTrack& track : player.Asset()->Tracks)
        if (track.isGroup && track.name == name) track.isMuted = isMuted;
}

inline void PlayGroup(TimelinePlayer& player, std::string_view name, bool areOthersMuted = false) {
    MuteAllGroups(player, true, areOthersMuted);
    MuteGroup(player, name, false);
    player.Play();
}

inline void JumpToTime(TimelinePlayer& player, float seconds) {
    player.SetTime(seconds);
    player.Evaluate();
}

} // namespace Brackwen::Client
