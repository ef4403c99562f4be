#include "features/stickers/PostGameStickerBookPanel.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature StickersFeature() { return {.Components = {&TypeOf<PostGameStickerBookPanel>()}}; }

} // namespace Brackwen::Client
