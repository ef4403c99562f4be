#pragma once
// Notifies the player when a club accepts, refuses or removes the player, changes the player's rank, or is closed.
// Tapping the notice opens the clubs' screen. The search for clubs leaves no room for notices, so there, a message box
// shows the same text.
//
//     ShowStandingNotice(services, event, isSearching);
#include "features/MetaServices.h"
#include "game/clubs/GuildEvents.h"

namespace Brackwen::Client {

void ShowStandingNotice(Container& services, const Sim::Meta::Commands::GuildStandingChangedEvent& event,
                        bool isSearching);

} // namespace Brackwen::Client
