#pragma once
// Shows notices about the stickers that the player has requested from the club. A tap on a notice opens the sticker
// book at its sticker.
#include "core/injection/Container.h"
#include "game/clubs/GuildCollectableCommands.h"

namespace Brackwen::Client {

void TellOfReceivedStickers(Container& services, const ClaimedGuildCollectableRequestEvent& received);

} // namespace Brackwen::Client
