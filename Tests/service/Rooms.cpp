#include "service/Rooms.h"

#include "core/config/Json.h"
#include "game/zidor/content/ProtoZidorRoom.h"
#include "serialization/SerializationUtil.h"
#include "session/GameContent.h"
#include "session/rounds/RoundResults.h"

namespace Brackwen::Client::Testing {

static constexpr TimeSpan cOpenFor = TimeSpan::FromSeconds(10); // until the round begins
static constexpr TimeSpan cPatience = TimeSpan::FromSeconds(5); // with a player whose line has broken
static constexpr TimeSpan cKeptFor = TimeSpan::FromMinutes(10); // a room, after it was opened

void Rooms::Seek(int64_t player, const JsonValue& attributes) {
    const std::lock_guard lock(_mutex);
    _tickets[std::to_string(player)] = {Json::GetValue<int32_t>(attributes, "room_proto"),
                                        attributes["sim_dto"].As<std::string>()};
}

JsonObject Rooms::StatusOf(int64_t player) {
    const std::lock_guard lock(_mutex);
    const std::string id = std::to_string(player);
    const Ticket* ticket = _tickets.Find(id);
    if (!ticket) return {{"status", "NONE"}};
    if (ticket->port == 0) return {{"status", "SEARCHING"}};
    return {{"status", "COMPLETED"},
            {"connection", JsonObject{{"ip", "127.0.0.1"}, {"port", ticket->port}, {"credentials", id}}}};
}

Rooms::Room& Rooms::Open(int32_t kind) {
    for (const auto& room : _rooms)
        if (room->kind == kind && _clock.Elapsed() - room->opened < cOpenFor) return *room;
    if (!_content)
        _content = ReadGameContent(_files.LoadStreamingAssetBytes(cContentFile), New<Sim::GlobalContexts::Env>());
    Room& room = *_rooms.emplace_back(std::make_unique<Room>());
    room.kind = kind;
    room.opened = _clock.Elapsed();
    room.host = std::make_unique<RoomHost>(_content, _clock);
    room.host->session = Format("{0}-{1}", _clock.UtcNow().Ticks(), _rooms.size());
    room.host->bots = std::max(0, _content->GetByID<Sim::Proto::ProtoZidorRoom>(kind)->MaxPlayers - 2);
    room.host->botsComeWithin = cOpenFor;
    room.host->fromMatchmaking = [this, host = room.host.get()](const auto& hello) {
        const std::lock_guard lock(_mutex);
        return Serialization::SerializationUtil::DeserializeFromBase64<Ref<ZidorSimDTO>>(
            _tickets.At(hello.PlayerSessionID).round, host->Builder().CreateMessageCache(), false);
    };
    return room;
}

void Rooms::Frame() {
    const TimeSpan now = _clock.Elapsed(), passed = now - std::exchange(_lastFrame, now);
    {
        const std::lock_guard lock(_mutex);
        for (auto& [player, ticket] : _tickets)
            if (ticket.port == 0) ticket.port = Open(ticket.kind).host->Port();
    }
    for (const auto& room : _rooms) {
        room->host->Frame(passed);
        Pay(*room);
    }
    std::erase_if(_rooms, [&](const auto& room) { return now - room->opened > cKeptFor; });
}

// Whoever leaves a round that goes on may only have lost his line.
void Rooms::Pay(Room& room) {
    for (const auto& [id, seat] : room.host->Seats()) {
        if (room.paid.Contains(id)) continue;
        if (seat.IsHere()) {
            room.gone.Remove(id);
            continue;
        }
        room.gone.TryAdd(id, _clock.Elapsed());
        if (!room.host->Room()->IsRoundOver() && _clock.Elapsed() - room.gone.At(id) < cPatience) continue;
        RoundResults::Save(_messages, *seat.Copy, room.host->Builder());
        room.paid.Add(id);
    }
}

} // namespace Brackwen::Client::Testing
