#pragma once
// Finds the positions of objects on the screen, in fractions of the screen's size. (0, 0) is the lower left corner, and
// (1, 1) the upper right corner.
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

// Returns the object's rectangle on the screen. For objects outside a canvas, this is the rectangle of the collider, or
// else of the object's visible parts, as seen by `camera` or else by the first active camera. Empty if there is neither
// a collider nor a visible part.
std::optional<Rect> FindOnScreen(const SceneObject& object, const Camera* camera = nullptr,
                                 bool ignoreCollider = false);

// Moves the sides of `rect` as specified in the content. `screen` is the screen's size in pixels.
Rect Adjust(const FTUE::RectInfo* info, Rect rect, Vec2 screen);

} // namespace Brackwen::Client
