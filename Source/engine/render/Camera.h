#pragma once
// A camera at its object's position, looking along the object's z axis. x points right, y up, and z away from the
// viewer.
//
//     Vec3 pixel = camera.WorldToScreen({0, 2, 0});            // z: distance in front of the camera
//     std::optional<Vec3> hit = camera.ScreenToPlane(pixel, {0, 0, 0}, {0, 1, 0});
//
// Screen coordinates are pixels from the lower left corner. Viewport coordinates range from 0 to 1.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

struct Ray {
    Vec3 origin, direction; // `direction` has the length 1
};

class Camera : public Component {
public:
    static void Describe(DescriptionOf<Camera>& type);

    bool _isOrthographic = false;
    float _fieldOfView = 60; // vertical, in degrees
    float _height = 10;      // visible height of an orthographic camera, in world units
    float _near = 0.3f, _far = 5000;
    uint32_t _layers = ~0u; // bit mask of the visible layers

    Matrix ToClip() const;             // from the world to clip space
    Matrix ToClip(float aspect) const; // for an image with this ratio of width to height

    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 pixel) const; // `pixel.z` is the distance in front of the camera
    Ray ScreenToRay(Vec2 pixel) const;
    std::optional<Vec3> ScreenToPlane(Vec2 pixel, Vec3 onPlane, Vec3 normal) const;
};

} // namespace Qz::Engine
