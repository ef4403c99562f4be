#pragma once
// A colour that is the same on every machine: red, green, blue and alpha, each from 0 to 1.
//
//     QzColor gold = QzColor::Parse("#ffd700");        // or a name such as "red"; opaque by default
//     gold.HexString();                                // "ffd700ff"; rounds down, so a byte may be 1 too low
//     auto [h, s, v] = QzColor::RGBtoHSV(gold.r, gold.g, gold.b);      // h in degrees
//
// The components aren't clamped to 0..1.
#include "core/numbers/FixedPointNumber.h"
#include "runtime/types/TypeOf.h"

#include <array>

namespace Qz::Core {

struct QzColor {
    using FixedPointNumber = Math::FixedPointNumber;

    FixedPointNumber r, g, b, a;

    constexpr QzColor() = default;
    constexpr QzColor(FixedPointNumber initR, FixedPointNumber initG, FixedPointNumber initB,
                      FixedPointNumber initA = FixedPointNumber::One)
        : r(initR), g(initG), b(initB), a(initA) {}
    QzColor(double initR, double initG, double initB, double initA) noexcept : r(initR), g(initG), b(initB), a(initA) {}

    static void Describe(DescriptionOf<QzColor>& type);

    static const QzColor white, black, red, green, blue, cyan, gray, magenta, yellow, clear;

    static QzColor FromValue(uint32_t n); // 0xRRGGBBAA

    // Parses a name, or # and up to eight hexadecimal digits: one byte each for red, green, blue and alpha. Missing
    // colour components are 0, and a missing alpha is opaque. If the number of digits is odd, a leading zero is added:
    // "#fff" is "#0fff".
    static bool TryParse(std::string_view color, QzColor& result); // sets `result` to black if it isn't a colour
    static QzColor Parse(std::string_view color);                  // throws FormatException if it isn't a colour

    std::string HexString() const;

    using Triple = std::array<FixedPointNumber, 3>;
    static Triple RGBtoHSV(FixedPointNumber r, FixedPointNumber g, FixedPointNumber b);
    static Triple HSVtoRGB(FixedPointNumber h, FixedPointNumber s, FixedPointNumber v);

    bool operator==(const QzColor&) const = default;
    int32_t GetHashCode() const;

private:
    static constexpr FixedPointNumber Whole(int32_t number) { return FixedPointNumber(number); }
};

inline constexpr QzColor QzColor::white{Whole(1), Whole(1), Whole(1)};
inline constexpr QzColor QzColor::black{Whole(0), Whole(0), Whole(0)};
inline constexpr QzColor QzColor::red{Whole(1), Whole(0), Whole(0)};
inline constexpr QzColor QzColor::green{Whole(0), Whole(1), Whole(0)};
inline constexpr QzColor QzColor::blue{Whole(0), Whole(0), Whole(1)};
inline constexpr QzColor QzColor::cyan{Whole(0), Whole(1), Whole(1)};
inline constexpr QzColor QzColor::gray{FixedPointNumber::OneHalf, FixedPointNumber::OneHalf, FixedPointNumber::OneHalf};
inline constexpr QzColor QzColor::magenta{Whole(1), Whole(0), Whole(1)};
// Green is 0.92 and blue is 0.16, both rounded up.
inline constexpr QzColor QzColor::yellow{Whole(1), FixedPointNumber::CreateRaw(987842479),
                                         FixedPointNumber::CreateRaw(171798692)};
inline constexpr QzColor QzColor::clear{};

} // namespace Qz::Core
