#pragma once
// Removes an erased player from the club. If the player was the leader, another member becomes the leader. If there are
// no other members, the club is disbanded.
//
//     JsonObject actions{{"remove_sample", JsonArray{profile}}};
//     RemoveErasedPlayerFromClub(sim, actions);                    // adds the tasks for the backend
#include "game/MetaSimulation.h"

namespace Brackwen::Server {

void RemoveErasedPlayerFromClub(MetaSimulation& sim, JsonObject& actions);

} // namespace Brackwen::Server
