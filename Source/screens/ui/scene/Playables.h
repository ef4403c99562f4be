#pragma once
// Helpers that restart timelines, wait for their end, and mute their tracks.
//
//     Restart(_intro);                                     // does nothing if _intro is null
//     co_await PlayTimelineUntilEnd(_outro.Get());         // plays from the start, until it stops or is destroyed
//     MuteTrack(*_place, "0_Orb_Cross", true);             // affects all players of the timeline from the next Play()
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline void Restart(const Handle<TimelinePlayer>& player) {
    if (!player) return;
    player->Stop();
    player->Play();
}

inline Routine PlayTimelineUntilEnd(Handle<TimelinePlayer> player) {
    Restart(player);
    while (player && player->IsPlaying() && player->Wrap == TimelineWrap::None) co_await NextFrame();
}

inline void MuteTrack(const TimelinePlayer& player, std::string_view name, bool isMuted) {
    if (!player.Asset() || name.empty()) return;
    const auto tracks = player.Asset()->OutputTracks();
    const auto found = std::ranges::find(tracks, name, &TimelineTrack::name);
    if (found != tracks.end()) (*found)->isMuted = isMuted;
}

} // namespace Brackwen::Client
