#pragma once
// Lines, polygons and triangles in the plane, with y pointing up.
//
//     QzLine2 edge(point, normal);
//     auto [front, back] = edge.Split(polygon);          // either may be empty
//     Vector2<float> nearest;
//     if (!QzTri2{a, b, c}.ClosestPoint(p, nearest)) …   // `p` is outside the triangle
#include "core/vectors/Vector2.h"

#include <optional>
#include <span>

namespace Qz::Core::Math {

enum class PlanarSide : int32_t { Coplanar = 0, Front = 1, Back = 2, Spanning = 3 };

struct QzPoly2 {
    std::vector<Vector2<float>> Vertices; // in order; the last vertex is connected to the first

    void AddVertices(std::span<const Vector2<float>> vertices) {
        Vertices.insert(Vertices.end(), vertices.begin(), vertices.end());
    }
};

// A line: all points whose dot product with `Normal` equals `Offset`. Distances are multiplied by the normal's length.
struct QzLine2 {
    Vector2<float> Normal;
    float Offset = 0;

    QzLine2() = default;
    QzLine2(const Vector2<float>& point, const Vector2<float>& normal) : Normal(normal), Offset(point.Dot(normal)) {}
    QzLine2(const Vector2<float>& normal, float distance) : Normal(normal), Offset(distance) {}

    Vector2<float> Point() const { return Offset * Normal; } // the point nearest the origin, if the normal has length 1
    float Distance(const Vector2<float>& point) const { return Normal.Dot(point) - Offset; } // positive in front
    PlanarSide GetPlanarSide(const Vector2<float>& point, float tolerance) const;
    // Returns the intersection of this line with the line through `start` and `end`. The intersection may be outside
    // the segment between these points.
    Vector2<float> SegmentIntersection(const Vector2<float>& start, const Vector2<float>& end) const;

    struct Parts {
        std::optional<QzPoly2> front, back; // a part with fewer than three vertices is omitted
    };
    Parts Split(const QzPoly2& polygon, float tolerance = 0) const;
};

struct QzTri2 {
    Vector2<float> A, B, C;

    // The edge from A to B counts as inside, but the corners and the other two edges don't.
    bool Contains(const Vector2<float>& point) const;
    // Finds the point of the triangle that is closest to `point`. Returns true if that is `point` itself, because it is
    // inside or on an edge.
    bool ClosestPoint(const Vector2<float>& point, Vector2<float>& closest) const;
    // Calculates the barycentric coordinates of a point: the weights of A, B and C. If the corners are collinear, the
    // weights are infinite or NaN.
    void CalculateBarycentric(const Vector2<float>& point, float& s, float& t, float& u) const;

private:
    void PartialBarycentric(const Vector2<float>& point, float& s, float& t, float& twiceSignedArea) const;
};

} // namespace Qz::Core::Math
