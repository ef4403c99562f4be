#pragma once
// Lets an object of the world be found under a finger: a box about it, or just the rectangle that it is.
//
//     {"type": "Collider", "_center": [0, 2, 0], "_size": [4, 4, 4]}
//
//     for (const RayHit& hit : CastRay(world.Root(), camera.ScreenToRay(pixel))) …     // the nearest first
#include "engine/render/Camera.h"

namespace Qz::Engine {

class Collider : public Component {
public:
    static void Describe(DescriptionOf<Collider>& type);

    Vec3 _center, _size;       // in the object's own space; no size: its rectangle
    Handle<SceneObject> _body; // whose it is, if it is only a part of that

    std::optional<float> FindOn(const Ray& ray) const; // how far along it begins; none if the ray misses it
};

struct RayHit {
    float distance;
    Handle<SceneObject> object; // a body once for each of its colliders
};
std::vector<RayHit> CastRay(const SceneObject& root, const Ray& ray); // active ones below the root

} // namespace Qz::Engine
