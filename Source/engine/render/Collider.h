#pragma once
// A Collider is the shape by which touches and other colliders find its object: a box, or just the object's rectangle.
//
//     {"type": "Collider", "_center": [0, 2, 0], "_size": [4, 4, 4]}
//
//     for (const RayHit& hit : CastRay(world.Root(), camera.ScreenToRay(pixel))) …     // the nearest first
//     for (Collider* met : Overlapping(coin)) …
#include "engine/render/Camera.h"

namespace Qz::Engine {

class Collider : public Component {
public:
    static void Describe(DescriptionOf<Collider>& type);

    Vec3 _center, _size;       // in the object's own space; if the size is 0, the object's rectangle
    Handle<SceneObject> _body; // the object that the collider belongs to; empty: its own object

    struct Extent {
        Vec3 center, size;
    };
    Extent GetExtent() const; // in the object's own space
    const SceneObject& Body() const { return _body ? *_body : Owner(); }
    std::optional<float> FindOn(const Ray& ray) const; // how far along the ray; empty if the ray misses it
};

struct RayHit {
    float distance;
    Handle<SceneObject> object; // a body appears once for each of its colliders
};
std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray); // only hits active objects below the root

// Returns the active colliders that overlap this one, except for those of the same body. A flat collider overlaps
// everything in front of it and behind it.
std::vector<Collider*> Overlapping(const Collider& collider);

} // namespace Qz::Engine
