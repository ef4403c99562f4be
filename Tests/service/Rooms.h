#pragma once
// Finds rooms for players, and hosts the rounds in these rooms. Two players who request the same room within ten
// seconds play together. Bots take the other seats. A room is limited to two players, because each card adds bingos to
// the room, and some rounds without a daub stay unpaid (AwardLoot.cpp). A player who brings many friends would win more
// than all of them pay.
//
//     Rooms rooms(files, clock, messages);
//     rooms.StartMatchmaking(42, "Ann", action["data"]["player_attributes"]); // thread-safe
//     JsonObject status = rooms.StatusOf(42);                     // thread-safe; {"status": "SEARCHING"} at first
//     rooms.Leave(42);                                            // thread-safe; for players who start a new session
//     rooms.Frame();                                              // call regularly, on the thread that created rooms
//
// When the round is over for a player, the winnings are stored in the player's message box, from which the meta game
// awards them. The player can't return to the round after that. If the service stops during a round, the round is lost,
// and the players get their bets back when the service starts again.
#include "game/zidor/RoomHost.h"
#include "session/GameContent.h"
#include "session/rounds/RoundResults.h"

#include <mutex>

namespace Brackwen::Client::Testing {

class Rooms {
public:
    // Reads the content file immediately, because a new build may replace it before the first round.
    Rooms(const StreamingAssets& files, const IClock& clock, OfflineMessages messages)
        : _compiledContent(files.LoadStreamingAssetBytes(cContentFile)), _clock(clock), _messages(std::move(messages)) {
        RoundResults::RefundLostRounds(_messages);
    }

    void StartMatchmaking(int64_t player, const std::string& name, const JsonValue& attributes);
    JsonObject StatusOf(int64_t player);
    void Leave(int64_t player);
    void Frame();
    void CloseConnections() const;

private:
    using RoomHost = Vintrel::Sim::ZidorSim::RoomHost;
    using ZidorSimDTO = Vintrel::Sim::ZidorSim::ZidorSimDTO;

    struct Room {
        int32_t kind = 0; // content id of the room
        TimeSpan opened;
        std::unique_ptr<RoomHost> host;
        TimeSpan lastRunning;                       // when the round was last running
        TimeSpan lastWanted;                        // when a player last had a ticket to the room
        Dictionary<std::string, TimeSpan> lastSeen; // when each player was last connected
        HashSet<std::string> paid;
        bool hasFailed = false; // true if the winnings couldn't be stored
    };
    struct Ticket { // a player's request for a seat in a room
        int32_t kind = 0;
        std::string round;  // the round's data in base64
        std::string secret; // required to connect to the room
        std::string name;   // shown to the other players
        int32_t port = 0;   // port of the room's host; 0 until a room has been found
    };

    const Ticket* TicketTo(const Room& room, const std::string& player) const; // requires a lock on _mutex
    int64_t CountPlayers(const Room& room) const;                              // requires a lock on _mutex
    bool IsWanted(const Room& room);
    Room* FindOrOpenRoom(const std::string& player, int32_t kind);
    void TryStoreWinnings(Room& room);
    void StoreWinnings(Room& room);
    bool IsHere(const std::string& player, Room& room) const;
    bool IsOverFor(const std::string& player, Room& room);

    std::vector<uint8_t> _compiledContent; // parsed into _content when the first room opens
    const IClock& _clock;
    const OfflineMessages _messages;
    Ref<IProtoResolver> _content; // null until the first room opens
    TimeSpan _lastFrame = _clock.Elapsed();
    std::vector<std::unique_ptr<Room>> _rooms;
    int64_t _opened = 0; // number of rooms opened so far
    std::mutex _mutex;   // protects _tickets
    Dictionary<std::string, Ticket> _tickets;
};

} // namespace Brackwen::Client::Testing
