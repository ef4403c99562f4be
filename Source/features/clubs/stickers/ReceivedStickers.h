#pragma once
// Tells the player what the club has given them. A tap on the notice opens the sticker book at that sticker.
#include "core/injection/Container.h"
#include "game/clubs/GuildCollectableCommands.h"

namespace Brackwen::Client {

void TellOfReceivedStickers(Container& services, const ClaimedGuildCollectableRequestEvent& received);

} // namespace Brackwen::Client
