#pragma once
// Applies the edits that customer support has made on a player's page (PlayerPage.h).
//
//     ApplyEdits(submittedPage, *_player);                           // the player whose state is open
//
// Throws if an edit can't be applied. In that case, don't store the state, because it may have been partly changed.
#include "server/PlayerServices.h"

namespace Brackwen::Server {

void ApplyEdits(const JsonValue& submittedPage, const PlayerServices& player);

} // namespace Brackwen::Server
