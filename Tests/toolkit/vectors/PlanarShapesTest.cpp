#include "toolkit/vectors/PlanarShapes.h"

#include "toolkit/vectors/FMatrix2x2.h"
#include "toolkit/vectors/QzGrid.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using Fixed = FixedPointNumber;
using Point = Vector2<float>;
using Points = std::vector<Point>;

TEST(QzLine2, FindsTheSideOfAPoint) {
    const QzLine2 line(Point(0, 2), Point(0, 1));
    EXPECT_EQ(line.Point(), Point(0, 2));
    EXPECT_EQ(line.Distance({5, 1}), -1);
    const QzLine2 ground(Point(0, 1), 0.0f);
    EXPECT_EQ(ground.GetPlanarSide({3, 0}, 0), PlanarSide::Front);
    EXPECT_EQ(ground.GetPlanarSide({3, 0}, 0.01f), PlanarSide::Coplanar);
    EXPECT_EQ(ground.GetPlanarSide({3, -0.01f}, 0.01f), PlanarSide::Back);
}

TEST(QzLine2, SplitsPolygons) {
    const struct {
        float offset;
        Points polygon, front, back;
    } cases[] = {
        {1, {{0, 0}, {2, 0}, {2, 2}, {0, 2}}, {{1, 0}, {2, 0}, {2, 2}, {1, 2}}, {{0, 0}, {1, 0}, {1, 2}, {0, 2}}},
        {0, {{1, -1}, {0, 0}, {-1, -1}}, {{1, -1}, {0, 0}, {0, 0}, {0, -1}}, {{0, 0}, {-1, -1}, {0, -1}}},
        {-1, {{0, 0}, {2, 0}, {2, 2}}, {{0, 0}, {2, 0}, {2, 2}}, {}},
        {0, {}, {}, {}},
    };
    for (const auto& c : cases) {
        const auto [front, back] = QzLine2(Point(1, 0), c.offset).Split({c.polygon});
        EXPECT_EQ(front ? front->Vertices : Points(), c.front);
        EXPECT_EQ(back ? back->Vertices : Points(), c.back);
    }
}

TEST(QzTri2, ContainsInnerPointsAndSomeEdges) {
    const QzTri2 triangle{{0, 0}, {1, 0}, {0, 1}}, turned{{0, 0}, {0, 1}, {1, 0}};
    const std::tuple<Point, bool, bool> cases[] = {{{0.25f, 0.25f}, true, true}, {{0.5f, 0}, true, false},
                                                   {{0, 0.5f}, false, true},     {{0.5f, 0.5f}, false, false},
                                                   {{0, 0}, false, false},       {{1, 1}, false, false}};
    for (const auto& [point, isIn, isInTurned] : cases) {
        EXPECT_EQ(triangle.Contains(point), isIn) << point.ToString();
        EXPECT_EQ(turned.Contains(point), isInTurned) << point.ToString();
    }
    float s, t, u;
    triangle.CalculateBarycentric({0.25f, 0.25f}, s, t, u);
    EXPECT_EQ(std::tuple(s, t, u), std::tuple(0.5f, 0.25f, 0.25f));
}

TEST(QzTri2, FindsItsClosestPoint) {
    const QzTri2 triangle{{0, 0}, {1, 0}, {0, 1}};
    const std::tuple<Point, bool, Point> cases[] = {
        {{0.25f, 0.25f}, true, {0.25f, 0.25f}}, {{1, 1}, false, {0.5f, 0.5f}}, {{2, -1}, false, {1, 0}},
        {{0.5f, -1}, false, {0.5f, 0}},         {{-1, -1}, false, {0, 0}},     {{-1, 3}, false, {0, 1}},
        {{-1, 0.5f}, false, {0, 0.5f}},         {{3, 0}, false, {1, 0}},       {{0.5f, 2}, false, {0, 1}},
    };
    for (const auto& [point, isInside, expected] : cases) {
        Point closest;
        EXPECT_EQ(triangle.ClosestPoint(point, closest), isInside) << point.ToString();
        EXPECT_EQ(closest, expected) << point.ToString();
    }
}

TEST(QzGrid, ConvertsCellsToPositionsAndBack) {
    const Vector2<Fixed> cellSize(Fixed(2), Fixed(3));
    const QzGrid level({}, 0, cellSize);
    EXPECT_EQ(level.GetXAxis(), Vector3<Fixed>::UnitX);
    EXPECT_EQ(level.GetYAxis(), Vector3<Fixed>(Fixed::CreateRaw(-47), Fixed(), Fixed(1)));
    EXPECT_EQ(level.WorldToCell({Fixed(-0.5), Fixed(), Fixed(4)}), Vector2<int32_t>(-1, 1));
    for (float rotation : {0.0f, 30.0f, 90.0f, 200.0f}) {
        const QzGrid grid(Vector3<Fixed>(Fixed(10)), rotation, cellSize);
        for (int32_t x : {-7, 0, 12})
            EXPECT_EQ(grid.WorldToCell(grid.CellToWorld(x, 5)), Vector2<int32_t>(x, 5)) << rotation;
    }
}

TEST(FMatrix2x2, TurnsClockwise) {
    CultureScope scope(InvariantCulture());
    const Vector2<Fixed> v(Fixed(2), Fixed(3));
    const FMatrix2x2 turn = FMatrix2x2::BuildRotationMatrix(Fixed::HalfPi);
    EXPECT_EQ(turn.Multiply(v), Vector2<Fixed>(Fixed(3), Fixed(-2)));
    EXPECT_EQ(turn.ToString(), "[ [0, -1], [1, 0] ]");
    EXPECT_EQ(FMatrix2x2::Identity.Multiply(v), v);
    EXPECT_EQ(FMatrix2x2::One.Multiply(v), Vector2<Fixed>(Fixed(5)));
}

} // namespace
} // namespace Qz::Core::Math
