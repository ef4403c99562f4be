#include "game/quests/Stickers.h"

#include "content/ProtoDescription.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Sim::Proto {

QZ_CONTENT(ProtoQuality, Category("quality"), QZ_KEY(Value, "value"),
           QZ_KEY(FriendlyName, "friendly_name").Required("All proto defined qualities must have a friendly_name"),
           QZ_KEY(FriendlyDescription, "friendly_description")
               .Required("All proto defined qualities must have a friendly_description"),
           QZ_KEY(Color, "color"), QZ_KEY(Gradient_Icon, "gradient_icon"),
           QZ_KEY(StickerDonateQuantity, "sticker_donate_quantity"))

QZ_CONTENT(ProtoSticker, Category("stickers"),
           QZ_KEY(ProtoResource, "resource").Required("Must define a backing proto resource in `resource` field"),
           QZ_KEY(Quality, "quality").Required("Must define a quality proto in `quality` field"),
           QZ_KEY(DeepLinkURI, "deep_link_uri"), QZ_KEY(EmptyIcon, "empty_icon"), QZ_KEY(CompleteIcon, "complete_icon"),
           QZ_KEY(_resourceLimitAddArray, "resource_limit_add"))

int32_t ProtoSticker::GetResourceLimitAdd(int32_t stars) const {
    const auto last = static_cast<int32_t>(_resourceLimitAddArray.size()) - 1;
    return last < 0 ? 0 : _resourceLimitAddArray[static_cast<size_t>(std::min(stars, last))];
}

} // namespace Brackwen::Sim::Proto
