#pragma once
// A round of bingo that the player has paid for, but whose awards haven't been paid yet.
//
// Each round has a ticket: a number that the server assigns, and that the room's host returns with the result. Clients
// can't change it. The ticket ensures that each result is paid only once, and that the price and the powerups of the
// right round are refunded if the player never got to play.
//
//     round->Ticket = sim->NewTicket();                                        // the player wants to play
//     sim->StartGameSession({.Ticket = ticket, .RoomProto = room}, costs);     // a room was found, and the player pays
//     if (sim->EndGameSession(ticket, !hasPlayed)) …                           // the result has arrived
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
    std::vector<Ref<PowerupsBundle>> Powerups; // bundles used for this round

    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

// Returns the ticket for a round that began in an older version of the game without tickets. The ticket is computed
// from the session's id, so that the round matches its result. New rounds never get such a ticket.
int64_t TicketOfOldRound(std::string_view sessionID);

} // namespace Brackwen::Sim::Meta
