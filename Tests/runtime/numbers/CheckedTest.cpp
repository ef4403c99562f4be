#include "runtime/numbers/Checked.h"

#include "runtime/Exception.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Qz {
namespace {

template<class T> constexpr T cMin = std::numeric_limits<T>::min();
template<class T> constexpr T cMax = std::numeric_limits<T>::max();

TEST(Checked, TruncatesEveryDoubleWithoutFailing) {
    EXPECT_EQ(TruncateTo<int32_t>(-2147483648.9), cMin<int32_t>);
    EXPECT_EQ(TruncateTo<int32_t>(2147483647.9), cMax<int32_t>);
    for (double value : {2147483648.0, -2147483649.0, 1e300, std::nan(""), HUGE_VAL, -HUGE_VAL}) {
        EXPECT_EQ(TruncateTo<int32_t>(value), cMin<int32_t>) << value;
        EXPECT_EQ(TruncateTo<int64_t>(value * 0x1p32), cMin<int64_t>) << value;
    }
    EXPECT_EQ(TruncateTo<int8_t>(200.7), -56);
    EXPECT_EQ(TruncateTo<uint16_t>(-1.5), 65535);
    EXPECT_EQ(TruncateTo<uint8_t>(1e10), 0);
    EXPECT_EQ(TruncateTo<uint32_t>(4294967295.5), cMax<uint32_t>);
    EXPECT_EQ(TruncateTo<uint32_t>(-1.0), cMax<uint32_t>);
    EXPECT_EQ(TruncateTo<uint64_t>(-1.0), cMax<uint64_t>);
    EXPECT_EQ(TruncateTo<uint64_t>(0x1.8p63), 0xC000000000000000u);
    EXPECT_EQ(TruncateTo<uint64_t>(0x1p64), 0x8000000000000000u);
}

TEST(Checked, SaturatesAtTheEndsOfTheRange) {
    EXPECT_EQ(SaturateTo<int64_t>(1e300), cMax<int64_t>);
    EXPECT_EQ(SaturateTo<int64_t>(-HUGE_VAL), cMin<int64_t>);
    EXPECT_EQ(SaturateTo<uint16_t>(-5.0), 0);
    EXPECT_EQ(SaturateTo<int32_t>(-5.9), -5);
    EXPECT_EQ(SaturateTo<int32_t>(std::nan("")), 0);
}

TEST(Checked, ThrowsIfANumberDoesntFit) {
    EXPECT_EQ(CheckedTo<uint8_t>(255.9), 255);
    EXPECT_EQ(CheckedTo<uint8_t>(-0.9f), 0);
    EXPECT_EQ(CheckedTo<int64_t>(-0x1p63), cMin<int64_t>);
    EXPECT_EQ(CheckedTo<uint64_t>(int64_t{5}), 5u);
    EXPECT_EQ(CheckedTo<int8_t>(-128), -128);
    EXPECT_THROW(CheckedTo<uint8_t>(256.0), OverflowException);
    EXPECT_THROW(CheckedTo<uint8_t>(-1.0), OverflowException);
    EXPECT_THROW(CheckedTo<int64_t>(0x1p63), OverflowException);
    EXPECT_THROW(CheckedTo<int32_t>(std::nan("")), OverflowException);
    EXPECT_THROW(CheckedTo<uint64_t>(-1), OverflowException);
    EXPECT_THROW(CheckedTo<int64_t>(cMax<uint64_t>), OverflowException);
    EXPECT_THROW(CheckedTo<int8_t>(128), OverflowException);
}

TEST(Checked, DivisionThrowsOnOverflowAndZero) {
    EXPECT_EQ(CheckedDivide(-7, 2), -3);
    EXPECT_EQ(CheckedRemainder(-7, 2), -1);
    EXPECT_EQ(CheckedDivide(7, -1), -7);
    EXPECT_EQ(CheckedRemainder(cMin<int64_t>, int64_t{-1}), 0);
    EXPECT_THROW(CheckedDivide(cMin<int64_t>, int64_t{-1}), OverflowException);
    EXPECT_THROW(CheckedDivide<int8_t>(-128, -1), OverflowException);
    EXPECT_THROW(CheckedDivide(1u, 0u), DivideByZeroException);
    EXPECT_THROW(CheckedRemainder(1, 0), DivideByZeroException);
}

} // namespace
} // namespace Qz
