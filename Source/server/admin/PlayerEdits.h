#pragma once
// Applies to a player what the customer support has filled in on his page (PlayerPage.h).
//
//     ApplyEdits(submittedPage, *_player);                           // the player who is open
//
// Raises for what it can't apply. The state isn't to be stored then, since a part of it may have been changed.
#include "server/PlayerServices.h"

namespace Brackwen::Server {

void ApplyEdits(const JsonValue& submittedPage, const PlayerServices& player);

} // namespace Brackwen::Server
