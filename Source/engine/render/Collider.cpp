#include "engine/render/Collider.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Collider, Component, _center, _size, _body)

// In its own space the box is upright, and the ray enters each pair of its sides and leaves it.
std::optional<float> Collider::FindOn(const Ray& ray) const {
    const std::optional<Matrix> toOwn = Owner().ToWorld().Inverse();
    if (!toOwn) return {};
    Vec3 center = _center, size = _size;
    if (size == Vec3{}) {
        const Vec2 flat = SizeIn(Owner(), Owner().Parent() ? Owner().Parent()->Area.size : Vec2());
        const Vec2 middle = flat * (Vec2{0.5f, 0.5f} - Owner().Place.pivot);
        center = {middle.x, middle.y, 0}, size = {flat.x, flat.y, 0};
    }
    const Vec4 from = *toOwn * Vec4{ray.origin.x, ray.origin.y, ray.origin.z, 1};
    const Vec4 along = *toOwn * Vec4{ray.direction.x, ray.direction.y, ray.direction.z, 0};
    float enters = 0, leaves = INFINITY;
    const auto cut = [&](float start, float way, float middle, float length) {
        const float low = middle - length / 2 - start, high = middle + length / 2 - start;
        if (std::abs(way) < 1e-9f) {
            if (low > 0 || high < 0) leaves = -1;
            return;
        }
        enters = std::max(enters, std::min(low / way, high / way));
        leaves = std::min(leaves, std::max(low / way, high / way));
    };
    cut(from.x, along.x, center.x, size.x);
    cut(from.y, along.y, center.y, size.y);
    cut(from.z, along.z, center.z, size.z);
    return enters <= leaves ? std::optional(enters) : std::nullopt;
}

std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray) {
    std::vector<RayHit> hits;
    for (const Collider* collider : root.GetAllBelow<Collider>(Among::Active))
        if (const auto distance = collider->IsActive() ? collider->FindOn(ray) : std::nullopt)
            hits.push_back({*distance, collider->_body ? collider->_body : Handle(&collider->Owner())});
    std::ranges::stable_sort(hits, {}, &RayHit::distance);
    return hits;
}

} // namespace Qz::Engine
