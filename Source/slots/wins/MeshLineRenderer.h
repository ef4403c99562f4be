#pragma once
// A line of constant width with sharp corners. It is drawn like an Image: with one or two colours, an edge and a glow,
// or with the middle of a picture.
//
//     auto& line = object.Add<MeshLineRenderer>();
//     line.controlPoints = {{0, 0}, {100, 0}, {200, 100}};         // relative to the object's pivot
//     line._color = gold, line._glow = 1;
#include "engine/ui/Image.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class MeshLineRenderer : public Image {
public:
    static void Describe(DescriptionOf<MeshLineRenderer>& type);
    void Draw(Painter& painter) override;
    void CopyStyleFrom(const Image& other);

    std::vector<Vec3> controlPoints; // z is ignored: the line has the depth of its object
    float lineWidth = 3;
};

// The same component under another name, which art may use.
class SlotsMeshLineRenderer final : public MeshLineRenderer {
public:
    static void Describe(DescriptionOf<SlotsMeshLineRenderer>& type);
};

} // namespace ZodaDerira2
