#pragma once
// Tells the player what his club has given him. A tap on the notice opens the sticker book where the sticker belongs.
#include "core/injection/Container.h"
#include "game/clubs/GuildCollectableCommands.h"

namespace Brackwen::Client {

void TellOfReceivedStickers(Container& services, const ClaimedGuildCollectableRequestEvent& received);

} // namespace Brackwen::Client
