#pragma once
// The images and colours of rooms and their cards. Also defines EventRoom, a room that a live event adds.
//
//     "colors": {"sky": {"r": 90, "g": 180, "b": 255, "a": 255}}
#include "content/Names.h"
#include "content/ProtoObject.h"

namespace Brackwen::Sim::Proto {

class ProtoAdventurePoint;
class ProtoZidorRoom;

class ProtoColor32 final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoColor32>& type);

    uint8_t R = 0, G = 0, B = 0, A = 0;
};

// The images and colours of the mini card in a single-item room, which shows how much of each item is revealed.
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

// The progress bars below a card in a single-item room.
class ProtoRoomCardProgress final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoRoomCardProgress>& type);

    std::string NumberCountingBg, FullNumberCountingBg;
    std::string NumberCountingColor, FullNumberCountingColor; // such as "#ff8000"
};

// A room that a live event adds to an adventure point.
class EventRoom final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<EventRoom>& type);

    ProtoRef<ProtoAdventurePoint> AdventurePoint;
    ProtoRef<ProtoZidorRoom> Room;
};

class ProtoZidorPlayerProfile final : public Object {
public:
    static void Describe(DescriptionOf<ProtoZidorPlayerProfile>& type);
};

} // namespace Brackwen::Sim::Proto
