#include "game/zidor/content/RoomCosmetics.h"

#include "game/adventures/ProtoAdventurePoint.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::Proto {

// The namespace under which these classes are stored.
static constexpr const char* cNamespace = "Source.BrackwenSim.Proto";

QZ_CONTENT(ProtoColor32, Category("colors").Namespace(cNamespace), QZ_KEY(R, "r"), QZ_KEY(G, "g"), QZ_KEY(B, "b"),
           QZ_KEY(A, "a"))

void ProtoZidorPlayerProfile::Describe(DescriptionOf<ProtoZidorPlayerProfile>& type) { type.Namespace(cNamespace); }

QZ_CONTENT(ProtoRoomMiniCard, Category("room_mini_card"), QZ_KEY(ItemMaskBg, "item_mask_bg"),
           QZ_KEY(CirclePart01, "circle_part_01"), QZ_KEY(CirclePart02, "circle_part_02"),
           QZ_KEY(CirclePart03, "circle_part_03"), QZ_KEY(CirclePart04, "circle_part_04"),
           QZ_KEY(CircleFull, "circle_full"), QZ_KEY(RectangleBg, "rectangle_bg"),
           QZ_KEY(RectangleMiddleVertical, "rectangle_middle_vertical"),
           QZ_KEY(RectangleMiddleHorizontal, "rectangle_middle_horizontal"), QZ_KEY(RectangleTop, "rectangle_top"),
           QZ_KEY(RectangleBottom, "rectangle_bottom"), QZ_KEY(RectangleLeft, "rectangle_left"),
           QZ_KEY(RectangleRight, "rectangle_right"), QZ_KEY(Center, "center"), QZ_KEY(LeftCenter, "left_center"),
           QZ_KEY(RightCenter, "right_center"), QZ_KEY(UnrevealedColor, "unrevealed_color"),
           QZ_KEY(RevealedPartColor, "revealed_part_color"), QZ_KEY(RevealedFullColor, "reveal_full_color"),
           QZ_KEY(ZidorImage, "zidor_image"))

QZ_CONTENT(ProtoRoomCardProgress, Category("room_card_progress"), QZ_KEY(NumberCountingBg, "number_counting_bg"),
           QZ_KEY(FullNumberCountingBg, "full_number_counting_bg"), QZ_KEY(NumberCountingColor, "number_counting_hex"),
           QZ_KEY(FullNumberCountingColor, "full_number_counting_hex"))

QZ_CONTENT_PART(EventRoom, QZ_KEY(AdventurePoint, "adventure_point"), QZ_KEY(Room, "room"))

} // namespace Brackwen::Sim::Proto
