#include "game/zidor/EndOfGameMessage.h"

#include "serialization/Markup.h"

namespace Brackwen::Sim {

QZ_SERIALIZED_RECORD(EndOfGameRoomData, SessionID)

void EndOfGameMessage::Describe(DescriptionOf<EndOfGameMessage>& type) {
    using Self = EndOfGameMessage;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, RoomData, ReceivedQuadPowerballBonus, QuadPowerballBonusAmount)
}

} // namespace Brackwen::Sim
