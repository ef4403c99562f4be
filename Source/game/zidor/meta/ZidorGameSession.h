#pragma once
// A round of bingo that the player has paid for, and whose awards he hasn't got yet. The end of a round finds its own
// here: so no round pays twice, and who never got to play has his bet back.
//
//     sim->StartGameSession(sessionID, room, costs);
//     if (sim->EndGameSession(sessionID, room, refundCosts)) …
#include "game/resources/ResourceAndAmount.h"
#include "simulation/commands/SpendableAndAmount.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorRoom;
}

namespace Brackwen::Sim::Meta {

struct ZidorGameSession {
    std::string SessionID;
    ProtoRef<Proto::ProtoZidorRoom> RoomProto;
    SimTime CreationDate;
    std::vector<SerializedCost> Costs;

    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

} // namespace Brackwen::Sim::Meta
