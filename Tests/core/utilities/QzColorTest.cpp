#include "core/utilities/QzColor.h"
#include "runtime/types/Value.h"

using namespace Qz;
using namespace Qz::Core;
using Math::FixedPointNumber;

namespace {

FixedPointNumber Byte(int32_t value) { return FixedPointNumber::Divide(value, 255); }

TEST(QzColor, ReadsNamesAndHexadecimalDigits) {
    const std::pair<const char*, QzColor> cases[] = {
        {"white", QzColor(1.0, 1.0, 1.0, 1.0)},
        {"grey", QzColor(0.5, 0.5, 0.5, 1.0)},
        {"yellow", QzColor(1.0, 0.92, 0.16, 1.0)},
        {"clear", QzColor(0.0, 0.0, 0.0, 0.0)},
        {"#ff0000", QzColor::red},
        {"#FF0000ff", QzColor::red},
        {"#ff", QzColor::red},
        {"#f", {Byte(15), Byte(0), Byte(0)}},
        {"#fff", {Byte(15), Byte(255), Byte(0)}},
        {"#01020304", {Byte(1), Byte(2), Byte(3), Byte(4)}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(QzColor::Parse(text), expected) << text;

    for (const char* text : {"", "#", "#123456789", "#gg0000", "#-1", "#0x1", "# 1", "White", "ff0000"}) {
        QzColor color = QzColor::white;
        EXPECT_FALSE(QzColor::TryParse(text, color)) << text;
        EXPECT_EQ(color, QzColor::black);
    }
    try {
        QzColor::Parse("pink");
        FAIL();
    } catch (const FormatException& failure) {
        EXPECT_EQ(failure.Message(), "'pink' is not a valid color");
    }
}

TEST(QzColor, WritesHexadecimalDigits) {
    EXPECT_EQ(QzColor::white.HexString(), "ffffffff");
    EXPECT_EQ(QzColor::Parse("#80808080").HexString(), "7f7f7f7f"); // fractions are truncated
    EXPECT_EQ(QzColor(1.5, -1.0, 0.0, 1.0).HexString(), "ff0000ff");
    EXPECT_EQ(Value(QzColor::white).ToString(), "Qz.Core.QzColor");
}

TEST(QzColor, ConvertsToHueSaturationAndValue) {
    const FixedPointNumber half = FixedPointNumber::OneHalf;
    auto whole = [](int32_t a, int32_t b, int32_t c) {
        return QzColor::Triple{FixedPointNumber(a), FixedPointNumber(b), FixedPointNumber(c)};
    };
    const std::pair<QzColor, QzColor::Triple> cases[] = {
        {QzColor::red, whole(0, 1, 1)},       {QzColor::green, whole(120, 1, 1)}, {QzColor::blue, whole(240, 1, 1)},
        {QzColor::magenta, whole(300, 1, 1)}, {QzColor::cyan, whole(180, 1, 1)},  {QzColor::black, whole(0, 0, 0)},
    };
    for (const auto& [color, hsv] : cases) {
        EXPECT_EQ(QzColor::RGBtoHSV(color.r, color.g, color.b), hsv) << color.HexString();
        EXPECT_EQ(QzColor::HSVtoRGB(hsv[0], hsv[1], hsv[2]), (QzColor::Triple{color.r, color.g, color.b}));
    }
    EXPECT_EQ(QzColor::RGBtoHSV(half, half, half), (QzColor::Triple{FixedPointNumber(), FixedPointNumber(), half}));
    EXPECT_EQ(QzColor::RGBtoHSV(-half, -half, FixedPointNumber())[0], FixedPointNumber(-1));
    EXPECT_EQ(QzColor::HSVtoRGB(FixedPointNumber(360), FixedPointNumber(1), FixedPointNumber(1)), whole(1, 0, 1));
}

} // namespace
