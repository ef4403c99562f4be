#include "engine/render/Collider.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Collider, Component, _center, _size, _body)

namespace {

// A collider's box in world coordinates. Each of the `halves` leads from the centre to the middle of a side.
struct Box {
    explicit Box(const Collider& collider) {
        const Collider::Extent extent = collider.GetExtent();
        const Matrix toWorld = collider.Owner().ToWorld();
        center = (toWorld * Vec4{extent.center.x, extent.center.y, extent.center.z, 1}).Xyz();
        halves[0] = toWorld.x.Xyz() * (extent.size.x / 2);
        halves[1] = toWorld.y.Xyz() * (extent.size.y / 2);
        halves[2] = toWorld.z.Xyz() * (extent.size.z / 2);
        isFlat = extent.size.z == 0;
    }
    void Flatten() {
        for (Vec3* each : {&center, &halves[0], &halves[1], &halves[2]}) each->z = 0;
    }
    float ReachAlong(Vec3 axis) const {
        return std::abs(Dot(halves[0], axis)) + std::abs(Dot(halves[1], axis)) + std::abs(Dot(halves[2], axis));
    }
    Vec3 center, halves[3];
    bool isFlat;
};

// Separating axis theorem: if two boxes don't overlap, there is a gap between them along an axis that is perpendicular
// to two of their edges.
bool DoOverlap(Box a, Box b) {
    std::vector<Vec3> edges;
    if (a.isFlat || b.isFlat) {
        a.Flatten();
        b.Flatten();
        edges.push_back({0, 0, 1});
    }
    for (const Box& box : {a, b})
        for (const Vec3 half : box.halves) edges.push_back(Unit(half));
    for (size_t i = 0; i < edges.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            const Vec3 axis = Cross(edges[i], edges[j]);
            if (Dot(axis, axis) < 1e-6f) continue; // parallel edges don't define an axis
            if (std::abs(Dot(b.center - a.center, axis)) > a.ReachAlong(axis) + b.ReachAlong(axis)) return false;
        }
    return true;
}

} // namespace

Collider::Extent Collider::GetExtent() const {
    if (_size != Vec3{}) return {_center, _size};
    const Vec2 flat = SizeIn(Owner(), Owner().Parent() ? Owner().Parent()->Area.size : Vec2());
    const Vec2 middle = flat * (Vec2{0.5f, 0.5f} - Owner().Place.pivot);
    return {{middle.x, middle.y, 0}, {flat.x, flat.y, 0}};
}

// In the object's local space, the box is aligned with the axes. The ray hits the box if a part of the ray lies between
// all three pairs of opposite sides.
std::optional<float> Collider::DistanceAlong(const Ray& ray) const {
    const std::optional<Matrix> toOwn = Owner().ToWorld().Inverse();
    if (!toOwn) return {};
    const auto [center, size] = GetExtent();
    const Vec4 from = *toOwn * Vec4{ray.origin.x, ray.origin.y, ray.origin.z, 1};
    const Vec4 along = *toOwn * Vec4{ray.direction.x, ray.direction.y, ray.direction.z, 0};
    float enters = 0, leaves = INFINITY;
    const auto cut = [&](float start, float direction, float middle, float length) {
        const float low = middle - length / 2 - start, high = middle + length / 2 - start;
        if (std::abs(direction) < 1e-9f) {
            if (low > 0 || high < 0) leaves = -1;
            return;
        }
        enters = std::max(enters, std::min(low / direction, high / direction));
        leaves = std::min(leaves, std::max(low / direction, high / direction));
    };
    cut(from.x, along.x, center.x, size.x);
    cut(from.y, along.y, center.y, size.y);
    cut(from.z, along.z, center.z, size.z);
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray) {
    std::vector<RayHit> hits;
    for (const Collider* collider : root.GetAllBelow<Collider>(Among::Active))
        if (const auto distance = collider->IsActive() ? collider->DistanceAlong(ray) : std::nullopt)
            hits.push_back({*distance, Handle(const_cast<SceneObject*>(&collider->Body()))});
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

std::vector<Collider*> FindOverlapping(const Collider& collider) {
    const Box box(collider);
    std::vector<Collider*> overlapping;
    for (Collider* other : collider.GetWorld().Root().GetAllBelow<Collider>(Among::Active))
        if (&other->Body() != &collider.Body() && other->IsActive() && DoOverlap(box, Box(*other)))
            overlapping.push_back(other);
    return overlapping;
}

} // namespace Qz::Engine
