#include "core/stats/PrioritizedValue.h"
#include "core/stats/StatListener.h"

#include <gtest/gtest.h>

namespace Qz::Core::Math {
namespace {

TEST(PrioritizedValue, HasTheValueWithTheHighestPriority) {
    const Ref<FPrioritizedValue> value = New<FPrioritizedValue>();
    const Ref<WeakToken> token = New<WeakToken>();
    const auto low = value->Prioritize(5, 1);
    value->Prioritize(7, 3, token);
    EXPECT_EQ(value->Current(), 7);

    const auto listener = Listen(value);
    value->Prioritize(9, -10);
    EXPECT_EQ(listener->TakeReports(), 1);
    EXPECT_EQ(listener->seen, 7);
    EXPECT_THROW(value->Prioritize(8, 3, token), ArgumentException);
    EXPECT_EQ(listener->TakeReports(), 0);

    token->Invoke();
    token->Invoke();
    EXPECT_EQ(value->Current(), 5);
    value->Remove(low);
    value->Remove(low);
    EXPECT_EQ(value->Current(), 9);
    EXPECT_EQ(listener->TakeReports(), 2);
}

TEST(PrioritizedValue, HasNoCurrentValueWithoutProposals) {
    const Ref<IPrioritizedValue> value = New<IPrioritizedValue>();
    value->Remove(value->Prioritize(5, 1));
    EXPECT_TRUE(value->Empty());
    try {
        value->Current();
        FAIL();
    } catch (const InvalidOperationException& failure) {
        EXPECT_EQ(failure.Message(),
                  "Can't access 'Current' of prioritized value Qz.Core.Math.IPrioritizedValue with no members.");
    }
}

} // namespace
} // namespace Qz::Core::Math
