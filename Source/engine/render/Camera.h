#pragma once
// A Camera sees the world from its object's position, along the object's z axis. x goes right, y up, z away from the
// viewer.
//
//     Vec3 pixel = camera.WorldToScreen({0, 2, 0});            // z: how far in front of the camera
//     std::optional<Vec3> hit = camera.ScreenToPlane(pixel, {0, 0, 0}, {0, 1, 0});
//
// Points on the screen are pixels from its lower left corner. On the viewport, coordinates reach from 0 to 1.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

struct Ray {
    Vec3 origin, direction; // the direction has the length 1
};

class Camera : public Component {
public:
    static void Describe(DescriptionOf<Camera>& type);

    bool _isOrthographic = false;
    float _fieldOfView = 60; // degrees, from the lower to the upper edge
    float _height = 10;      // the height that an orthographic camera sees, in units of the world
    float _near = 0.3f, _far = 5000;
    uint32_t _layers = ~0u; // a bit for each layer of solid things that it sees

    Matrix ToClip() const;             // from the world to the screen, which reaches from -1 to 1
    Matrix ToClip(float aspect) const; // to a picture with this width / height

    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 pixel) const; // z: how far in front of the camera
    Ray ScreenToRay(Vec2 pixel) const;
    std::optional<Vec3> ScreenToPlane(Vec2 pixel, Vec3 onPlane, Vec3 normal) const;
};

} // namespace Qz::Engine
