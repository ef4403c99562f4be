#include "slots/effects/FillLineRenderer.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/LineRendererPath.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_ENUMERATION(FillLineRenderer::FillDirection, Left, Right, Up, Down, Clockwise, CounterClockwise)
QZ_COMPONENT(FillLineRenderer, Component, _fillAmount, _direction, _maxLength, _radius, _startAngle, _points)

void FillLineRenderer::FieldsChanged() {
    Component::FieldsChanged();
    Build();
}

Vec3 FillLineRenderer::At(float share) const {
    const float length = _maxLength * share;
    switch (_direction) {
    case FillDirection::Left: return {-length, 0, 0};
    case FillDirection::Right: return {length, 0, 0};
    case FillDirection::Up: return {0, length, 0};
    case FillDirection::Down: return {0, -length, 0};
    case FillDirection::Clockwise:
    case FillDirection::CounterClockwise: break;
    }
    const float degrees = _startAngle + (_direction == FillDirection::Clockwise ? length : -length);
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {_radius * std::sin(angle), _radius * std::cos(angle), 0};
}

void FillLineRenderer::Build() {
    auto* line = Owner().Get<LineRendererPath>();
    if (!line) return;
    const int32_t pieces = std::clamp(_points, 1, 1000);
    line->points.clear();
    for (int32_t i = 0; i <= pieces; ++i)
        line->points.push_back(At(_fillAmount * static_cast<float>(i) / static_cast<float>(pieces)));
}

} // namespace ZodaDerira2
