#pragma once
// A round of bingo that the player has paid for, and whose awards are still to come.
//
// Each round has a ticket: a number that the server assigns, and that the room's host sends back with the result. No
// client can change it. So a result pays only once, for this round's price and powerups, and a player who never got to
// play gets them back.
//
//     round->Ticket = sim->NewTicket();                                        // the player wants to play
//     sim->StartGameSession({.Ticket = ticket, .RoomProto = room}, costs);     // there is a room, and the player pays
//     if (sim->EndGameSession(ticket, !hasPlayed)) …                           // its result has arrived
#include "game/resources/ResourceAndAmount.h"
#include "simulation/commands/SpendableAndAmount.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::Proto {
class ProtoZidorBetLevel;
class ProtoZidorRoom;
} // namespace Brackwen::Sim::Proto

namespace Brackwen::Sim::Meta {

class PowerupsBundle;

struct ZidorGameSession {
    int64_t Ticket = 0;
    std::string SessionID; // identifies the room
    ProtoRef<ProtoZidorRoom> RoomProto;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t NumCards = 0;
    bool IsHosted = false; // false if the player plays alone, on the phone
    SimTime CreationDate;
    std::vector<SerializedCost> Costs;
    std::vector<Ref<PowerupsBundle>> Powerups; // rolled for this round

    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

// Returns a ticket for a round that began in an older version of the game, which had no tickets, to match it with its
// result. New rounds never get such a ticket.
int64_t TicketOfOldRound(std::string_view sessionID);

} // namespace Brackwen::Sim::Meta
