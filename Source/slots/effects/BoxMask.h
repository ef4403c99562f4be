#pragma once
// Prevents the MeshLineRenderers of its canvas from drawing over its object's rectangle, so that the symbol there stays
// visible.
//
//     {"type": "BoxMask"}
//
//     const std::vector<Rect> hidden = MasksOver(line);                            // in the line's coordinates
//     for (const Polygon& piece : OutsideOf(hidden, {{0, 0}, {9, 0}, {9, 5}, {0, 5}})) …
#include "slots/Names.h"

namespace ZodaDerira2 {

class BoxMask final : public Component {
public:
    static void Describe(DescriptionOf<BoxMask>& type);
};

std::vector<Rect> MasksOver(const SceneObject& object); // the canvas's active masks, in the object's coordinates

using Polygon = std::vector<Vec2>; // convex
// Returns the pieces of the polygon that no mask covers.
std::vector<Polygon> OutsideOf(const std::vector<Rect>& masks, const Polygon& polygon);

} // namespace ZodaDerira2
