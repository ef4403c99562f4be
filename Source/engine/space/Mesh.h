#pragma once
// A solid shape, from a few lines of data below Data/meshes. Either an outline is turned around the vertical axis, like
// clay on a potter's wheel, or it is cut from a board and may swell towards its middle:
//
//     {"turned": [[0, 0], [0.5, 0], [0.5, 0.1], [0.1, 0.2]], "isSmooth": true}    // from the bottom up: radius, height
//     {"cut": [[0, 1], [0.2, 0.3], [1, 0.3]], "depth": 0.3, "swell": 0.2}         // once around, counterclockwise
//
// A smooth outline runs through its points, and has an edge at a point that is listed twice. All of a cut outline must
// be visible from its middle. x goes right, y up, z away from the viewer.
#include "engine/math/Vectors.h"

#include <cmath>

namespace Qz::Engine {

struct Bounds {
    Vec3 low{INFINITY, INFINITY, INFINITY}, high{-INFINITY, -INFINITY, -INFINITY};

    bool IsEmpty() const noexcept { return low.x > high.x; }
    Vec3 Size() const { return IsEmpty() ? Vec3() : high - low; }
    Vec3 Center() const { return IsEmpty() ? Vec3() : (low + high) * 0.5f; }
    void Add(Vec3 point);
    void Add(const Bounds& other, const Matrix& toOwn); // grows to contain `other`, which `toOwn` transforms
};

class Mesh : public Object {
public:
    struct Vertex {
        Vec3 at, normal;
        Vec2 uv; // on the texture, from its lower left corner
    };

    static Ref<Mesh> Read(const std::string& json);

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Triangles; // three corners each, counterclockwise as seen from outside
    Bounds Extent;
};

} // namespace Qz::Engine
