#pragma once
// Lines, polygons and triangles in the plane, with y pointing up.
//
//     QzLine2 edge(point, normal);
//     auto [front, back] = edge.Split(polygon);          // either may be empty
//     Vector2<float> nearest;
//     if (!QzTri2{a, b, c}.ClosestPoint(p, nearest)) …   // p is outside
#include "core/vectors/Vector2.h"

#include <optional>
#include <span>

namespace Qz::Core::Math {

enum class PlanarSide : int32_t { Coplanar = 0, Front = 1, Back = 2, Spanning = 3 };

struct QzPoly2 {
    std::vector<Vector2<float>> Vertices; // each is joined to the next, and the last to the first

    void AddVertices(std::span<const Vector2<float>> vertices) {
        Vertices.insert(Vertices.end(), vertices.begin(), vertices.end());
    }
};

// A line: all points whose dot product with the normal is the offset. Distances are multiplied by the normal's length.
struct QzLine2 {
    Vector2<float> Normal;
    float Offset = 0;

    QzLine2() = default;
    QzLine2(const Vector2<float>& point, const Vector2<float>& normal) : Normal(normal), Offset(point.Dot(normal)) {}
    QzLine2(const Vector2<float>& normal, float distance) : Normal(normal), Offset(distance) {}

    Vector2<float> Point() const { return Offset * Normal; } // nearest to the origin, if the normal has length 1
    float Distance(const Vector2<float>& point) const { return Normal.Dot(point) - Offset; } // above 0 in front
    PlanarSide GetPlanarSide(const Vector2<float>& point, float tolerance) const;
    // The point where the line through both points meets this one. It may be beyond them.
    Vector2<float> SegmentIntersection(const Vector2<float>& start, const Vector2<float>& end) const;

    struct Parts {
        std::optional<QzPoly2> front, back; // empty if it would have fewer than three vertices
    };
    Parts Split(const QzPoly2& polygon, float tolerance = 0) const;
};

struct QzTri2 {
    Vector2<float> A, B, C;

    // The edge from A to B is inside, the corners and the other two edges are not.
    bool Contains(const Vector2<float>& point) const;
    // For a point inside or on an edge the result is true, and the closest point is the point itself.
    bool ClosestPoint(const Vector2<float>& point, Vector2<float>& closest) const;
    // The weights of A, B and C that make up the point. If the corners are on one line, the weights are infinite or
    // NaN.
    void CalculateBarycentric(const Vector2<float>& point, float& s, float& t, float& u) const;

private:
    void PartialBarycentric(const Vector2<float>& point, float& s, float& t, float& twiceSignedArea) const;
};

} // namespace Qz::Core::Math
