#include "toolkit/vectors/PlanarShapes.h"

namespace Qz::Core::Math {

PlanarSide QzLine2::GetPlanarSide(const Vector2<float>& point, float tolerance) const {
    const float distance = Distance(point);
    if (distance >= tolerance) return PlanarSide::Front;
    return distance <= -tolerance ? PlanarSide::Back : PlanarSide::Coplanar;
}

Vector2<float> QzLine2::SegmentIntersection(const Vector2<float>& start, const Vector2<float>& end) const {
    const Vector2<float> direction = end - start;
    return start + (Offset - Normal.Dot(start)) / Normal.Dot(direction) * direction;
}

QzLine2::Parts QzLine2::Split(const QzPoly2& polygon, float tolerance) const {
    const auto& vertices = polygon.Vertices;
    QzPoly2 front, back;
    for (size_t i = 0; i < vertices.size(); ++i) {
        const Vector2<float>&current = vertices[i], &next = vertices[(i + 1) % vertices.size()];
        const PlanarSide side = GetPlanarSide(current, tolerance), nextSide = GetPlanarSide(next, tolerance);
        if (side != PlanarSide::Back) front.Vertices.push_back(current);
        if (side != PlanarSide::Front) back.Vertices.push_back(current);
        const bool isCrossing = side != nextSide && side != PlanarSide::Coplanar && nextSide != PlanarSide::Coplanar;
        if (!isCrossing) continue;
        front.Vertices.push_back(SegmentIntersection(current, next));
        back.Vertices.push_back(front.Vertices.back());
    }
    Parts parts;
    if (front.Vertices.size() >= 3) parts.front = std::move(front);
    if (back.Vertices.size() >= 3) parts.back = std::move(back);
    return parts;
}

void QzTri2::PartialBarycentric(const Vector2<float>& point, float& s, float& t, float& twiceSignedArea) const {
    const Vector2<float> v = B - C, w = A - C, q = point - C;
    twiceSignedArea = v.y * w.x - v.x * w.y;
    s = v.y * q.x - v.x * q.y;
    t = w.x * q.y - w.y * q.x;
}

bool QzTri2::Contains(const Vector2<float>& point) const {
    float s, t, area;
    PartialBarycentric(point, s, t, area);
    return area < 0 ? s < 0 && t < 0 && s + t >= area : s > 0 && t > 0 && s + t <= area;
}

void QzTri2::CalculateBarycentric(const Vector2<float>& point, float& s, float& t, float& u) const {
    float area;
    PartialBarycentric(point, s, t, area);
    s /= area;
    t /= area;
    u = 1 - s - t;
}

// Returns the position of the nearest point on an edge that starts at A, from 0 (A) to 1 (the other end). `slope` is
// the dot product of the edge and the vector from the given point to A.
static float NearestOnEdgeFromA(float slope, float squaredLength) {
    if (slope >= 0) return 0;
    return squaredLength <= -slope ? 1 : -slope / squaredLength;
}

// Does the same for the edge between B and C. `numerator` must be positive.
static float NearestOnEdgeBC(float numerator, float denominator) {
    return numerator < denominator ? numerator / denominator : 1;
}

bool QzTri2::ClosestPoint(const Vector2<float>& point, Vector2<float>& closest) const {
    const Vector2<float> toB = B - A, toC = C - A, offset = A - point;
    const float a = toB.LenSquared(), b = toB.Dot(toC), c = toC.LenSquared(), d = toB.Dot(offset), e = toC.Dot(offset);
    const float s = b * e - c * d, t = b * d - a * e, area = a * c - b * b;
    const float squaredLengthBC = a - 2 * b + c;

    float alongB = 0, alongC = 0;
    if (s + t <= area) {
        if (s >= 0 && t >= 0) {
            closest = point;
            return true;
        }
        if (t < 0 && (s >= 0 || d < 0))
            alongB = NearestOnEdgeFromA(d, a);
        else
            alongC = NearestOnEdgeFromA(e, c);
    } else if (s < 0) {
        const float atB = b + d, atC = c + e;
        if (atC > atB) {
            alongB = NearestOnEdgeBC(atC - atB, squaredLengthBC);
            alongC = 1 - alongB;
        } else {
            alongC = atC <= 0 ? 1 : NearestOnEdgeFromA(e, c);
        }
    } else if (t < 0) {
        const float atC = b + e, atB = a + d;
        if (atB > atC) {
            alongC = NearestOnEdgeBC(atB - atC, squaredLengthBC);
            alongB = 1 - alongC;
        } else {
            alongB = atB <= 0 ? 1 : NearestOnEdgeFromA(d, a);
        }
    } else {
        const float numerator = c + e - b - d;
        alongB = numerator <= 0 ? 0 : NearestOnEdgeBC(numerator, squaredLengthBC);
        alongC = 1 - alongB;
    }
    closest = A + alongB * toB + alongC * toC;
    return false;
}

} // namespace Qz::Core::Math
