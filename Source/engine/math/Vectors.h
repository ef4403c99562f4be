#pragma once
#include "runtime/types/Describe.h"

namespace Qz::Engine {

struct Vec2 {
    static void Describe(DescriptionOf<Vec2>& type);
    float x = 0, y = 0;
    Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
    Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
    Vec2 operator*(Vec2 b) const { return {x * b.x, y * b.y}; }
    Vec2 operator*(float f) const { return {x * f, y * f}; }
    bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    static void Describe(DescriptionOf<Vec3>& type);
    float x = 0, y = 0, z = 0;
    Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    bool operator==(const Vec3&) const = default;
};

float Dot(Vec3 a, Vec3 b);
Vec3 Cross(Vec3 a, Vec3 b);
float Length(Vec3 v);
Vec3 Unit(Vec3 v); // returns a vector of length 1, or zero if `v` is zero

struct Vec4 {
    static void Describe(DescriptionOf<Vec4>& type);
    float x = 0, y = 0, z = 0, w = 0;
    Vec4 operator*(float f) const { return {x * f, y * f, z * f, w * f}; }
    Vec3 Xyz() const { return {x, y, z}; }
};

struct Color {
    static void Describe(DescriptionOf<Color>& type);
    float r = 1, g = 1, b = 1, a = 1;
    static Color FromHex(std::string hex); // "#ff8800", or "#ff880080" with alpha
    uint32_t Packed(float alpha) const;    // premultiplied, in the renderer's format
    bool operator==(const Color&) const = default;
};

struct Rect { // `min` is the lower left corner
    Vec2 min, size;
    Vec2 Center() const { return min + size * 0.5f; }
    bool Contains(Vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < min.x + size.x && p.y < min.y + size.y; }
};

// A transformation. The columns are its x, y and z axes, and its origin.
struct Matrix {
    Vec4 x{1, 0, 0, 0}, y{0, 1, 0, 0}, z{0, 0, 1, 0}, o{0, 0, 0, 1};

    Vec4 operator*(Vec4 v) const;
    Matrix operator*(const Matrix& b) const { return {*this * b.x, *this * b.y, *this * b.z, *this * b.o}; }
    Vec4 Place(Vec2 p) const { return *this * Vec4{p.x, p.y, 0, 1}; }
    std::optional<Vec2> FindOnPlane(Vec2 clip) const; // returns the point of the plane z = 0 that appears at `clip`
    std::optional<Matrix> Inverse() const;            // empty if not invertible; doesn't support perspective matrices
    Vec3 Angles() const;                              // the angles for which Turned() returns this rotation

    static Matrix Moved(Vec3 by);
    static Matrix Turned(Vec3 degrees); // rotates about x, then y, then z
    static Matrix Scaled(Vec2 by);
};

// Interpolates linearly from `a` (`t` = 0) to `b` (`t` = 1), and extrapolates beyond them.
inline float Lerp(float a, float b, float t) { return a + (b - a) * t; }
inline Vec2 Lerp(Vec2 a, Vec2 b, float t) { return a + (b - a) * t; }
inline Vec3 Lerp(Vec3 a, Vec3 b, float t) { return a + (b - a) * t; }
inline Color Lerp(const Color& a, const Color& b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
// Adds multiples of 360 degrees to the angles `to`, so that they are as close to `from` as possible.
Vec3 NearestTurn(Vec3 from, Vec3 to);

} // namespace Qz::Engine
