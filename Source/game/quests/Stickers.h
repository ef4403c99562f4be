#pragma once
// Stickers and their rarity. Each sticker has its own resource that counts how many the player has.
//
//     "stickers": {"tower": {"quality": "quality.rare", "resource": "resources.tower", "resource_limit_add": [2, 4]}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/localization/LocalizedString.h"
#include "core/utilities/QzColor.h"

namespace Brackwen::Sim::Proto {

class ProtoResource;

// The rarity of a sticker or powerup.
class ProtoQuality final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoQuality>& type);

    int32_t Value = 0; // higher for rarer items
    Ref<LocalizedString> FriendlyName, FriendlyDescription;
    QzColor Color;
    std::string Gradient_Icon;
    int32_t StickerDonateQuantity = 0; // maximum number of stickers that the club can donate per request
};

class ProtoSticker final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSticker>& type);

    int32_t GetResourceLimitAdd(int32_t stars) const;

    ProtoRef<ProtoQuality> Quality;
    std::string DeepLinkURI; // link to where the sticker can be found
    ProtoRef<Proto::ProtoResource> ProtoResource;
    std::string EmptyIcon, CompleteIcon;

private:
    Array<int32_t> _resourceLimitAddArray; // added to the sticker limit, indexed by the adventure point's stars
};

} // namespace Brackwen::Sim::Proto
