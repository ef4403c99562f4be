#include "slots/effects/FillLineRenderer.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/LineRendererPath.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_ENUMERATION(FillLineRenderer::FillDirection, Left, Right, Up, Down, Clockwise, CounterClockwise)

// Describes a property that rebuilds the line when it is set, unless `cRebuilds` is false.
template<auto cField, bool cRebuilds = true> static void DescribeProperty(TypeDescription& type, const char* name) {
    using Trait = std::remove_reference_t<decltype(std::declval<FillLineRenderer&>().*cField)>;
    type.Property(
        name, [](const Ref<FillLineRenderer>& self) { return (*self).*cField; },
        [](const Ref<FillLineRenderer>& self, Trait value) {
            (*self).*cField = value;
            if (cRebuilds) self->Build();
        });
}
// Describes a property of the object's LineRendererPath, if there is one.
template<auto cField> static void DescribeLineProperty(TypeDescription& type, const char* name) {
    using Trait = std::remove_reference_t<decltype(std::declval<LineRendererPath&>().*cField)>;
    type.Property(
        name,
        [](const Ref<FillLineRenderer>& self) {
            const auto* line = self->Owner().Get<LineRendererPath>();
            return line ? line->*cField : Trait();
        },
        [](const Ref<FillLineRenderer>& self, Trait value) {
            if (auto* line = self->Owner().Get<LineRendererPath>()) line->*cField = value;
        });
}

void FillLineRenderer::Describe(DescriptionOf<FillLineRenderer>& type) {
    using Self = FillLineRenderer;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, _fillAmount, _direction, _maxLength, _radius, _startAngle, _points)
    type.Mark(IgnoredKeys{{"_lineRenderer"}});
    type.Method("Build", &Self::Build);
    DescribeProperty<&Self::_fillAmount>(type, "FillAmount");
    DescribeProperty<&Self::_direction>(type, "Direction");
    DescribeProperty<&Self::_maxLength>(type, "MaxLength");
    DescribeProperty<&Self::_radius>(type, "Radius");
    DescribeProperty<&Self::_startAngle>(type, "StartAngle");
    DescribeProperty<&Self::_points, false>(type, "Points");
    DescribeLineProperty<&LineRendererPath::_color>(type, "color");
    DescribeLineProperty<&LineRendererPath::width>(type, "Width");
}

void FillLineRenderer::FieldsChanged() {
    Component::FieldsChanged();
    Build();
}

Vec3 FillLineRenderer::PointAt(float share) const {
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
    if (!line || _points < 0) return;
    const int32_t pieces = std::clamp(_points, 1, 1000);
    line->points.clear();
    for (int32_t i = 0; i <= pieces; ++i)
        line->points.push_back(PointAt(_fillAmount * static_cast<float>(i) / static_cast<float>(pieces)));
}

} // namespace ZodaDerira2
