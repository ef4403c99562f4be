#include "game/zidor/content/RoomCosmetics.h"

#include "game/adventures/ProtoAdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

// Stored under a namespace of their own.
static constexpr const char* cNamespace = "Source.BrackwenSim.Proto";

CONTENT(ProtoColor32, Category("colors").Namespace(cNamespace), KEY(R, "r"), KEY(G, "g"), KEY(B, "b"), KEY(A, "a"))

void ProtoZidorPlayerProfile::Describe(DescriptionOf<ProtoZidorPlayerProfile>& type) { type.Namespace(cNamespace); }

CONTENT(ProtoRoomMiniCard, Category("room_mini_card"), KEY(ItemMaskBg, "item_mask_bg"),
        KEY(CirclePart01, "circle_part_01"), KEY(CirclePart02, "circle_part_02"), KEY(CirclePart03, "circle_part_03"),
        KEY(CirclePart04, "circle_part_04"), KEY(CircleFull, "circle_full"), KEY(RectangleBg, "rectangle_bg"),
        KEY(RectangleMiddleVertical, "rectangle_middle_vertical"),
        KEY(RectangleMiddleHorizontal, "rectangle_middle_horizontal"), KEY(RectangleTop, "rectangle_top"),
        KEY(RectangleBottom, "rectangle_bottom"), KEY(RectangleLeft, "rectangle_left"),
        KEY(RectangleRight, "rectangle_right"), KEY(Center, "center"), KEY(LeftCenter, "left_center"),
        KEY(RightCenter, "right_center"), KEY(UnrevealedColor, "unrevealed_color"),
        KEY(RevealedPartColor, "revealed_part_color"), KEY(RevealedFullColor, "reveal_full_color"),
        KEY(ZidorImage, "zidor_image"))

CONTENT(ProtoRoomCardProgress, Category("room_card_progress"), KEY(NumberCountingBg, "number_counting_bg"),
        KEY(FullNumberCountingBg, "full_number_counting_bg"), KEY(NumberCountingColor, "number_counting_hex"),
        KEY(FullNumberCountingColor, "full_number_counting_hex"))

COMPONENT(EventRoom, KEY(AdventurePoint, "adventure_point"), KEY(Room, "room"))

} // namespace Brackwen::Sim::Proto
