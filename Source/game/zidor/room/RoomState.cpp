#include "game/zidor/room/RoomState.h"

#include "game/zidor/content/ProtoZidorPattern.h"
#include "game/zidor/room/ZidorRoomSim.h"

namespace Vintrel::Sim::ZidorSim {

// Describes the record TYPE as if it were nested in the type OUTER.
#define ROOM_RECORD(TYPE, OUTER, ...)                                                                                  \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self = TYPE;                                                                                             \
        type.Inside<OUTER>().Mark(Serialization::SerializedType());                                                    \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
ROOM_RECORD(PlayerInfo, ZidorRoomSim, Name, QzID, CardCount)
ROOM_RECORD(CalledZidorRecord, ZidorRoomSim, QzID, CardIndex)
ROOM_RECORD(RankedPlayer, EndOfGameRoomData, Player, Score)

void StateData::Describe(DescriptionOf<StateData>& type) {
    using Self = StateData;
    type.Inside<ZidorRoomSim>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Players, ActivePlayers, CalledBingos, TotalBingos, CardCount)
}

QZ_SERIALIZED_RECORD(EndOfGameRoomData, RoomProto, SessionID, TopPlayers)

QZ_RECORD(PlayersUpdatedEvent, PlayerCount, PlayerCardCount, RemainingBingos, TotalBingos)
QZ_RECORD(PlayerCalledZidorEvent, QzID, PlayerName, Zidor, CardIndex, Rank, RemainingBingos, TotalBingos)
QZ_RECORD(PlayerCalledJackpotEvent, PlayerData, Pattern, CardIndex, payout)

} // namespace Vintrel::Sim::ZidorSim
