#pragma once
// A player is erased: his club goes on without him, under another leader if he led it, or ends with him.
//
//     JsonObject actions{{"remove_sample", JsonArray{profile}}};
//     LeaveClubForEver(sim, actions);                              // adds what the backend has to do
#include "game/MetaSimulation.h"

namespace Brackwen::Server {

void LeaveClubForEver(MetaSimulation& sim, JsonObject& actions);

} // namespace Brackwen::Server
