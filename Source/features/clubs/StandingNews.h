#pragma once
// Tells the player what others have decided: whether a club lets the player in, the player's rank there, or that the
// club was closed. A tap on the notice leads to the clubs.
//
//     TellOfStanding(services, event);
#include "features/MetaServices.h"
#include "game/clubs/GuildEvents.h"

namespace Brackwen::Client {

void TellOfStanding(Container& services, const Sim::Meta::Commands::GuildStandingChangedEvent& event);

} // namespace Brackwen::Client
