#pragma once
// Axis-aligned rectangles. FAABB stores the centre and half the size as fixed-point numbers; MinMaxAABB stores two
// corners as 16-bit integers.
//
//     FAABB box({x, y}, {width, height});
//     box.Encapsulate(point);                      // grows to include the point
//     box.IsInside(point), box.Intersects(other)   // edges and corners count as inside
//     MinMaxAABB cells = MinMaxAABB::FromAABB(box);      // the smallest one that contains `box`
//
// 16-bit corners wrap on overflow. Sizes aren't validated: a box with a negative size contains no points.
#include "core/vectors/Vector2.h"

namespace Qz::Core::Math {

struct FAABB;

template<class T> struct Corners {
    Vector2<T> bl, br, tr, tl; // bottom left, then counterclockwise
};

struct MinMaxAABB {
    Vector2<int16_t> Min, Max;

    Vector2<int16_t> Size() const { return Max - Min; }
    Vector2<int16_t> Extent() const { return Halved(Size()); } // rounded down, like Center
    Vector2<int16_t> Center() const { return Halved(Max + Min); }
    Vector2<FixedPointNumber> RealSize() const { return ToFVector2(Size()); }
    Vector2<FixedPointNumber> RealExtent() const { return RealSize() * FixedPointNumber::OneHalf; }
    Vector2<FixedPointNumber> RealCenter() const { return ToFVector2(Max + Min) * FixedPointNumber::OneHalf; }

    void Encapsulate(const Vector2<int16_t>& point);
    void Encapsulate(const MinMaxAABB& box);
    // Moves each side outwards by `amount`, truncated to 16 bits.
    void Expand(int32_t amount) { Expand(Vector2<int16_t>(static_cast<int16_t>(amount))); }
    void Expand(const Vector2<int16_t>& amount);
    bool IsInside(const Vector2<int16_t>& point) const;
    Corners<int16_t> GetVertices() const { return {Min, {Max.x, Min.y}, Max, {Min.x, Max.y}}; }

    static MinMaxAABB FromAABB(const FAABB& box);
    // Returns the smallest box that contains both, even if the corners of `rhs` are swapped.
    static MinMaxAABB Add(const MinMaxAABB& lhs, const MinMaxAABB& rhs);

    static Vector2<int16_t> VMin(const Vector2<int16_t>& lhs, const Vector2<int16_t>& rhs);
    static Vector2<int16_t> VMax(const Vector2<int16_t>& lhs, const Vector2<int16_t>& rhs);
    static Vector2<FixedPointNumber> ToFVector2(const Vector2<int16_t>& v);
    static Vector2<int16_t> ToVector2Short(const Vector2<FixedPointNumber>& v); // rounded down
    static Vector2<int16_t> ToVector2ShortCeiling(const Vector2<FixedPointNumber>& v);

private:
    static Vector2<int16_t> Halved(const Vector2<int16_t>& v);
};

struct FAABB {
    Vector2<FixedPointNumber> Center, Extents;

    FAABB() = default;
    FAABB(const Vector2<FixedPointNumber>& center, const Vector2<FixedPointNumber>& size)
        : Center(center), Extents(size * FixedPointNumber::OneHalf) {}
    explicit FAABB(const MinMaxAABB& box) : Center(box.RealCenter()), Extents(box.RealExtent()) {}
    static FAABB FromMinMax(const MinMaxAABB& box) { return FAABB(box); }

    Vector2<FixedPointNumber> Min() const { return Center - Extents; }
    Vector2<FixedPointNumber> Max() const { return Center + Extents; }
    Vector2<FixedPointNumber> Size() const { return Extents * FixedPointNumber(2); }

    // If the size can't be halved exactly, Max() is less than `max` by the lowest bit.
    void SetMinMax(const Vector2<FixedPointNumber>& min, const Vector2<FixedPointNumber>& max);
    void Encapsulate(const Vector2<FixedPointNumber>& point) { SetMinMax(VMin(Min(), point), VMax(Max(), point)); }
    void Encapsulate(const FAABB& box);
    // Moves each side outwards by half of `amount`.
    void Expand(FixedPointNumber amount) { Expand(Vector2<FixedPointNumber>(amount)); }
    void Expand(const Vector2<FixedPointNumber>& amount) { Extents = Extents + amount * FixedPointNumber::OneHalf; }
    bool IsInside(const Vector2<FixedPointNumber>& point) const;
    bool IsInside(const Vector2<int16_t>& point) const { return IsInside(MinMaxAABB::ToFVector2(point)); }
    bool Intersects(const FAABB& box) const;
    Corners<FixedPointNumber> GetVertices() const;

    static Vector2<FixedPointNumber> VMin(const Vector2<FixedPointNumber>& lhs, const Vector2<FixedPointNumber>& rhs);
    static Vector2<FixedPointNumber> VMax(const Vector2<FixedPointNumber>& lhs, const Vector2<FixedPointNumber>& rhs);
};

} // namespace Qz::Core::Math
