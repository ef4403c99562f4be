#pragma once
// Options that determine where rounds of bingo are played.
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

    bool LocalOnly = false;           // rounds are played on this phone, against bots
    bool SaveEndMessage = false;      // this client, not the room's host, saves the results
    Ref<MatchmakingStatus> Hardcoded; // replaces the result of the matchmaking

    // Offline players play on this phone, unless "multiplayer.connect_offline" allows them to use the hardcoded room.
    // Throws InvalidOperationException if the settings of that room are invalid.
    static MultiplayerOptions FromConfig(const Config::QzConfig& config, bool isPlayingOnline);
};

} // namespace Brackwen::Client
