#pragma once
// A 3D shape, generated from a small file below Data/meshes. The file contains an outline that is either turned around
// the vertical axis, or cut from a board that may swell towards its middle:
//
//     {"turned": [[0, 0], [0.5, 0], [0.5, 0.1], [0.1, 0.2]], "isSmooth": true}    // radius and height, upwards
//     {"cut": [[0, 1], [0.2, 0.3], [1, 0.3]], "depth": 0.3, "swell": 0.2}         // counterclockwise
//
// A smooth outline is a curve through its points, with a sharp edge at each point that is listed twice. The entire
// outline of a cut shape must be visible from its middle. x points right, y up, and z away from the viewer.
#include "engine/math/Vectors.h"

#include <cmath>

namespace Qz::Engine {

struct Bounds {
    Vec3 low{INFINITY, INFINITY, INFINITY}, high{-INFINITY, -INFINITY, -INFINITY};

    bool IsEmpty() const noexcept { return low.x > high.x; }
    Vec3 Size() const { return IsEmpty() ? Vec3() : high - low; }
    Vec3 Center() const { return IsEmpty() ? Vec3() : (low + high) * 0.5f; }
    void Add(Vec3 point);
    void Add(const Bounds& other, const Matrix& toOwn); // extends the bounds by `other`, transformed by `toOwn`
};

class Mesh : public Object {
public:
    struct Vertex {
        Vec3 at, normal;
        Vec2 uv; // texture coordinates, from the lower left corner
    };

    static Ref<Mesh> Read(const std::string& json);

    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Triangles; // indices of three vertices each, counterclockwise as seen from outside
    Bounds Extent;
};

} // namespace Qz::Engine
