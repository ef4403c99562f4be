#pragma once
// Matchmaking, and the hosts of the rooms that it opens. Two players who want the same room within ten seconds share
// it; bots take the other seats. No room has more than two players: each card brings the room more bingos, and players
// who daub nothing get their bets back, so a player who came with many friends would win more than all of them pay.
//
//     Rooms rooms(files, clock, messages);
//     rooms.Seek(42, "Ann", action["data"]["player_attributes"]); // any thread
//     JsonObject status = rooms.StatusOf(42);                     // any thread; {"status": "SEARCHING"} at first
//     rooms.Leave(42);                                            // any thread; if the player starts again elsewhere
//     rooms.Frame();                                              // regularly, on the thread that created it
//
// When the round is over for a player, the winnings are stored in the player's messages, and the meta game pays them
// from there. The player can't return to the round then. Rounds that run when the service ends are lost, and the next
// service gives the bets back.
#include "game/zidor/RoomHost.h"
#include "session/GameContent.h"
#include "session/rounds/RoundResults.h"

#include <mutex>

namespace Brackwen::Client::Testing {

class Rooms {
public:
    // Reads the content immediately: by the first round, a new build may have replaced the file.
    Rooms(const StreamingAssets& files, const IClock& clock, OfflineMessages messages)
        : _compiledContent(files.LoadStreamingAssetBytes(cContentFile)), _clock(clock), _messages(std::move(messages)) {
        RoundResults::RefundLost(_messages);
    }

    void Seek(int64_t player, const std::string& name, const JsonValue& attributes);
    JsonObject StatusOf(int64_t player);
    void Leave(int64_t player);
    void Frame();
    void HangUp() const; // breaks all connections

private:
    using RoomHost = Vintrel::Sim::ZidorSim::RoomHost;
    using ZidorSimDTO = Vintrel::Sim::ZidorSim::ZidorSimDTO;

    struct Room {
        int32_t kind = 0; // the id of its content
        TimeSpan opened;
        std::unique_ptr<RoomHost> host;
        TimeSpan lastGoing;                         // when the round was last running
        TimeSpan lastWanted;                        // when a player last had a ticket to it
        Dictionary<std::string, TimeSpan> lastSeen; // by player
        HashSet<std::string> paid;
        bool hasFailed = false; // the winnings couldn't be stored
    };
    struct Ticket { // a ticket to one seat
        int32_t kind = 0;
        std::string round;  // in base64
        std::string secret; // the player has to show it
        std::string name;   // other players see it
        int32_t port = 0;   // 0 until there is a room
    };

    const Ticket* TicketTo(const Room& room, const std::string& player) const; // only with the tickets locked
    int64_t CountPlayers(const Room& room) const;                              // only with the tickets locked, too
    bool IsWanted(const Room& room);
    Room& RoomFor(const std::string& player, int32_t kind);
    void TryPay(Room& room);
    void Pay(Room& room);
    bool IsOverFor(const std::string& player, Room& room);

    std::vector<uint8_t> _compiledContent; // parsed into _content for the first room
    const IClock& _clock;
    const OfflineMessages _messages;
    Ref<IProtoResolver> _content; // loaded for the first room
    TimeSpan _lastFrame = _clock.Elapsed();
    std::vector<std::unique_ptr<Room>> _rooms;
    int64_t _opened = 0; // number of rooms so far
    std::mutex _mutex;   // locks the tickets
    Dictionary<std::string, Ticket> _tickets;
};

} // namespace Brackwen::Client::Testing
