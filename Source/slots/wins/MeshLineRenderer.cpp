#include "slots/wins/MeshLineRenderer.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "slots/effects/BoxMask.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT(MeshLineRenderer, Image, controlPoints, lineWidth)
QZ_COMPONENT(SlotsMeshLineRenderer, MeshLineRenderer)

void MeshLineRenderer::CopyStyleFrom(const Image& other) {
    _color = other._color;
    _bottom = other._bottom;
    _edge = other._edge;
    _border = other._border;
    _softness = other._softness;
    _glow = other._glow;
    _gray = other._gray;
    _picture = other._picture;
}

static float Length(Vec2 v) { return std::hypot(v.x, v.y); }

// Returns the tangent of half the angle between two directions of a line. Multiplied by half the line's width, this is
// how far the line's edges extend into the corner. The value is clamped, so a line that turns back gets a blunt end.
static float Miter(Vec2 from, Vec2 to) {
    static constexpr float cSharpest = 4;
    const float cosine = from.x * to.x + from.y * to.y, sine = from.x * to.y - from.y * to.x;
    return std::clamp(sine / std::max(1 + cosine, 1e-3f), -cSharpest, cSharpest);
}

void MeshLineRenderer::Draw(Painter& painter) {
    std::vector<Vec2> points;
    for (const Vec3 control : controlPoints)
        if (const Vec2 point{control.x, control.y}; points.empty() || Length(point - points.back()) > 0)
            points.push_back(point);
    const Ref<Picture> picture = GetPicture();
    if (points.size() < 2 || (!picture && !_picture.empty())) return;

    Quad quad{.border = _border,
              .softness = _softness,
              .top = Shade(_color),
              .bottom = Shade(_bottom.a > 0 ? _bottom : _color),
              .edge = Shade(_edge),
              .alpha = painter.alpha,
              .glow = _glow,
              .gray = _gray,
              .kind = picture ? Quad::Picture : Quad::Box};
    if (picture) {
        const float pixels = PixelsPerUnit(Owner().ToClip, painter.screen.Size);
        quad.source = picture->PlaceOn(painter.batch->GetAtlas(), pixels * lineWidth / picture->Size().y);
        quad.source.source.min.x += quad.source.source.size.x / 2;
        quad.source.source.size.x = 0;
    }
    const auto direction = [&](size_t i) {
        const Vec2 difference = points[i + 1] - points[i];
        return difference * (1 / Length(difference));
    };
    const std::vector<Rect> masks = MasksOver(Owner());
    const float half = lineWidth / 2, reach = half + (picture ? 0 : 1 + _softness);
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vec2 along = direction(i);
        const float length = Length(points[i + 1] - points[i]);
        const float start = i > 0 ? Miter(direction(i - 1), along) * reach : 0;
        const float end = i + 2 < points.size() ? Miter(along, direction(i + 1)) * reach : 0;
        const Matrix placed{
            {along.x, along.y, 0, 0}, {-along.y, along.x, 0, 0}, {0, 0, 1, 0}, {points[i].x, points[i].y, 0, 1}};
        // The quad is longer than its visible part, so that its own ends stay hidden.
        quad.area = {{-8 * reach, -half}, {length + 16 * reach, lineWidth}};
        // The masks cut the quad into pieces, in the coordinate space of the whole line.
        const Matrix unplaced{{along.x, -along.y, 0, 0}, {along.y, along.x, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
        const auto move = [](const Matrix& matrix, Vec2 point) {
            const Vec4 moved = matrix.Place(point);
            return Vec2{moved.x, moved.y};
        };
        Polygon whole;
        for (const Vec2 corner :
             {Vec2{-start, -reach}, Vec2{length + end, -reach}, Vec2{length - end, reach}, Vec2{start, reach}})
            whole.push_back(move(placed, corner));
        for (Polygon& piece : OutsideOf(masks, whole)) {
            for (Vec2& corner : piece) corner = move(unplaced, corner - points[i]);
            painter.batch->Add(Owner().ToClip * placed, quad, piece);
        }
    }
}

} // namespace ZodaDerira2
