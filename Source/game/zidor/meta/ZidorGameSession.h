#pragma once
// A round of bingo that the player has begun, and whose awards he hasn't got yet. The end of a round finds its own
// here: so no round pays twice, none is played for nothing, and who never got to play has his bet back.
//
//     sim->AskForGameSession({.RoomProto = room, .BetLevel = betLevel, .NumCards = 2});     // with others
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
    std::string SessionID; // empty until the round is paid
    ProtoRef<ProtoZidorRoom> RoomProto;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t NumCards = 0; // 0 in old documents, which don't say what was paid for
    SimTime CreationDate;
    std::vector<SerializedCost> Costs;

    bool IsUnpaidGameOf(const ZidorGameSession& paid) const {
        return SessionID.empty() && RoomProto == paid.RoomProto && BetLevel == paid.BetLevel &&
               NumCards == paid.NumCards;
    }
    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

} // namespace Brackwen::Sim::Meta
