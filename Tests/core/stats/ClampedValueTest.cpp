#include "core/stats/ClampedValue.h"
#include "core/stats/StatListener.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

TEST(ClampedValue, ClampsItsNumberToTheBounds) {
    EXPECT_EQ(New<IClamped>(0, 10, 15)->Current(), 10);
    EXPECT_EQ(New<IClamped>(0, 10, -5)->Current(), 0);
    EXPECT_EQ(New<IClamped>(10, 0, 5)->Current(), 0);
}

TEST(ClampedValue, ReportsEachRealChangeOnce) {
    struct Case {
        const char* what;
        int current; // initial value, from 0 to 10
        void (*change)(IClamped& value);
        int min, max, expected, reports;
    };
    const Case cases[] = {
        {"a number beyond the maximum, which it already has", 10, [](IClamped& value) { value.SetCurrent(12); }, 0, 10,
         10, 0},
        {"a lower maximum", 8, [](IClamped& value) { value.SetMax(5); }, 0, 5, 5, 1},
        {"the same maximum", 8, [](IClamped& value) { value.SetMax(10); }, 0, 10, 8, 0},
        {"a minimum above the maximum", 5, [](IClamped& value) { value.SetMin(20); }, 20, 10, 20, 1},
        {"the same number and bounds", 10, [](IClamped& value) { value.Set(0, 10, 10); }, 0, 10, 10, 0},
        {"only a bound", 10, [](IClamped& value) { value.Set(0, 20, 10); }, 0, 20, 10, 1},
        {"everything", 10, [](IClamped& value) { value.Set(1, 20, 30); }, 1, 20, 20, 1},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        const Ref<IClamped> value = New<IClamped>(0, 10, each.current);
        const auto listener = Listen(value);
        each.change(*value);
        EXPECT_EQ(value->Min(), each.min);
        EXPECT_EQ(value->Max(), each.max);
        EXPECT_EQ(value->Current(), each.expected);
        EXPECT_EQ(listener->TakeReports(), each.reports);
    }
}

TEST(ClampedValue, ComparesOnlyWithNumbersOfItsType) {
    const Ref<FClamped> value = New<FClamped>(FixedPointNumber(0), FixedPointNumber(10), FixedPointNumber(5));
    EXPECT_GT(value->CompareTo(Value(FixedPointNumber(3))), 0);
    EXPECT_EQ(value->CompareTo(Value(FixedPointNumber(5))), 0);
    EXPECT_THROW(value->CompareTo(Value(3)), InvalidCastException);
    EXPECT_THROW(value->CompareTo(*value), InvalidCastException);
    EXPECT_THROW(value->CompareTo(Value()), NullReferenceException);
}

TEST(ClampedValue, DoesntKeepListenersAlive) {
    const Ref<IClamped> value = New<IClamped>(0, 10, 5);
    auto listener = Listen(value);
    const WeakRef<StatListener<int32_t>> dropped = listener;
    listener = nullptr;
    EXPECT_FALSE(dropped.IsAlive());
    value->SetCurrent(6);
}

} // namespace
} // namespace Qz::Core::Math
