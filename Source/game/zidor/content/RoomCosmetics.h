#pragma once
// The small card of a single-item room: its images and colours.
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoRoomMiniCard final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoRoomMiniCard>& type);

    std::string ItemMaskBg, CirclePart01, CirclePart02, CirclePart03, CirclePart04, CircleFull;
    std::string RectangleBg, RectangleMiddleVertical, RectangleMiddleHorizontal;
    std::string RectangleTop, RectangleBottom, RectangleLeft, RectangleRight;
    std::string Center, LeftCenter, RightCenter;
    std::string UnrevealedColor, RevealedPartColor, RevealedFullColor;
    std::string ZidorImage;
};

} // namespace Brackwen::Sim::Proto
