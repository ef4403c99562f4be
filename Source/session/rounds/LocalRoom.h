#pragma once
// A room on the player's own phone. Once the player can see the room, the code that shows the round fills it with bots:
//
//     if (!sim->HasConnection()) RunOfflineZidorRoom(*sim->RoomSim(), LCGRandom::NewSeed());
//     co_await commands->CheckAndDispatchAsync(New<JoinRoomCmd>());
#include "game/zidor/room/ZidorRoomSim.h"

namespace Brackwen::Client {

// Puts the room in charge of the round, and gives all seats except the player's to bots. Some bots have joined already,
// the others join within ten seconds. The same seed gives the same times.
void RunOfflineZidorRoom(Vintrel::Sim::ZidorSim::ZidorRoomSim& room, int64_t randomSeed);

} // namespace Brackwen::Client
