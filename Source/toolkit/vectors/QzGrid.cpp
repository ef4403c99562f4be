#include "toolkit/vectors/QzGrid.h"

#include "core/numbers/QzMath.h"

namespace Qz::Core::Math {

static constexpr float cRadiansPerDegree = static_cast<float>(QzMath::Deg2Rad);

static Vector3<FixedPointNumber> AxisAt(float radians) {
    const double angle = radians;
    return {FixedPointNumber(std::cos(angle)), FixedPointNumber(), FixedPointNumber(std::sin(angle))};
}

static FixedPointNumber MiddleOf(int32_t cell) { return FixedPointNumber(static_cast<float>(cell) + 0.5f); }

Vector3<FixedPointNumber> QzGrid::GetXAxis() const { return AxisAt(_rotation * -cRadiansPerDegree); }
Vector3<FixedPointNumber> QzGrid::GetYAxis() const { return AxisAt((90 - _rotation) * cRadiansPerDegree); }

Vector3<FixedPointNumber> QzGrid::CellToWorld(int32_t x, int32_t y) const {
    const auto alongX = GetXAxis() * MiddleOf(x) * _cellSize.x;
    const auto alongY = GetYAxis() * MiddleOf(y) * _cellSize.y;
    return _corner + alongX + alongY;
}

Vector2<int32_t> QzGrid::WorldToCell(const Vector3<FixedPointNumber>& point) const {
    const auto offset = point - _corner;
    const FixedPointNumber alongX = offset.Dot(GetXAxis()), alongY = offset.Dot(GetYAxis());
    return {(alongX / _cellSize.x).ToInt(), (alongY / _cellSize.y).ToInt()};
}

} // namespace Qz::Core::Math
