#include "core/stats/AccumulatedValue.h"
#include "core/stats/StatListener.h"

#include <gmock/gmock.h>

namespace Qz::Core::Math {
namespace {

using testing::ElementsAre;

TEST(AccumulatedValue, SumsItsQuantities) {
    const Ref<FAccumulated> sum = New<FAccumulated>();
    EXPECT_TRUE(sum->Empty());
    EXPECT_EQ(sum->Current(), 0);

    const auto listener = Listen(sum);
    sum->Accumulate(2);
    const Ref<AccumulatedQuantity> middle = sum->Accumulate(FixedPointNumber(3.5));
    sum->Accumulate(-1);
    sum->Accumulate(0);
    EXPECT_EQ(listener->TakeReports(), 4);
    EXPECT_EQ(listener->seen, FixedPointNumber(4.5));

    middle->Remove();
    EXPECT_EQ(sum->Current(), 1);
    middle->Remove();
    New<FAccumulated>()->Remove(middle);
    EXPECT_EQ(listener->TakeReports(), 1);
}

TEST(AccumulatedValue, RemovesTheGivenQuantityAmongEqualOnes) {
    const Ref<IAccumulated> sum = New<IAccumulated>();
    const auto first = sum->Accumulate(5);
    sum->Accumulate(7);
    const auto last = sum->Accumulate(5);
    sum->Remove(first);
    EXPECT_THAT(sum->Values(), ElementsAre(7, 5));
    sum->Remove(last);
    EXPECT_THAT(sum->Values(), ElementsAre(7));
}

TEST(AccumulatedValue, TokenRemovesItsQuantities) {
    const Ref<WeakToken> token = New<WeakToken>();
    const Ref<IAccumulated> sum = New<IAccumulated>();
    sum->Accumulate(5, token);
    sum->Accumulate(1);
    sum->Accumulate(6, token);
    New<IAccumulated>()->Accumulate(3, token); // destroyed before the token is invoked
    const auto listener = Listen(sum);
    token->Invoke();
    token->Invoke();
    EXPECT_EQ(sum->Current(), 1);
    EXPECT_EQ(listener->TakeReports(), 2);
}

TEST(AccumulatedValue, WrapsIntegersAndThrowsOnFixedPointOverflow) {
    const Ref<IAccumulated> integers = New<IAccumulated>();
    integers->Accumulate(2147483647);
    integers->Accumulate(1);
    EXPECT_EQ(integers->Current(), -2147483648);

    const Ref<FAccumulated> numbers = New<FAccumulated>();
    numbers->Accumulate(FixedPointNumber::MaxValue);
    numbers->Accumulate(FixedPointNumber::MaxValue);
    const auto tooMuch = numbers->Accumulate(FixedPointNumber::MaxValue);
    EXPECT_THROW(numbers->Current(), OverflowException);
    EXPECT_THROW(numbers->Current(), OverflowException);
    tooMuch->Remove();
    EXPECT_NO_THROW(numbers->Current());
}

TEST(ClampedAccumulated, ClampsTheSumToItsBounds) {
    struct Case {
        int min, max, total, shown;
    };
    for (const auto& [min, max, total, shown] : {Case{0, 10, -3, 0}, Case{0, 10, 4, 4}, Case{0, 10, 10, 10},
                                                 Case{0, 10, 12, 10}, Case{10, 0, 0, 0}, Case{10, 0, -1, 10}}) {
        const Ref<FClampedAccumulated> sum = New<FClampedAccumulated>(min, max);
        sum->Accumulate(total);
        EXPECT_EQ(sum->Current(), shown) << total;
        EXPECT_EQ(sum->UnboundValue(), total);
        EXPECT_EQ(sum->IsClamped(), shown != total);
    }
}

TEST(ClampedAccumulated, SetBoundsNeverReportsAMinimumAboveTheMaximum) {
    const Ref<IClampedAccumulated> sum = New<IClampedAccumulated>(0, 10);
    const Ref<WeakToken> holder = New<WeakToken>();
    sum->AddOnChangeCallback(
        {holder, [](WeakToken&, const Ref<IClampedAccumulated>& each) { EXPECT_LE(each->Min(), each->Max()); }});
    const auto listener = Listen(sum);
    sum->SetBounds(20, 30);
    sum->SetBounds(5, 8);
    EXPECT_EQ(listener->TakeReports(), 4);
    sum->SetBounds(5, 8);
    EXPECT_EQ(listener->TakeReports(), 0);
}

} // namespace
} // namespace Qz::Core::Math
