#include "screens/ui/widgets/CircleGraphic.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(CircleGraphic, Graphic, arcStart, arcAngle, reverseArc, ring, ringThickness)
QZ_COMPONENT(CircleGraphicArcFollow, Component, circleGraphic)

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
    if (arc == 360) return painter.batch->Add(Owner().ToClip, quad);

    // Only what lies in a fan of triangles about the centre, which reaches beyond the rim.
    constexpr float cStep = 30, cRadians = 0.0174532925f;
    const int steps = static_cast<int>(std::ceil(arc / cStep));
    const float reach = (radius + 2) / std::cos(cStep / 2 * cRadians);
    std::vector<Vec2> corners{center};
    for (int i = 0; i <= steps; ++i) {
        const float way = arc * static_cast<float>(i) / static_cast<float>(steps);
        const float angle = (arcStart + (reverseArc ? -way : way)) * cRadians;
        corners.push_back(center + Vec2{std::cos(angle), std::sin(angle)} * reach);
    }
    painter.batch->Add(Owner().ToClip, quad, corners);
}

void CircleGraphicArcFollow::LateUpdate() {
    if (circleGraphic) Owner().Place.turn = {0, 0, circleGraphic->ArcEnd()};
}

} // namespace Brackwen::Client
