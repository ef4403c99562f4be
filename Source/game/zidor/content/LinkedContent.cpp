#include "game/zidor/content/LinkedContent.h"

#include "content/ProtoDescription.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoAdventurePoint, Category("adventure_points"))
CONTENT(ProtoBotSettings, Category("bot_settings"))
CONTENT(ProtoScheduledEvent, Category("scheduled_events"))
CONTENT(ProtoStickerCollection, Category("sticker_collections"))

} // namespace Brackwen::Sim::Proto
