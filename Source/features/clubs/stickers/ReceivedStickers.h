#pragma once
// Shows notices when the player's sticker request has received donations, is complete, or has expired. Tapping a notice
// opens the sticker book on the sticker's page.
#include "core/injection/Container.h"
#include "game/clubs/GuildCollectableCommands.h"

namespace Brackwen::Client {

void ShowReceivedStickers(Container& services, const ClaimedGuildCollectableRequestEvent& received);

} // namespace Brackwen::Client
