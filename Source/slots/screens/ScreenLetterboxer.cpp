#include "slots/screens/ScreenLetterboxer.h"

#include "engine/templates/IgnoredKeys.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(ScreenLetterboxer, Component, (), "letterboxCamera", "topBar", "bottomBar", "leftBar", "rightBar")

void ScreenLetterboxer::LateUpdate() {
    static constexpr float cLongest = 2.3f, cShortest = 4 / 3.0f; // the long side divided by the short one
    const Vec2 room = Owner().Parent()->Area.size;
    if (room.x <= 0 || room.y <= 0) return;
    const bool isPortrait = SlotGame::Of(*this).Host->ScreenOrientation() == ScreenOrientation::Portrait;
    const float length = isPortrait ? room.y : room.x, width = isPortrait ? room.x : room.y;
    const float shownLength = std::min(length, width * cLongest), shownWidth = std::min(width, length / cShortest);
    Placement& place = Owner().Place;
    place.anchorMin = place.anchorMax = place.pivot = {0.5f, 0.5f};
    place.position = {};
    place.size = isPortrait ? Vec2{shownWidth, shownLength} : Vec2{shownLength, shownWidth};
}

} // namespace ZodaDerira2
