#include "core/stats/ModifiedValue.h"
#include "core/stats/StatListener.h"
#include "runtime/types/Members.h"

#include <gmock/gmock.h>

namespace Qz::Core::Math {
namespace {

using enum EAccumulatorOp;
using testing::ElementsAre;
using testing::Pair;

constexpr EAccumulatorOp cAddThenMultiply[] = {Add, Multiply};

TEST(ModifiedValue, AppliesItsAccumulatorsInOrder) {
    struct Case {
        std::vector<EAccumulatorOp> ops;
        std::vector<std::pair<int, double>> modifiers; // index of the accumulator, and amount
        double base, expected;
        int rounded;
    };
    const Case cases[] = {
        {{}, {}, 10, 10, 10},
        {{Add, Multiply}, {}, 10, 10, 10},
        {{Add, Multiply}, {{0, 2}, {0, 3}, {1, 0.5}, {1, 0.25}}, 10, 26.25, 26},
        {{Multiply, Add}, {{0, 0.5}, {1, 2}}, 10, 17, 17},
        {{Multiply, Multiply}, {{0, 1}, {1, 1}}, 10, 40, 40},
        {{Multiply}, {{0, 0.5}}, -3, -4.5, -5},
        {{Multiply}, {{0, -2}}, 10, -10, -10},
        {{None}, {{0, 7}}, 10, 10, 10},
    };
    for (const Case& each : cases) {
        const auto exact = New<FModified>(FixedPointNumber(each.base), each.ops);
        const auto whole = New<IModified>(static_cast<int32_t>(each.base), each.ops);
        for (auto [index, amount] : each.modifiers) {
            exact->AddToAccumulator(index, FixedPointNumber(amount));
            whole->AddToAccumulator(index, FixedPointNumber(amount));
        }
        EXPECT_EQ(exact->Current().ToDouble(), each.expected);
        EXPECT_EQ(whole->Current(), each.rounded);
    }
}

TEST(ModifiedValue, ReportsChangesOfItsBaseAndModifiers) {
    const Ref<FModified> value = New<FModified>(FixedPointNumber(10), cAddThenMultiply);
    const auto listener = Listen(value);
    value->SetBase(value->Base());
    EXPECT_EQ(listener->TakeReports(), 1);

    const Ref<WeakToken> token = New<WeakToken>();
    value->AddToAccumulator(0, FixedPointNumber(5), token);
    EXPECT_EQ(listener->seen, 15);
    const auto quantity = value->AddToAccumulator(1, FixedPointNumber(1));
    EXPECT_EQ(listener->seen, 30);
    quantity->Parent()->Remove(quantity);
    token->Invoke();
    EXPECT_EQ(listener->seen, 10);
    EXPECT_EQ(listener->TakeReports(), 4);

    for (int wrong : {-1, 2})
        EXPECT_THROW(value->AddToAccumulator(wrong, FixedPointNumber(1)), ArgumentOutOfRangeException);
    EXPECT_EQ(listener->TakeReports(), 0);
}

TEST(ModifiedValue, ListsItsModifiersByAccumulator) {
    const Ref<FModified> value = New<FModified>(FixedPointNumber(10), cAddThenMultiply);
    value->AddToAccumulator(1, FixedPointNumber::OneHalf);
    value->AddToAccumulator(0, FixedPointNumber(2));
    value->AddToAccumulator(0, FixedPointNumber(3));
    EXPECT_THAT(value->Modifiers(), ElementsAre(Pair(Add, 2), Pair(Add, 3), Pair(Multiply, FixedPointNumber::OneHalf)));
    value->SetAccumulatorOps(cAddThenMultiply);
    EXPECT_EQ(value->Current(), 10);
}

// Loads the value in the same way as the serializer: creates an empty object, writes its fields, and calls
// PostDeserialize().
TEST(ModifiedValue, ReportsChangesAfterLoading) {
    const Ref<IModified> saved = New<IModified>(10, cAddThenMultiply);
    saved->AddToAccumulator(0, FixedPointNumber(2));
    saved->Evaluate();

    const Type& type = TypeOf<IModified>();
    const auto loaded = type.New().As<Ref<IModified>>();
    for (const Field& field : type.Fields()) field.Write(*loaded, field.Read(*saved));
    type.FindMethod("PostDeserialize")->Invoke(*loaded);
    EXPECT_EQ(loaded->Current(), 12);

    const auto listener = Listen(loaded);
    loaded->AddToAccumulator(0, FixedPointNumber(3));
    EXPECT_EQ(listener->seen, 15);
}

} // namespace
} // namespace Qz::Core::Math
