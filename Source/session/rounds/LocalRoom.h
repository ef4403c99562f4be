#pragma once
// A room on the player's own phone. Whoever shows the round fills it when the player can see it:
//
//     if (!sim->HasConnection()) RunOfflineZidorRoom(*sim->RoomSim(), LCGRandom::NewTimeBasedSeed());
//     co_await commands->CheckAndDispatchAsync(New<JoinRoomCmd>());
#include "game/zidor/room/ZidorRoomSim.h"

namespace Brackwen::Client {

// Lets the room decide by itself, and gives all seats but one to bots, who come within the next ten seconds, or are
// there already. The same seed lets them come at the same times.
void RunOfflineZidorRoom(Vintrel::Sim::ZidorSim::ZidorRoomSim& room, int64_t randomSeed);

} // namespace Brackwen::Client
