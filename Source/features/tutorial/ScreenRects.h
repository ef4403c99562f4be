#pragma once
// Where something is seen on the screen, as parts of it: from 0, 0 at its lower left to 1, 1.
//
//     const Rect door = FindOnScreen(building).value_or(cWholeScreen);
//     overlay->MoveTo({.HighlightRect = Adjust(effect->HighlightRect.Get(), door, screen.Size)});
#include "engine/render/Camera.h"
#include "game/tutorial/OverlayRects.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline constexpr Rect cWholeScreen{{0, 0}, {1, 1}};
inline constexpr Rect cNowhere{{0.5f, 0.5f}, {0, 0}}; // where nothing may be touched

inline bool operator==(const Rect& a, const Rect& b) { return a.min == b.min && a.size == b.size; }

// An element of a canvas has its rectangle. What stands in the world is seen by a camera, by the first that is active
// if none is named: its collider, or all that is drawn of it. None if it has neither.
std::optional<Rect> FindOnScreen(const SceneObject& object, const Camera* camera = nullptr, bool asItIsDrawn = false);

// Moves the sides as the content says. `screen`: in pixels.
Rect Adjust(const FTUE::RectInfo* info, Rect rect, Vec2 screen);

} // namespace Brackwen::Client
