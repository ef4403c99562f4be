#include "toolkit/vectors/Boxes.h"

#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using Fixed = FixedPointNumber;
using Real = Vector2<Fixed>;
using Short = Vector2<int16_t>;

constexpr Fixed Raw(int64_t raw) { return Fixed::CreateRaw(raw); }
Real MakeReal(double x, double y) { return {Fixed(x), Fixed(y)}; }

TEST(FAABB, KeepsItsCentreAndHalfSize) {
    FAABB box(MakeReal(1, 2), MakeReal(4, 6));
    EXPECT_EQ(box.Min(), MakeReal(-1, -1));
    EXPECT_EQ(box.Max(), MakeReal(3, 5));
    const auto [bl, br, tr, tl] = box.GetVertices();
    EXPECT_EQ(br, MakeReal(3, -1));
    EXPECT_EQ(tl, MakeReal(-1, 5));
    box.Expand(Fixed(2));
    EXPECT_EQ(box.Size(), MakeReal(6, 8));
    EXPECT_EQ(FAABB(Real(), Real(Raw(3), Raw(-3))).Extents, Real(Raw(1), Raw(-1)));
}

TEST(FAABB, EncapsulateMayLoseTheLastBit) {
    FAABB box;
    box.Encapsulate(Real(Raw(3), Fixed()));
    EXPECT_EQ(box.Max().x, Raw(2));
    box.Encapsulate(FAABB(MakeReal(5, 5), MakeReal(2, 2)));
    EXPECT_EQ(box.Min(), Real());
    EXPECT_EQ(box.Max(), MakeReal(6, 6));

    const FAABB before = box;
    EXPECT_THROW(box.SetMinMax(Real(Raw(INT64_MIN)), Real(Raw(1))), OverflowException);
    EXPECT_EQ(box.Center, before.Center);
    EXPECT_EQ(box.Extents, before.Extents);
}

TEST(FAABB, IncludesItsEdges) {
    const FAABB box(Real(), MakeReal(2, 2));
    EXPECT_TRUE(box.IsInside(Short(1, -1)));
    EXPECT_FALSE(box.IsInside(Real(Fixed(1), Fixed(1) + Raw(1))));
    EXPECT_TRUE(box.Intersects(FAABB(MakeReal(2, 2), MakeReal(2, 2))));
    EXPECT_FALSE(box.Intersects(FAABB(Real(Fixed(2) + Raw(1), Fixed()), MakeReal(2, 2))));
    EXPECT_FALSE(FAABB(Real(), MakeReal(-2, 2)).IsInside(Real()));
}

TEST(MinMaxAABB, RoundsCentersDownAndWrapsAround) {
    const MinMaxAABB box{{-3, 0}, {0, 5}}, wide{{20000, -30000}, {30000, 30000}};
    EXPECT_EQ(box.Center(), Short(-2, 2));
    EXPECT_EQ(box.RealCenter(), MakeReal(-1.5, 2.5));
    EXPECT_EQ(box.Extent(), Short(1, 2));
    EXPECT_EQ(wide.Center().x, -7768);
    EXPECT_EQ(wide.Size().y, -5536);
    MinMaxAABB grown{{0, 0}, {4, 6}};
    grown.Expand(65538);
    EXPECT_EQ(grown.Min, Short(-2));
    EXPECT_EQ(grown.GetVertices().br, Short(6, -2));
    EXPECT_TRUE(grown.IsInside({6, 8}));
    EXPECT_FALSE(grown.IsInside({7, 8}));
}

TEST(MinMaxAABB, AddsOtherBoxes) {
    const MinMaxAABB box{{0, 0}, {2, 2}}, other{{5, -1}, {6, 1}}, swapped{{6, 1}, {5, -1}};
    for (const MinMaxAABB& second : {other, swapped}) {
        const MinMaxAABB both = MinMaxAABB::Add(box, second);
        EXPECT_EQ(both.Min, Short(0, -1));
        EXPECT_EQ(both.Max, Short(6, 2));
    }
    MinMaxAABB grown = box;
    grown.Encapsulate(swapped);
    EXPECT_EQ(grown.Max, Short(5, 2));
}

TEST(MinMaxAABB, SurroundsFixedPointBoxes) {
    const MinMaxAABB around = MinMaxAABB::FromAABB(FAABB(MakeReal(0.5, 0.5), MakeReal(2, 2)));
    EXPECT_EQ(around.Min, Short(-1));
    EXPECT_EQ(around.Max, Short(2));
    EXPECT_EQ(FAABB(around).Max(), MakeReal(2, 2));
    EXPECT_EQ(MinMaxAABB::ToVector2Short(MakeReal(-2.75, 40000)), Short(-3, -25536));
    EXPECT_EQ(MinMaxAABB::ToVector2ShortCeiling(MakeReal(-0.25, 32767.5)), Short(0, -32768));
}

} // namespace
} // namespace Qz::Core::Math
