#pragma once
// Records of a room's players and called bingos.
#include "content/ProtoRef.h"
#include "game/zidor/Names.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"

#include <optional>

namespace Brackwen::Sim::Proto {
class ProtoZidorPattern;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Vintrel::Sim::ZidorSim {

struct PlayerInfo {
    std::string Name;
    int64_t QzID = 0; // negative for bots
    int32_t CardCount = 0;

    static void Describe(DescriptionOf<PlayerInfo>& type);
};

struct CalledZidorRecord {
    int64_t QzID = 0;
    int32_t CardIndex = 0;

    static void Describe(DescriptionOf<CalledZidorRecord>& type);
};

// The players and bingos of a room. Refresh sends them to copies of the room that no longer match the host's.
class StateData final : public Object {
public:
    static void Describe(DescriptionOf<StateData>& type);

    int32_t RemainingBingos() const {
        return ForcedRemainingBingos.value_or(TotalBingos - static_cast<int32_t>(CalledBingos.size()));
    }

    Dictionary<int64_t, PlayerInfo> Players; // includes players who have left
    HashSet<int64_t> ActivePlayers;
    std::vector<CalledZidorRecord> CalledBingos;  // in calling order
    int32_t TotalBingos = 0;                      // number of bingos that the round allows
    int32_t CardCount = 0;                        // number of cards of the active players
    std::optional<int32_t> ForcedRemainingBingos; // set by the host's commands or by testers; not serialized
};

// The room's report on a finished round, with the best players.
struct RankedPlayer {
    PlayerInfo Player;
    int32_t Score = 0;

    static void Describe(DescriptionOf<RankedPlayer>& type);
};
struct EndOfGameRoomData {
    ProtoRef<ProtoZidorRoom> RoomProto;
    std::string SessionID;
    std::vector<RankedPlayer> TopPlayers; // best player first

    static void Describe(DescriptionOf<EndOfGameRoomData>& type);
};

// The room's answers to commands, published by the players' simulations.
struct PlayersUpdatedEvent {
    int32_t PlayerCount = 0;
    int32_t PlayerCardCount = 0;
    int32_t RemainingBingos = 0;
    int32_t TotalBingos = 0;

    static void Describe(DescriptionOf<PlayersUpdatedEvent>& type);
};
struct PlayerCalledZidorEvent {
    int64_t QzID = 0;
    std::string PlayerName;
    ProtoRef<ProtoZidorPattern> Zidor; // null in single-item rooms
    int32_t CardIndex = 0;
    int32_t Rank = 0; // rank among the round's bingos, starting at 1; 0: the room refused the call
    int32_t RemainingBingos = 0;
    int32_t TotalBingos = 0;

    static void Describe(DescriptionOf<PlayerCalledZidorEvent>& type);
};
struct PlayerCalledJackpotEvent {
    PlayerInfo PlayerData;
    ProtoRef<ProtoZidorPattern> Pattern; // null if the room refused the call
    int32_t CardIndex = 0;
    int32_t payout = 0;

    static void Describe(DescriptionOf<PlayerCalledJackpotEvent>& type);
};

} // namespace Vintrel::Sim::ZidorSim
