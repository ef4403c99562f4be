#include "game/quests/Stickers.h"

#include "content/ProtoDescription.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

CONTENT(ProtoQuality, Category("quality"), KEY(Value, "value"), KEY(FriendlyName, "friendly_name"),
        KEY(FriendlyDescription, "friendly_description"), KEY(Color, "color"), KEY(Gradient_Icon, "gradient_icon"),
        KEY(StickerDonateQuantity, "sticker_donate_quantity"))

CONTENT(ProtoSticker, Category("stickers"),
        KEY(Quality, "quality").Required("Must define a quality proto in `quality` field"),
        KEY(DeepLinkURI, "deep_link_uri"),
        KEY(ProtoResource, "resource").Required("Must define a backing proto resource in `resource` field"),
        KEY(EmptyIcon, "empty_icon"), KEY(CompleteIcon, "complete_icon"),
        KEY(_resourceLimitAddArray, "resource_limit_add"))

int32_t ProtoSticker::GetResourceLimitAdd(int32_t stars) const {
    const auto last = static_cast<int32_t>(_resourceLimitAddArray.size()) - 1;
    return last < 0 ? 0 : _resourceLimitAddArray[static_cast<size_t>(std::min(stars, last))];
}

} // namespace Brackwen::Sim::Proto
