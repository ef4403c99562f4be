#pragma once
// Notifies the player of others' decisions: a club accepts, refuses or removes the player, changes the player's rank,
// or is closed. A tap on the notice leads to the clubs.
//
//     TellOfStanding(services, event);
#include "features/MetaServices.h"
#include "game/clubs/GuildEvents.h"

namespace Brackwen::Client {

void TellOfStanding(Container& services, const Sim::Meta::Commands::GuildStandingChangedEvent& event);

} // namespace Brackwen::Client
