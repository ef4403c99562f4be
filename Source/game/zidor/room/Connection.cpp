#include "game/zidor/room/Connection.h"

#include "game/zidor/room/ConnectionState.h"
#include "game/zidor/round/ZidorSim.h"

namespace Vintrel::Sim::ZidorSim {

#define CONNECTION_MESSAGE(TYPE, ...)                                                                                  \
    void Connection::TYPE::Describe(DescriptionOf<TYPE>& type) {                                                       \
        using Self = TYPE;                                                                                             \
        type.Inside<Connection>().Mark(Serialization::SerializedType());                                               \
        type.Constructor<>();                                                                                          \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
CONNECTION_MESSAGE(Handshake, ConnectionID, PlayerSessionID, SimDTO, ReconnectAttempt)
CONNECTION_MESSAGE(TimeCoordinationRequest, RequestTime)
CONNECTION_MESSAGE(TimeCoordinationResponse, RequestTime, Now)

void Describe(DescriptionOf<Connection::Error>& type) {
    using Self = Connection::Error;
    type.Inside<Connection>();
    QZ_ENUMERATORS(RemoteDisconnect, InvalidDataType, InvalidSimCommandType, InvalidConnectionID, MissingGameState,
                   MissingHandshake, TooManyHandshakes, OutOfSync, ServerShutDown, SessionEnded)
}
void Describe(DescriptionOf<Connection::DisconnectType>& type) {
    using Self = Connection::DisconnectType;
    type.Inside<Connection>();
    QZ_ENUMERATORS(Local, Remote)
}

void Connection::EndConnection() {
    Send(Error::RemoteDisconnect);
    Disconnect();
    Stop();
    if (const Ref<ConnectionState> state = State().Lock()) state->HandleDisconnect(*this, DisconnectType::Local);
}

} // namespace Vintrel::Sim::ZidorSim
