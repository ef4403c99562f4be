#pragma once
// The position and size of a part of the tutorial's overlay, relative to a target.
//
//     "highlight_rect": {"target": "play_button", "scale": 1.2, "x_offset": {"left": {"pixel_offset": -10}}}
#include "content/Names.h"
#include "content/ProtoObject.h"
#include "core/numbers/FixedPointNumber.h"
#include "core/utilities/QzColor.h"

#include <optional>

namespace Brackwen::Sim::Proto::FTUE {

class RectOffset : public ProtoComponent {
public:
    static void Describe(DescriptionOf<RectOffset>& type);

    std::optional<FixedPointNumber> Scale, ScaleToEdge;
    std::optional<int32_t> PixelOffset;
};

class RectXOffset final : public RectOffset {
public:
    static void Describe(DescriptionOf<RectXOffset>& type);
    Ref<RectOffset> Left, Right;
};
class RectYOffset final : public RectOffset {
public:
    static void Describe(DescriptionOf<RectYOffset>& type);
    Ref<RectOffset> Top, Bottom;
};

class RectInfo : public RectOffset {
public:
    static void Describe(DescriptionOf<RectInfo>& type);

    std::string Target; // the target's name in the tutorial
    bool Hidden = false;
    bool UseRenderRect = false;
    Ref<RectXOffset> XOffset;
    Ref<RectYOffset> YOffset;
};

// The arrow that points at the object that the player should tap.
class InteractArrowInfo final : public RectInfo {
public:
    static void Describe(DescriptionOf<InteractArrowInfo>& type);

    FixedPointNumber Angle, Offset, PositionXOffset, PositionYOffset;
    QzColor Color = QzColor::white;
    bool Flip = false, IsRectangle = false;
};

} // namespace Brackwen::Sim::Proto::FTUE
