#pragma once
// Lets an object of the world be found under a finger, or by others that it meets: a box about it, or just the
// rectangle that it is.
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

    Vec3 _center, _size;       // in the object's own space; no size: its rectangle
    Handle<SceneObject> _body; // whose it is, if it is only a part of that

    const SceneObject& Body() const { return _body ? *_body : Owner(); }
    std::optional<float> FindOn(const Ray& ray) const; // how far along it begins; none if the ray misses it
};

struct RayHit {
    float distance;
    Handle<SceneObject> object; // a body once for each of its colliders
};
std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray); // active ones below the root

// The active ones that share some room with it, without those of the same body. What is flat meets all that lies before
// or behind it.
std::vector<Collider*> Overlapping(const Collider& collider);

} // namespace Qz::Engine
