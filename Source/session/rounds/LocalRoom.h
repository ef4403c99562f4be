#pragma once
// A room on the player's own phone. Once the player can see the room, the code that displays the round adds the bots:
//
//     if (!sim->HasConnection()) RunOfflineZidorRoom(*sim->RoomSim(), LCGRandom::NewSeed());
//     co_await commands->CheckAndDispatchAsync(New<JoinRoomCmd>());
#include "game/zidor/room/ZidorRoomSim.h"

namespace Brackwen::Client {

// Makes the room control the round, and fills all seats except the player's with bots. Some of the bots have already
// joined, and the others join within ten seconds. The same seed results in the same times.
void RunOfflineZidorRoom(Vintrel::Sim::ZidorSim::ZidorRoomSim& room, int64_t randomSeed);

} // namespace Brackwen::Client
