#pragma once
// Takes an erased player out of the club. If the player led it, the club gets another leader; without other members it
// ends.
//
//     JsonObject actions{{"remove_sample", JsonArray{profile}}};
//     LeaveClubForEver(sim, actions);                              // adds what the backend has to do
#include "game/MetaSimulation.h"

namespace Brackwen::Server {

void LeaveClubForEver(MetaSimulation& sim, JsonObject& actions);

} // namespace Brackwen::Server
