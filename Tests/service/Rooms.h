#pragma once
// The matchmaking, and the hosts of the rooms that it opens. Two who want the same room within ten seconds share it;
// bots take the other seats. It is never more than two: each card brings the room more bingos, and who daubs nothing
// gets his bet back, so whoever came with many friends would win more than all of them pay.
//
//     Rooms rooms(files, clock, messages);
//     rooms.Seek(42, "Ann", action["data"]["player_attributes"]); // any thread
//     JsonObject status = rooms.StatusOf(42);                     // the same: {"status": "SEARCHING"} at first
//     rooms.Leave(42);                                            // the same: he begins anew somewhere
//     rooms.Frame();                                              // again and again, by the thread that made it
//
// When the round is over for a player, what he has won lies in his messages, from where the meta game pays it. He
// doesn't come back into it then. Rounds that end with the service are lost, and the next one gives the bets back.
#include "game/zidor/RoomHost.h"
#include "screens/assets/StreamingAssets.h"
#include "session/rounds/RoundResults.h"

#include <mutex>

namespace Brackwen::Client::Testing {

class Rooms {
public:
    Rooms(StreamingAssets files, const IClock& clock, OfflineMessages messages)
        : _files(std::move(files)), _clock(clock), _messages(std::move(messages)) {
        RoundResults::RefundLost(_messages);
    }

    void Seek(int64_t player, const std::string& name, const JsonValue& attributes);
    JsonObject StatusOf(int64_t player);
    void Leave(int64_t player);
    void Frame();
    void HangUp() const; // all lines break

private:
    using RoomHost = Vintrel::Sim::ZidorSim::RoomHost;
    using ZidorSimDTO = Vintrel::Sim::ZidorSim::ZidorSimDTO;

    struct Room {
        int32_t kind = 0; // of its content
        TimeSpan opened;
        std::unique_ptr<RoomHost> host;
        TimeSpan lastGoing;                         // the round
        TimeSpan lastWanted;                        // by someone who has a ticket to it
        Dictionary<std::string, TimeSpan> lastSeen; // players
        HashSet<std::string> paid;
        bool hasFailed = false; // to store what they have won
    };
    struct Ticket { // to one seat
        int32_t kind = 0;
        std::string round;  // in base64
        std::string secret; // the player shows it
        std::string name;   // by which others find him
        int32_t port = 0;   // 0 until he has a room
    };

    const Ticket* TicketTo(const Room& room, const std::string& player) const; // while the tickets are locked
    int64_t CountPlayers(const Room& room) const;                              // the same
    bool IsWanted(const Room& room);
    Room& RoomFor(const std::string& player, int32_t kind);
    void TryPay(Room& room);
    void Pay(Room& room);
    bool IsOverFor(const std::string& player, Room& room);

    const StreamingAssets _files;
    const IClock& _clock;
    const OfflineMessages _messages;
    Ref<IProtoResolver> _content; // with the first room
    TimeSpan _lastFrame = _clock.Elapsed();
    std::vector<std::unique_ptr<Room>> _rooms;
    int64_t _opened = 0; // rooms, so far
    std::mutex _mutex;   // of the tickets
    Dictionary<std::string, Ticket> _tickets;
};

} // namespace Brackwen::Client::Testing
