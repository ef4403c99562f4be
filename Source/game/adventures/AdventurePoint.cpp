#include "game/adventures/AdventurePoint.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Adventures {

void AdventurePoint::Describe(DescriptionOf<AdventurePoint>& type) {
    using Self = AdventurePoint;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, Stars, ActiveZidorRooms)
}

void AdventurePoint::UpdateRoomSeenStates(const ProtoRef<Proto::ProtoZidorRoom>& protoRoom,
                                          bool hasSeenRoomUnlockInterstitial, bool hasSeenRoomSelectRoomUnlock,
                                          bool hasSeenStarUpRoomUnlock, bool hasSeenCardSelectRoom) {
    ZidorRoom& room = *ActiveZidorRooms.At(protoRoom);
    room.HasSeenRoomUnlockInterstitial |= hasSeenRoomUnlockInterstitial;
    room.HasSeenRoomSelectRoomUnlock |= hasSeenRoomSelectRoomUnlock;
    room.HasSeenStarUpRoomUnlock |= hasSeenStarUpRoomUnlock;
    room.HasSeenCardSelectRoom |= hasSeenCardSelectRoom;
}

} // namespace Brackwen::Sim::Adventures
