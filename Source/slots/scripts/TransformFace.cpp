// The members of SceneObjectFace for positions, rotations and parents. All positions have three dimensions; the third
// is the depth.
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/SceneObjectFace.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_RECORD(Quaternion, x, y, z, w)

// Returns the same rotation as Matrix::Turned(): about x, then y, then z.
Quaternion Quaternion::Of(Vec3 degrees) {
    const auto half = [](float d) { return std::pair(std::sin(d * 0.00872664626f), std::cos(d * 0.00872664626f)); };
    const auto [sx, cx] = half(degrees.x);
    const auto [sy, cy] = half(degrees.y);
    const auto [sz, cz] = half(degrees.z);
    return {sx * cy * cz - cx * sy * sz, cx * sy * cz + sx * cy * sz, cx * cy * sz - sx * sy * cz,
            cx * cy * cz + sx * sy * sz};
}

Vec3 Quaternion::Angles() const {
    return Matrix{.x = {1 - 2 * (y * y + z * z), 2 * (x * y + z * w), 2 * (x * z - y * w), 0},
                  .y = {2 * (x * y - z * w), 1 - 2 * (x * x + z * z), 2 * (y * z + x * w), 0},
                  .z = {2 * (x * z + y * w), 2 * (y * z - x * w), 1 - 2 * (x * x + y * y), 0}}
        .Angles();
}

static Matrix TurnOf(const SceneObject* object) { return Matrix::Turned(object ? object->ToWorld().Angles() : Vec3()); }

void SetWorldTurn(SceneObject& object, Vec3 degrees) {
    const auto toParent = TurnOf(object.Parent()).Inverse(); // a rotation always has an inverse
    object.Place.turn = (*toParent * Matrix::Turned(degrees)).Angles();
}

namespace {

using Self = Ref<SceneObject>;

// Rotates an object so that `axis` points in `direction` and the other axes are as upright as possible.
enum class Axis : uint8_t { Right, Up, Forward };
void PointAxis(SceneObject& object, Axis axis, Vec3 direction) {
    const Vec3 wanted = Unit(direction);
    Vec3 x, y, z;
    if (axis == Axis::Forward) {
        z = wanted;
        x = Unit(Cross({0, 1, 0}, z));
        if (x == Vec3()) x = {1, 0, 0};
        y = Cross(z, x);
    } else {
        Vec3 other = Unit(axis == Axis::Right ? Cross({0, 0, 1}, wanted) : Cross(wanted, {0, 0, 1}));
        if (other == Vec3()) other = axis == Axis::Right ? Vec3{0, 1, 0} : Vec3{1, 0, 0};
        x = axis == Axis::Right ? wanted : other;
        y = axis == Axis::Right ? other : wanted;
        z = Cross(x, y);
    }
    SetWorldTurn(object, Matrix{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}}.Angles());
}

void RotateAround(SceneObject& object, Vec3 point, Vec3 axis, float angle) {
    const Vec3 u = Unit(axis);
    const float c = std::cos(angle * 0.0174532925f), s = std::sin(angle * 0.0174532925f);
    const auto turned = [&](Vec3 v) { return v * c + Cross(u, v) * s + u * (Dot(u, v) * (1 - c)); };
    const Matrix now = TurnOf(&object);
    const Vec3 x = turned(now.x.Xyz()), y = turned(now.y.Xyz()), z = turned(now.z.Xyz());
    object.SetWorldPosition(point + turned(object.WorldPosition() - point));
    SetWorldTurn(object, Matrix{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}}.Angles());
}

// Moves an object along the axes of the object `axes`, or along the world's axes if `axes` is null.
void Move(SceneObject& object, Vec3 by, const SceneObject* axes) {
    object.SetWorldPosition(object.WorldPosition() + (TurnOf(axes) * Vec4{by.x, by.y, by.z, 0}).Xyz());
}

// Objects never leave their machine. Without a parent, an object is placed directly below the machine's root.
void SetParent(SceneObject& object, const Ref<SceneObject>& parent, bool worldPositionStays) {
    SceneObject& to = parent ? *parent : SlotGame::Of(object).Root();
    if (to.IsBelow(object)) throw InvalidOperationException(object.Name + " can't be below itself.");
    RequireOwnedByMachine(object);
    CheckObjectLimits(to, &object);
    object.SetParent(&to, SIZE_MAX, worldPositionStays ? Keep::WorldPlace : Keep::Placement);
}

int32_t CountAll(const SceneObject& object) {
    int32_t count = 1;
    for (const auto& child : object.Children()) count += CountAll(*child);
    return count;
}

template<Axis cAxis> void DescribeAxis(DescriptionOf<SceneObjectFace>& type, const char* name) {
    type.Property(
        name,
        [](const Self& self) {
            const Matrix turn = TurnOf(self.Get());
            return (cAxis == Axis::Right ? turn.x : cAxis == Axis::Up ? turn.y : turn.z).Xyz();
        },
        [](const Self& self, const Vec3& to) { PointAxis(*self, cAxis, to); });
}

} // namespace

void SceneObjectFace::DescribePlace(DescriptionOf<SceneObjectFace>& type) {
    DescribeAxis<Axis::Right>(type, "Right");
    DescribeAxis<Axis::Up>(type, "Up");
    DescribeAxis<Axis::Forward>(type, "Forward");
    type.Property(
        "Position", [](const Self& self) { return self->WorldPosition(); },
        [](const Self& self, const Vec3& to) { self->SetWorldPosition(to); });
    type.Property(
        "LocalPosition", [](const Self& self) { return LocalPosition(*self); },
        [](const Self& self, const Vec3& to) { SetLocalPosition(*self, to); });
    type.Property(
        "EulerAngles", [](const Self& self) { return self->ToWorld().Angles(); },
        [](const Self& self, const Vec3& to) { SetWorldTurn(*self, to); });
    type.Property(
        "LocalEulerAngles", [](const Self& self) { return self->Place.turn; },
        [](const Self& self, const Vec3& to) { self->Place.turn = to; });
    type.Property(
        "Rotation", [](const Self& self) { return Quaternion::Of(self->ToWorld().Angles()); },
        [](const Self& self, const Quaternion& to) { SetWorldTurn(*self, to.Angles()); });
    type.Property(
        "LocalRotation", [](const Self& self) { return Quaternion::Of(self->Place.turn); },
        [](const Self& self, const Quaternion& to) { self->Place.turn = to.Angles(); });
    type.Property(
        "LocalScale", [](const Self& self) { return LocalScale(*self); },
        [](const Self& self, const Vec3& to) { SetLocalScale(*self, to); });
    type.Property("LossyScale", [](const Self& self) {
        const Matrix world = self->ToWorld();
        const auto length = [](Vec4 axis) { return std::sqrt(Dot(axis.Xyz(), axis.Xyz())); };
        return Vec3{length(world.x), length(world.y), length(world.z)};
    });
    type.Property(
        "Parent", [](const Self& self) { return RefTo(self->Parent()); },
        [](const Self& self, const Self& to) { SetParent(*self, to, true); });
    type.Property("Root", [](const Self& self) { return RefTo(&SlotGame::Of(*self).Root()); });
    type.Property("HasChanged", [](const Self&) { return true; });
    for (const char* name : {"HeriarchyCapacity", "HeriarchyCount"})
        type.Property(name, [](const Self& self) { return CountAll(SlotGame::Of(*self).Root()); });
    type.Property("LocalToWorldMatrix", [](const Self& self) { return self->ToWorld(); });
    type.Property("WorldToLocalMatrix", [](const Self& self) { return self->ToWorld().Inverse().value_or(Matrix()); });

    type.Method("DetachChildren",
                [](const Self& self) {
                    for (const auto& child : std::vector(self->Children())) SetParent(*child, {}, true);
                },
                {"self"});
    type.Method("SetParent", [](const Self& self, const Self& parent, bool stays) { SetParent(*self, parent, stays); },
                {"self", "parent", "worldPositionStays"})
        .Defaults({true});
    type.Method("LookAt",
                [](const Self& self, const Self& target) {
                    PointAxis(*self, Axis::Forward, target->WorldPosition() - self->WorldPosition());
                },
                {"self", "target"});
    type.Method("LookAt",
                [](const Self& self, const Vec2& target) {
                    PointAxis(*self, Axis::Forward, Vec3{target.x, target.y, 0} - self->WorldPosition());
                },
                {"self", "target"});
    type.Method("Rotate",
                [](const Self& self, const Vec3& by) {
                    self->Place.turn = (Matrix::Turned(self->Place.turn) * Matrix::Turned(by)).Angles();
                },
                {"self", "by"});
    type.Method("RotateAround",
                [](const Self& self, const Vec3& point, const Vec3& axis, float angle) {
                    RotateAround(*self, point, axis, angle);
                },
                {"self", "point", "axis", "angle"});
    type.Method("SetPositionAndRotation",
                [](const Self& self, const Vec3& position, const Quaternion& rotation) {
                    self->SetWorldPosition(position);
                    SetWorldTurn(*self, rotation.Angles());
                },
                {"self", "position", "rotation"});
    type.Method("SetPositionAndRotation",
                [](const Self& self, const Vec3& position, const Vec3& degrees) {
                    self->SetWorldPosition(position);
                    SetWorldTurn(*self, degrees);
                },
                {"self", "position", "degrees"});
    type.Method("Translate",
                [](const Self& self, float x, float y, float z) {
                    Move(*self, {x, y, z}, self.Get());
                },
                {"self", "x", "y", "z"});
    type.Method("Translate",
                [](const Self& self, const Vec3& by, int32_t space) { // 0 means the world's axes
                    Move(*self, by, space == 0 ? nullptr : self.Get());
                },
                {"self", "by", "space"});
    type.Method("Translate", [](const Self& self, const Vec3& by) { Move(*self, by, self.Get()); }, {"self", "by"});
    // If `axes` is nil, the object moves along the world's axes.
    type.Method("Translate", [](const Self& self, const Vec3& by, const Self& axes) { Move(*self, by, axes.Get()); },
                {"self", "by", "axes"});
}

} // namespace ZodaDerira2
