#include "toolkit/vectors/Boxes.h"

namespace Qz::Core::Math {

template<class T> static Vector2<T> Smaller(const Vector2<T>& a, const Vector2<T>& b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y)};
}
template<class T> static Vector2<T> Larger(const Vector2<T>& a, const Vector2<T>& b) {
    return {std::max(a.x, b.x), std::max(a.y, b.y)};
}
template<class T> static bool IsBetween(const Vector2<T>& min, const Vector2<T>& point, const Vector2<T>& max) {
    return min.x <= point.x && point.x <= max.x && min.y <= point.y && point.y <= max.y;
}

using Shorts = Vector2<int16_t>;
using Reals = Vector2<FixedPointNumber>;

Shorts MinMaxAABB::VMin(const Shorts& lhs, const Shorts& rhs) { return Smaller(lhs, rhs); }
Shorts MinMaxAABB::VMax(const Shorts& lhs, const Shorts& rhs) { return Larger(lhs, rhs); }
Shorts MinMaxAABB::Halved(const Shorts& v) { return {static_cast<int16_t>(v.x >> 1), static_cast<int16_t>(v.y >> 1)}; }
Reals MinMaxAABB::ToFVector2(const Shorts& v) { return {FixedPointNumber(v.x), FixedPointNumber(v.y)}; }
Shorts MinMaxAABB::ToVector2Short(const Reals& v) { return {static_cast<int16_t>(v.x), static_cast<int16_t>(v.y)}; }
Shorts MinMaxAABB::ToVector2ShortCeiling(const Reals& v) {
    return ToVector2Short({FixedPointNumber::Ceil(v.x), FixedPointNumber::Ceil(v.y)});
}

void MinMaxAABB::Encapsulate(const Shorts& point) { Encapsulate(MinMaxAABB{point, point}); }
void MinMaxAABB::Encapsulate(const MinMaxAABB& box) {
    Min = VMin(Min, box.Min);
    Max = VMax(Max, box.Max);
}
void MinMaxAABB::Expand(const Shorts& amount) {
    Min = Min - amount;
    Max = Max + amount;
}
bool MinMaxAABB::IsInside(const Shorts& point) const { return IsBetween(Min, point, Max); }

MinMaxAABB MinMaxAABB::FromAABB(const FAABB& box) {
    return {ToVector2Short(box.Min()), ToVector2ShortCeiling(box.Max())};
}
MinMaxAABB MinMaxAABB::Add(const MinMaxAABB& lhs, const MinMaxAABB& rhs) {
    MinMaxAABB both = lhs;
    both.Encapsulate(rhs.Max);
    both.Encapsulate(rhs.Min);
    return both;
}

Reals FAABB::VMin(const Reals& lhs, const Reals& rhs) { return Smaller(lhs, rhs); }
Reals FAABB::VMax(const Reals& lhs, const Reals& rhs) { return Larger(lhs, rhs); }

void FAABB::SetMinMax(const Reals& min, const Reals& max) {
    const Reals extents = (max - min) / FixedPointNumber(2);
    Center = min + extents;
    Extents = extents;
}
void FAABB::Encapsulate(const FAABB& box) {
    const Reals min = box.Min(), max = box.Max();
    Encapsulate(min);
    Encapsulate(max);
}
bool FAABB::IsInside(const Reals& point) const { return IsBetween(Min(), point, Max()); }
bool FAABB::Intersects(const FAABB& box) const {
    const Reals min = Min(), max = Max(), otherMin = box.Min(), otherMax = box.Max();
    return min.x <= otherMax.x && max.x >= otherMin.x && min.y <= otherMax.y && max.y >= otherMin.y;
}
Corners<FixedPointNumber> FAABB::GetVertices() const {
    return {Center - Extents, Center + Reals(Extents.x, -Extents.y), Center + Extents,
            Center + Reals(-Extents.x, Extents.y)};
}

} // namespace Qz::Core::Math
