#pragma once
// The shape of an object for touches and collisions: a box, or the object's rectangle.
//
//     {"type": "Collider", "_center": [0, 2, 0], "_size": [4, 4, 4]}
//
//     for (const RayHit& hit : CastRay(world.Root(), camera.ScreenToRay(pixel))) …     // nearest first
//     for (Collider* other : FindOverlapping(coin)) …
#include "engine/render/Camera.h"

namespace Qz::Engine {

class Collider : public Component {
public:
    static void Describe(DescriptionOf<Collider>& type);

    Vec3 _center, _size;       // a box in local space; if the size is 0, the object's rectangle is used
    Handle<SceneObject> _body; // the object to which the collider belongs; empty for its own object

    struct Extent {
        Vec3 center, size;
    };
    Extent GetExtent() const; // in local space
    const SceneObject& Body() const { return _body ? *_body : Owner(); }
    std::optional<float> DistanceAlong(const Ray& ray) const; // distance to the collider; empty if the ray misses it
};

struct RayHit {
    float distance;
    Handle<SceneObject> object; // a body appears once for each of its colliders that is hit
};
std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray); // hits only active objects; nearest first

// Returns the active colliders that overlap this one, except for those of the same body. A flat collider overlaps
// everything in front of it and behind it.
std::vector<Collider*> FindOverlapping(const Collider& collider);

} // namespace Qz::Engine
