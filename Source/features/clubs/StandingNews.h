#pragma once
// Tells the player what others have decided about him: whether a club lets him in, which rank he has there, and that it
// is no more. A tap on the notice leads to the clubs.
//
//     TellOfStanding(services, event);
#include "features/MetaServices.h"
#include "game/clubs/GuildEvents.h"

namespace Brackwen::Client {

void TellOfStanding(Container& services, const Sim::Meta::Commands::GuildStandingChangedEvent& event);

} // namespace Brackwen::Client
