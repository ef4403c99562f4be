#include "service/Rooms.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "serialization/SerializationUtil.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

static constexpr int32_t cPlayers = 2;                          // maximum number of human players in a room
static constexpr TimeSpan cOpenFor = TimeSpan::FromSeconds(10); // time until the round begins
static constexpr TimeSpan cPatience = TimeSpan::FromMinutes(1); // how long a room waits for absent or sleeping players
static constexpr TimeSpan cTimeToReconnect = TimeSpan::FromSeconds(10); // time to reconnect after the end of the round
static constexpr TimeSpan cKeptFor = TimeSpan::FromMinutes(10);         // maximum lifetime of a room

void Rooms::StartMatchmaking(int64_t player, const std::string& name, const JsonValue& attributes) {
    const std::lock_guard lock(_mutex);
    _tickets[std::to_string(player)] = {Json::GetValue<int32_t>(attributes, "room_proto"),
                                        attributes["sim_dto"].As<std::string>(), NewToken(), name};
}

void Rooms::Leave(int64_t player) {
    const std::lock_guard lock(_mutex);
    _tickets.Remove(std::to_string(player));
}

JsonObject Rooms::StatusOf(int64_t player) {
    const std::lock_guard lock(_mutex);
    const Ticket* ticket = _tickets.Find(std::to_string(player));
    if (!ticket) return {{"status", "NONE"}};
    if (ticket->port == 0) return {{"status", "SEARCHING"}};
    return {{"status", "COMPLETED"},
            {"connection", JsonObject{{"ip", "127.0.0.1"}, {"port", ticket->port}, {"credentials", ticket->secret}}}};
}

const Rooms::Ticket* Rooms::TicketTo(const Room& room, const std::string& player) const {
    const Ticket* ticket = _tickets.Find(player);
    return ticket && ticket->port == room.host->Port() ? ticket : nullptr;
}

bool Rooms::IsWanted(const Room& room) {
    const int32_t port = room.host->Port();
    const std::lock_guard lock(_mutex);
    return std::ranges::any_of(_tickets, [&](const auto& ticket) { return ticket.second.port == port; });
}

// Returns the number of players with a seat in the room or a ticket to it. Players who have left their seats still
// count. A ticket only counts until its player requests another one, so repeated requests don't open new rooms.
int64_t Rooms::CountPlayers(const Room& room) const {
    const auto& seats = room.host->Seats();
    const int32_t port = room.host->Port();
    return seats.Count() + std::ranges::count_if(_tickets, [&](const auto& ticket) {
               return ticket.second.port == port && !seats.Contains(ticket.first);
           });
}

// Returns a room for the player, and opens one if necessary. Never returns a room in which the player has already had a
// seat. Returns null if the content lacks the room, for example because only a patch contains it.
Rooms::Room* Rooms::FindOrOpenRoom(const std::string& player, int32_t kind) {
    for (const auto& room : _rooms)
        if (room->kind == kind && _clock.Elapsed() - room->opened < cOpenFor && !room->host->Seats().Contains(player) &&
            CountPlayers(*room) < cPlayers)
            return room.get();
    if (!_content) _content = ReadGameContent(std::move(_compiledContent), New<Sim::GlobalContexts::Env>());
    const auto proto = _content->GetOrDefaultByID<Sim::Proto::ProtoZidorRoom>(kind);
    if (!proto) return nullptr;
    Room& room = *_rooms.emplace_back(std::make_unique<Room>());
    room.kind = kind;
    room.opened = _clock.Elapsed();
    room.host = std::make_unique<RoomHost>(_content, _clock);
    room.host->session = Format("{0}-{1}", _clock.UtcNow().Ticks(), _rooms.size());
    room.host->bots = std::max(0, proto->MaxPlayers - cPlayers);
    room.host->botsComeWithin = cOpenFor;
    room.host->botSeed += _opened++;
    room.host->fromMatchmaking = [this, &room](const auto& hello) -> Ref<ZidorSimDTO> {
        const std::lock_guard lock(_mutex);
        const Ticket* ticket = TicketTo(room, hello.ConnectionID);
        if (!ticket || ticket->secret != hello.PlayerSessionID || room.paid.Contains(hello.ConnectionID)) return {};
        return Serialization::SerializationUtil::DeserializeFromBase64<Ref<ZidorSimDTO>>(
            ticket->round, room.host->Builder().CreateMessageCache(), false);
    };
    room.host->nameOf = [this](const Sim::ZidorSim& player) {
        const std::lock_guard lock(_mutex);
        const Ticket* ticket = _tickets.Find(std::to_string(player.QzID()));
        return ticket ? ticket->name : "";
    };
    return &room;
}

void Rooms::Frame() {
    const TimeSpan now = _clock.Elapsed(), passed = now - std::exchange(_lastFrame, now);
    {
        const std::lock_guard lock(_mutex);
        for (auto& [player, ticket] : _tickets)
            if (Room* const room = ticket.port == 0 ? FindOrOpenRoom(player, ticket.kind) : nullptr)
                ticket.port = room->host->Port();
        _tickets.RemoveWhere([](const auto& entry) { return entry.second.port == 0; }); // there is no such room
    }
    for (const auto& room : _rooms) {
        room->host->Frame(passed);
        room->host->handshakes.clear(); // otherwise, strangers could fill the memory with handshakes
        TryStoreWinnings(*room);
        if (IsWanted(*room)) room->lastWanted = now;
    }
    std::erase_if(_rooms, [&](const auto& room) {
        return !room->hasFailed && (now - room->opened > cKeptFor || now - room->lastWanted > cOpenFor);
    });
}

void Rooms::CloseConnections() const {
    for (const auto& room : _rooms) room->host->CloseConnections();
}

// Stores the winnings of players whose round is over. If that fails, for example because the disk is full, the room
// keeps the winnings and tries again in the next frame.
void Rooms::TryStoreWinnings(Room& room) {
    try {
        StoreWinnings(room);
        room.hasFailed = false;
    } catch (const Exception& failure) {
        if (!std::exchange(room.hasFailed, true))
            QzLogger::LogError("Service", "A room can't store what was won there: {0}", failure.Message());
    }
}

void Rooms::StoreWinnings(Room& room) {
    if (room.host->Room() && !room.host->Room()->IsRoundOver()) room.lastRunning = _clock.Elapsed();
    for (auto& [id, seat] : room.host->Seats()) {
        if (!room.lastSeen.Contains(id)) RoundResults::SaveRefund(_messages, *seat.Copy, room.host->Builder());
        if (room.paid.Contains(id) || !IsOverFor(id, room)) continue;
        for (const auto& [other, rival] : room.host->Seats()) rival.Copy->SetPlayerRankValues();
        RoundResults::Save(_messages, *seat.Copy, room.host->Builder());
        room.paid.Add(id);
        seat.IsPaid = true;
        // Tells the player's game that the round is over. The player may still be connected, because the device is
        // asleep, or because the player has started a session elsewhere.
        if (seat.IsHere() && !room.host->Room()->HasLeft(seat.Copy->QzID()))
            seat.LatestConnection->Connection->Send(Vintrel::Sim::ZidorSim::Connection::Error::SessionEnded);
    }
}

// Returns whether the player is connected. Seat::IsHere sends a packet to find out, so it is called only once per
// second. Calling it in each frame would cost the player 30 MB of mobile data per hour.
bool Rooms::IsHere(const std::string& player, Room& room) const {
    const RoomHost::Seat& seat = room.host->Seats().At(player);
    const TimeSpan now = _clock.Elapsed();
    const TimeSpan* const lastSeen = room.lastSeen.Find(player);
    if (lastSeen && now - *lastSeen < TimeSpan::FromSeconds(1)) return !seat.HasDisconnected();
    const bool isHere = seat.IsHere();
    if (isHere || !lastSeen) room.lastSeen[player] = now;
    return isHere;
}

// Returns whether the round is over for the player. Disconnected players can return within cPatience during the round,
// and within cTimeToReconnect after it. After the round, their games still send the last daubs, and wait up to 15
// seconds for the result. A sleeping phone may stay connected forever, so connected players only have cPatience after
// the round.
bool Rooms::IsOverFor(const std::string& player, Room& room) {
    const RoomHost::Seat& seat = room.host->Seats().At(player);
    const TimeSpan now = _clock.Elapsed();
    const bool isHere = IsHere(player, room);
    if (room.host->Room()->HasLeft(seat.Copy->QzID())) return true;
    const bool isRoundOver = room.host->Room()->IsRoundOver();
    if (isRoundOver && isHere) return now - room.lastRunning > cPatience;
    if (isRoundOver && seat.HasDisconnected()) return true;
    const std::lock_guard lock(_mutex);
    if (!TicketTo(room, player)) return true;
    return isRoundOver ? now - room.lastRunning > cTimeToReconnect : now - room.lastSeen.At(player) > cPatience;
}

} // namespace Brackwen::Client::Testing
