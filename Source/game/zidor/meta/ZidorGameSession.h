#pragma once
// A round of bingo that the player has paid for, and whose awards he hasn't got yet. The end of a round finds its own
// here: so no round pays twice, and who never got to play has his bet back.
//
//     sim->StartGameSession({.SessionID = sessionID, .RoomProto = room, .BetLevel = betLevel, .NumCards = 2}, costs);
//     const bool isPaid = sim->HasPaidFor(sessionID, betLevel, 2);
//     if (sim->EndGameSession(sessionID, room, !isPaid)) …
#include "game/resources/ResourceAndAmount.h"
#include "simulation/commands/SpendableAndAmount.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

struct ZidorGameSession {
    std::string SessionID;
    ProtoRef<ProtoZidorRoom> RoomProto;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t NumCards = 0; // 0 in old documents, which don't say what was paid for
    SimTime CreationDate;
    std::vector<SerializedCost> Costs;

    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

} // namespace Brackwen::Sim::Meta
