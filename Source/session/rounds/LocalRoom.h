#pragma once
// A room on the player's own phone. The code that shows the round fills it when the player can see it:
//
//     if (!sim->HasConnection()) RunOfflineZidorRoom(*sim->RoomSim(), LCGRandom::NewSeed());
//     co_await commands->CheckAndDispatchAsync(New<JoinRoomCmd>());
#include "game/zidor/room/ZidorRoomSim.h"

namespace Brackwen::Client {

// Puts the room in charge of the round, and gives all seats but one to bots, which join within the next ten seconds, or
// have joined already. With the same seed they join at the same times.
void RunOfflineZidorRoom(Vintrel::Sim::ZidorSim::ZidorRoomSim& room, int64_t randomSeed);

} // namespace Brackwen::Client
