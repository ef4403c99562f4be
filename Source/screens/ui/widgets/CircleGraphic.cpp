#include "screens/ui/widgets/CircleGraphic.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT_IGNORING(CircleGraphic, Graphic,
                      (arcStart, arcAngle, reverseArc, ring, ringThickness, texture, uvAsRing, ringTiling),
                      "segmentsPerDegree")
QZ_COMPONENT(CircleGraphicArcFollow, Component, circleGraphic)

static constexpr float cRadians = 0.0174532925f; // radians per degree

void CircleGraphic::Draw(Painter& painter) {
    const float arc = std::min(arcAngle, 360.0f);
    if (arc <= 0) return;
    const Rect area = Owner().Area;
    const Vec2 center = area.Center();
    const float radius = std::min(area.size.x, area.size.y) / 2;
    const Color color = Shade(_color), clear{color.r, color.g, color.b, 0};
    const Quad quad{.area = {center - Vec2{radius, radius}, Vec2{radius, radius} * 2},
                    .radius = radius,
                    .border = ring ? std::min(ringThickness, radius) : 0,
                    .top = ring ? clear : color,
                    .bottom = ring ? clear : color,
                    .edge = color,
                    .alpha = painter.alpha};
    if (!texture.empty()) {
        if (const auto picture = painter.screen.Files.TryPicture(texture)) DrawPicture(painter, *picture, quad, arc);
        return; // if the picture is missing, nothing is drawn
    }
    if (arc == 360) return painter.batch->Add(Owner().ToClip, quad);

    // Clips the disc to a fan of triangles around the centre. The fan reaches beyond the rim.
    constexpr float cStep = 30;
    const int steps = static_cast<int>(std::ceil(arc / cStep));
    const float reach = (radius + 2) / std::cos(cStep / 2 * cRadians);
    std::vector<Vec2> corners{center};
    for (int i = 0; i <= steps; ++i) {
        const float sweep = arc * static_cast<float>(i) / static_cast<float>(steps);
        const float angle = (arcStart + (reverseArc ? -sweep : sweep)) * cRadians;
        corners.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * reach);
    }
    painter.batch->Add(Owner().ToClip, quad, corners);
}

// Draws the picture in pieces so narrow that their straight edges look round.
void CircleGraphic::DrawPicture(Painter& painter, const Picture& picture, Quad quad, float arc) const {
    constexpr float cStep = 4, cMaxTiles = 500;
    const Vec2 center = quad.area.Center();
    const float radius = quad.radius, hole = ring ? radius - quad.border : 0;
    const float tile = 360 / std::clamp(ringTiling, 1 / cMaxTiles, cMaxTiles); // in degrees
    const Vec2 drawnSize = uvAsRing ? Vec2{tile * cRadians * radius, radius - hole} : quad.area.size;
    const float enlargement = std::max(drawnSize.x / picture.Size().x, drawnSize.y / picture.Size().y);
    quad.kind = Quad::Picture;
    quad.top = quad.bottom = quad.edge;
    quad.source =
        picture.PlaceOn(painter.batch->GetAtlas(), enlargement * PixelsPerUnit(Owner().ToClip, painter.screen.Size));
    const Rect whole = quad.source.source;
    const float rim = uvAsRing ? radius : radius + 1; // + 1 leaves space for the soft edge of the disc
    const float start = reverseArc ? arcStart - arc : arcStart;
    for (float from = start, to = start; from < start + arc; from = to) {
        const float first = std::floor(from / tile + 1e-3f) * tile; // start of the current copy of the picture
        to = std::min({from + cStep, first + tile, start + arc});
        // In a piece's own coordinates its middle is at the top, and the next piece is on the right.
        const float middle = (from + to) / 2 * cRadians, half = (to - from) / 2 * cRadians;
        const Vec2 up{std::cos(middle), std::sin(middle)}, right{-up.y, up.x}, corner{std::sin(half), std::cos(half)};
        std::array corners{Vec2{-corner.x, corner.y} * hole, Vec2{-corner.x, corner.y} * rim, corner * rim,
                           corner * hole};
        if (!uvAsRing) {
            for (Vec2& each : corners) each = center + right * each.x + up * each.y;
            painter.batch->Add(Owner().ToClip, quad, corners);
            continue;
        }
        quad.radius = 0;
        quad.area = {{-corner.x * rim, corner.y * hole}, {2 * corner.x * rim, corner.y * (rim - hole)}};
        quad.source.source = {whole.min + Vec2{std::max(0.0f, from - first) / tile * whole.size.x, 0},
                              {(to - from) / tile * whole.size.x, whole.size.y}};
        const Matrix placed{{right.x, right.y, 0, 0}, {up.x, up.y, 0, 0}, {0, 0, 1, 0}, {center.x, center.y, 0, 1}};
        painter.batch->Add(Owner().ToClip * placed, quad, corners);
    }
}

void CircleGraphicArcFollow::LateUpdate() {
    if (circleGraphic) Owner().Place.turn = {0, 0, circleGraphic->ArcEnd()};
}

} // namespace Brackwen::Client
