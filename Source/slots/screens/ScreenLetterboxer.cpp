#include "slots/screens/ScreenLetterboxer.h"

#include "engine/templates/IgnoredKeys.h"
#include "slots/game/SlotGame.h"

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(ScreenLetterboxer, Component, (), "letterboxCamera", "topBar", "bottomBar", "leftBar", "rightBar")

void ScreenLetterboxer::LateUpdate() {
    static constexpr float cLongest = 2.3f, cShortest = 4 / 3.0f; // aspect ratios: long side / short side
    const Vec2 available = Owner().Parent()->Area.size;
    if (available.x <= 0 || available.y <= 0) return;
    const bool isPortrait = SlotGame::Of(*this).Host->ScreenOrientation() == ScreenOrientation::Portrait;
    const float length = isPortrait ? available.y : available.x, width = isPortrait ? available.x : available.y;
    const float shownLength = std::min(length, width * cLongest), shownWidth = std::min(width, length / cShortest);
    Placement& place = Owner().Place;
    place.anchorMin = place.anchorMax = place.pivot = {0.5f, 0.5f};
    place.position = {};
    place.size = isPortrait ? Vec2{shownWidth, shownLength} : Vec2{shownLength, shownWidth};
}

} // namespace ZodaDerira2
