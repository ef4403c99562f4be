#pragma once
// Timelines, as routines wait for them and code changes them.
//
//     co_await PlayTimelineUntilEnd(_outro.Get());         // from its start; goes on when it stops, or its object goes
//     MuteTrack(*_place, "0_Orb_Cross", true);             // from its next play on, and for all who play that timeline
#include "engine/animation/TimelinePlayer.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline Routine PlayTimelineUntilEnd(Handle<TimelinePlayer> player) {
    if (!player) co_return;
    player->Stop();
    player->Play();
    while (player && player->IsPlaying() && player->Wrap == TimelineWrap::None) co_await NextFrame();
}

inline void MuteTrack(const TimelinePlayer& player, std::string_view name, bool isMuted) {
    if (!player.Asset()) return;
    const auto tracks = player.Asset()->OutputTracks();
    const auto found = std::ranges::find(tracks, name, &TimelineTrack::name);
    if (found != tracks.end()) (*found)->isMuted = isMuted;
}

} // namespace Brackwen::Client
