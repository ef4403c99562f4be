#pragma once
// Stickers, and how rare they are. Each sticker has its own resource, whose amount says how many the player has.
//
//     "stickers": {"tower": {"quality": "quality.rare", "resource": "resources.tower", "resource_limit_add": [2, 4]}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"
#include "core/utilities/QzColor.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

// How rare a sticker or powerup is.
class ProtoQuality final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuality>& type);

    int32_t Value = 0; // the rarer, the higher
    Ref<LocalizedString> FriendlyName, FriendlyDescription;
    QzColor Color;
    std::string Gradient_Icon;
    int32_t StickerDonateQuantity = 0; // how many stickers the club can give for one request
};

class ProtoSticker final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSticker>& type);

    int32_t GetResourceLimitAdd(int32_t stars) const;

    ProtoRef<ProtoQuality> Quality;
    std::string DeepLinkURI; // leads to where the sticker can be found
    ProtoRef<Proto::ProtoResource> ProtoResource;
    std::string EmptyIcon, CompleteIcon;

private:
    Array<int32_t> _resourceLimitAddArray; // extra stickers that the player can have, by the adventure point's stars
};

} // namespace Brackwen::Sim::Proto
