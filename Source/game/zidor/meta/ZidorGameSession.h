#pragma once
// A round of bingo that the player has paid for, and whose awards he hasn't got yet.
//
// Each round has a ticket: the server gives it a number, and its room's host sends that back with the result. No client
// can change it. So a result pays what was won with this round's price and powerups, once, and who never got to play
// has them back.
//
//     round->Ticket = sim->NewTicket();                                        // the player wants to play
//     sim->StartGameSession({.Ticket = ticket, .RoomProto = room}, costs);     // there is a room, and he pays
//     if (sim->EndGameSession(ticket, !hasPlayed)) …                           // its result is there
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
    std::string SessionID; // of the room
    ProtoRef<ProtoZidorRoom> RoomProto;
    ProtoRef<ProtoZidorBetLevel> BetLevel;
    int32_t NumCards = 0;
    bool IsHosted = false; // it is decided there. The player's phone decides rounds that he plays alone
    SimTime CreationDate;
    std::vector<SerializedCost> Costs;
    std::vector<Ref<PowerupsBundle>> Powerups; // that he had rolled for it

    static void Describe(DescriptionOf<ZidorGameSession>& type);
};

// Older games gave no tickets. Their rounds and results find each other by this one, which no new round gets.
int64_t TicketOfOldRound(std::string_view sessionID);

} // namespace Brackwen::Sim::Meta
