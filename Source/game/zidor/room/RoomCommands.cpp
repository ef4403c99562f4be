#include "game/zidor/room/RoomCommands.h"

#include "game/zidor/room/ZidorRoomSim.h"

namespace Vintrel::Sim::ZidorSim::RoomCommands {

#define ROOM_COMMAND(TYPE, ...)                                                                                        \
    void TYPE::Describe(DescriptionOf<TYPE>& type) {                                                                   \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        if constexpr (!std::is_same_v<TYPE, Command>) type.Base<Command>();                                            \
        type.Inside<ZidorRoomSim>().Mark(Serialization::SerializedType());                                             \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
ROOM_COMMAND(Command, CommandTime, HandledTime, QzID, RemainingBingos)
ROOM_COMMAND(Join, CardCount, PlayerName)
ROOM_COMMAND(Leave)
ROOM_COMMAND(CallZidor, CardIndex, Zidor)
ROOM_COMMAND(CallJackpot, CardIndex, Zidor)
ROOM_COMMAND(Refresh, StateData)

} // namespace Vintrel::Sim::ZidorSim::RoomCommands
