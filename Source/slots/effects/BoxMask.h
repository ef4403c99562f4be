#pragma once
// Keeps lines out of the rectangle of its object, so that the symbol under them stays visible.
//
//     {"type": "BoxMask"}
//
//     const std::vector<Rect> hidden = MasksOver(line);                            // in the line's own space
//     for (const Polygon& piece : OutsideOf(hidden, {{0, 0}, {9, 0}, {9, 5}, {0, 5}})) …
#include "slots/Names.h"

namespace ZodaDerira2 {

class BoxMask final : public Component {
public:
    static void Describe(DescriptionOf<BoxMask>& type);
};

std::vector<Rect> MasksOver(const SceneObject& object); // all that are active on its canvas

using Polygon = std::vector<Vec2>; // convex
std::vector<Polygon> OutsideOf(const std::vector<Rect>& masks, const Polygon& polygon);

} // namespace ZodaDerira2
