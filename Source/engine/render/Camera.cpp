#include "engine/render/Camera.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"

#include <cmath>
#include <numbers>

namespace Qz::Engine {

QZ_COMPONENT(Camera, Component, _isOrthographic, _fieldOfView, _height, _near, _far, _layers)

namespace {

// The position and axes of a camera in the world.
struct Pose {
    explicit Pose(const Camera& camera) {
        const Matrix world = camera.Owner().ToWorld();
        right = Unit(world.x.Xyz());
        up = Unit(world.y.Xyz());
        ahead = Unit(world.z.Xyz());
        at = world.o.Xyz();
    }
    Vec3 right, up, ahead, at;
};

// Returns half the height of the visible area. With perspective, this applies to a distance of one unit.
float HalfHeight(const Camera& camera) {
    constexpr float cHalfDegree = std::numbers::pi_v<float> / 360; // half a degree in radians
    return camera._isOrthographic ? camera._height / 2 : std::tan(camera._fieldOfView * cHalfDegree);
}

} // namespace

Matrix Camera::ToClip() const {
    const Vec2 screen = Screen::Of(*this).Size;
    return ToClip(screen.x / screen.y);
}

Matrix Camera::ToClip(float aspect) const {
    const Pose pose(*this);
    const float y = 1 / HalfHeight(*this), x = y / aspect, range = _far - _near;
    const auto column = [&](Vec3 v, float isPoint) -> Vec4 {
        const float ahead = Dot(pose.ahead, v);
        const float depth = _isOrthographic ? (2 * ahead - isPoint * (_far + _near)) / range
                                            : (ahead * (_far + _near) - isPoint * 2 * _far * _near) / range;
        return {x * Dot(pose.right, v), y * Dot(pose.up, v), depth, _isOrthographic ? isPoint : ahead};
    };
    return {column({1, 0, 0}, 0), column({0, 1, 0}, 0), column({0, 0, 1}, 0), column(pose.at * -1, 1)};
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Vec4 clip = ToClip() * Vec4{point.x, point.y, point.z, 1};
    const Pose pose(*this);
    return {(clip.x / clip.w + 1) / 2, (clip.y / clip.w + 1) / 2, Dot(pose.ahead, point - pose.at)};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec2 screen = Screen::Of(*this).Size;
    const Vec3 part = WorldToViewport(point);
    return {part.x * screen.x, part.y * screen.y, part.z};
}

Vec3 Camera::ScreenToWorld(Vec3 pixel) const {
    const Pose pose(*this);
    const Vec2 screen = Screen::Of(*this).Size;
    const float half = HalfHeight(*this) * (_isOrthographic ? 1 : pixel.z);
    const float x = (2 * pixel.x / screen.x - 1) * half * screen.x / screen.y, y = (2 * pixel.y / screen.y - 1) * half;
    return pose.at + pose.right * x + pose.up * y + pose.ahead * pixel.z;
}

Ray Camera::ScreenToRay(Vec2 pixel) const {
    const Vec3 from = ScreenToWorld({pixel.x, pixel.y, _near});
    return {from, Unit(ScreenToWorld({pixel.x, pixel.y, _near + 1}) - from)};
}

std::optional<Vec3> Camera::ScreenToPlane(Vec2 pixel, Vec3 onPlane, Vec3 normal) const {
    const Ray ray = ScreenToRay(pixel);
    const float towards = Dot(ray.direction, normal);
    if (std::abs(towards) < 1e-6f) return {};
    const float distance = Dot(onPlane - ray.origin, normal) / towards;
    return distance < 0 ? std::nullopt : std::optional(ray.origin + ray.direction * distance);
}

} // namespace Qz::Engine
