#pragma once
// How a round of bingo ended for a player.
#include "content/Names.h"
#include "content/ProtoRef.h"
#include "core/numbers/FixedPointNumber.h"

namespace Brackwen::Sim {

struct EndOfGameRoomData {
    std::string SessionID; // of the round
    static void Describe(DescriptionOf<EndOfGameRoomData>& type);
};

class EndOfGameMessage final : public Object {
public:
    static void Describe(DescriptionOf<EndOfGameMessage>& type);

    EndOfGameRoomData RoomData;
    bool ReceivedQuadPowerballBonus = false;
    FixedPointNumber QuadPowerballBonusAmount;
};

} // namespace Brackwen::Sim
