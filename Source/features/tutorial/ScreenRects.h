#pragma once
// Finds where objects are on the screen, in fractions of the screen: from 0, 0 at the lower left to 1, 1 at the upper
// right.
//
//     const Rect door = FindOnScreen(building).value_or(cWholeScreen);
//     overlay->MoveTo({.HighlightRect = Adjust(effect->HighlightRect.Get(), door, screen.Size)});
#include "engine/render/Camera.h"
#include "game/tutorial/OverlayRects.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline constexpr Rect cWholeScreen{{0, 0}, {1, 1}};
inline constexpr Rect cNowhere{{0.5f, 0.5f}, {0, 0}}; // an empty area: nothing can be touched

inline bool operator==(const Rect& a, const Rect& b) { return a.min == b.min && a.size == b.size; }

// Returns the rectangle of an element of a canvas. For an object in the world, returns that of its collider, or else of
// everything that is drawn of the object, as seen by `camera` or else by the first active camera. `asItIsDrawn` ignores
// the collider. Empty if the object has neither.
std::optional<Rect> FindOnScreen(const SceneObject& object, const Camera* camera = nullptr, bool asItIsDrawn = false);

// Moves the sides as the content says. `screen`: in pixels.
Rect Adjust(const FTUE::RectInfo* info, Rect rect, Vec2 screen);

} // namespace Brackwen::Client
