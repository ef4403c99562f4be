#pragma once
// The options that decide where rounds of bingo are played.
//
//     {"multiplayer": {"hardcoded": {"status": "COMPLETED", "connection": {"ip": "127.0.0.1", "port": 7777}}}}
//     const auto options = MultiplayerOptions::FromConfig(*config, isPlayingOnline);
#include "game/zidor/room/MatchmakingStatus.h"

namespace Qz::Core::Config {
class QzConfig;
}

namespace Brackwen::Client {

struct MultiplayerOptions {
    using MatchmakingStatus = Vintrel::Sim::ZidorSim::MatchmakingStatusExternalView;

    bool LocalOnly = false;           // the player plays on this phone, against bots
    bool SaveEndMessage = false;      // this client, not the room's host, saves the results
    Ref<MatchmakingStatus> Hardcoded; // replaces the result of the matchmaking

    // An offline player plays alone, unless "multiplayer.connect_offline" allows the hardcoded room. Throws
    // InvalidOperationException if that room's settings are invalid.
    static MultiplayerOptions FromConfig(const Config::QzConfig& config, bool isPlayingOnline);
};

} // namespace Brackwen::Client
