#include "runtime/Exception.h"
#include "toolkit/vectors/FTransform.h"
#include "toolkit/vectors/Solids.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

using Fixed = FixedPointNumber;
using V = Vector3<Fixed>;
V Make(double x, double y, double z) { return {Fixed(x), Fixed(y), Fixed(z)}; }

TEST(FTransform, CombinesAndComparesAllItsParts) {
    CultureScope scope(InvariantCulture());
    const FTransform t1(Make(1, 2, 3), Make(0, 90, 0), Make(2, 3, 4)), t2(V(), V(), V(Fixed(0.5)));
    EXPECT_EQ((t1 + t2).Scale, Make(1, 1.5, 2));
    EXPECT_EQ((t1 - t2).Scale, Make(4, 6, 8));
    EXPECT_EQ(t1 + FTransform::Identity, t1);
    EXPECT_EQ(t1 - FTransform::Identity, t1);
    EXPECT_EQ((t1 - FTransform()).Scale, V());
    EXPECT_NE(FTransform(), FTransform::Identity);
    EXPECT_EQ(FTransform::Identity.ToString(), "P: (0, 0, 0) R: (0, 0, 0) S: (1, 1, 1)");

    const FTransform deeper(t1.Position, t1.Rotation, Make(2, 3, 5));
    EXPECT_NE(t1, deeper);
    EXPECT_EQ(t1.GetHashCode(), deeper.GetHashCode());
}

TEST(FQuaternion, CanBeCreatedFromIntegers) {
    const FQuaternion q(1, 2, 3, 4);
    EXPECT_EQ(q, FQuaternion(Fixed(1), Fixed(2), Fixed(3), Fixed(4)));
    EXPECT_EQ(q.ToString(), "(1, 2, 3, 4)");
    EXPECT_EQ(FQuaternion().GetHashCode(), 12023777);
    EXPECT_THROW(FQuaternion(0, 0, 0, 4294967296), OverflowException);
    EXPECT_TRUE(q.Equals(Value(q)));
    EXPECT_THROW((void)q.Equals(Value(FTransform())), ArgumentException);
    EXPECT_THROW((void)q.Equals(Value()), ArgumentException);
}

TEST(Solids, IntersectIfTheyTouch) {
    const Sphere<Fixed> ball{V(), Fixed(1)};
    EXPECT_TRUE(ball.Intersects(Sphere<Fixed>{Make(2, 0, 0), Fixed(1)}));
    EXPECT_FALSE(ball.Intersects(Sphere<Fixed>{Make(2.001, 0, 0), Fixed(1)}));

    using Cylinder = AxisAlignedCylinder<Fixed>;
    const Cylinder tower(V(), Fixed(4), Fixed(1));
    const std::pair<V, bool> cases[] = {
        {Make(0, 4, 0), true}, {Make(0, 4.01, 0), false}, {Make(2, 0, 0), true}, {Make(2, 0, 0.01), false}};
    for (const auto& [center, intersects] : cases)
        EXPECT_EQ(tower.Intersects(Cylinder(center, Fixed(4), Fixed(1))), intersects) << center.ToString();
    const Sphere<Fixed> beyondTheRim{Make(19, 19, 0), Fixed(10)};
    EXPECT_TRUE(Cylinder(V(), Fixed(20), Fixed(10)).Intersects(beyondTheRim));
    EXPECT_EQ(AxisAlignedCylinder<int16_t>({}, 5, 1).Height(), 4);
}

TEST(Solids, IntersectSectors) {
    const AxisAlignedCylindricalSector<Fixed> sector{V(), {Fixed(1), Fixed()}, Fixed(10), Fixed(0.785398), Fixed(1)};
    const std::tuple<V, double, bool> cases[] = {
        {Make(5, 0, 0), 1, true},      {Make(-5, 0, 0), 1, false},   {Make(5, 0, 6), 1, true},
        {Make(5, 0, 6.5), 1, false},   {Make(5, 0, -6), 1, true},    {Make(11, 0, 0), 1, true},
        {Make(11.01, 0, 0), 1, false}, {Make(0, 0, 0.5), 1, true},   {Make(5, 2, 0), 1, true},
        {Make(5, 2.5, 0), 1, false},   {Make(5, -2.5, 0), 1, false}, {Make(0, 0, 1.5), 1.2, false},
    };
    for (const auto& [center, radius, intersects] : cases) {
        const AxisAlignedCylinder<Fixed> cylinder(center, Fixed(2), Fixed(radius));
        EXPECT_EQ(cylinder.Intersects(sector), intersects) << center.ToString();
    }
}

TEST(Cube, FromPolarDirStaysUpright) {
    const auto cube = Cube<Fixed>::FromPolarDir(V(), V::UnitZ, Fixed(1), Fixed(2), Fixed(3));
    EXPECT_EQ(cube.AxisRight, Make(-1, 0, 0));
    EXPECT_EQ(cube.AxisUp, V::UnitY);
    EXPECT_EQ(cube.HalfExtents, Make(1, 2, 3));
}

} // namespace
} // namespace Qz::Core::Math
