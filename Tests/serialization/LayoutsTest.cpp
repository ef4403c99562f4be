// Tests the serialization of types from lower layers (versions/Layouts.h).
#include "core/containers/IdMap.h"
#include "core/helpers/Either.h"
#include "core/localization/LocalizedString.h"
#include "core/random/LCGRandom.h"
#include "core/stats/ModifiedStat.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "core/stats/StatListener.h"
#include "core/utilities/QzBindable.h"
#include "runtime/collections/HashSet.h"
#include "serialization/SerializationUtil.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::Serialization;

// Runs each test twice: once with direct loads, and once with value trees.
class StoredValues : public testing::TestWithParam<bool> {
protected:
    template<class T> T StoreAndLoad(const T& value) {
        const std::string text = SerializationUtil::SerializeToBase64(value);
        T loaded = SerializationUtil::DeserializeFromBase64<T>(text, GetParam());
        EXPECT_EQ(SerializationUtil::SerializeToBase64(loaded), text);
        return loaded;
    }
};
INSTANTIATE_TEST_SUITE_P(, StoredValues, testing::Values(true, false),
                         [](const auto& info) { return info.param ? "Directly" : "ThroughTheTree"; });

template<class Type> static std::string MembersOf() {
    std::string names;
    for (const MemberVersionInfo& member : TypeRegistry::CurrentVersion(TypeOf<Type>()).members)
        names += (names.empty() ? "" : " ") + member.name;
    return names;
}

TEST(Layouts, StoreMembersInAFixedOrder) {
    EXPECT_EQ(MembersOf<FModified>(), "_accumulators _cachedCurrent _baseValue");
    EXPECT_EQ(MembersOf<AccumulatedQuantityOf<int32_t>>(), "Amount _parent");
    EXPECT_EQ(MembersOf<LCGRandom>(), "_offset _scalar _currentSeed");
    EXPECT_EQ((MembersOf<Either<int32_t, std::string>>()), "_isLeft _left _right");
    EXPECT_EQ((MembersOf<std::tuple<int32_t, bool>>()), "Item1 Item2");
}

TEST_P(StoredValues, AreTheSameAfterLoading) {
    using Anything = std::tuple<int32_t, std::string, std::vector<bool>>;
    EXPECT_EQ(StoreAndLoad(Anything{5, "x", {true, false, true}}), (Anything{5, "x", {true, false, true}}));
    EXPECT_EQ((StoreAndLoad(Either<int32_t, std::string>("x"))), (Either<int32_t, std::string>("x")));
    EXPECT_EQ((StoreAndLoad(HashSet<std::string>{"b", "a"})), (HashSet<std::string>{"b", "a"}));
    EXPECT_EQ((StoreAndLoad(Dictionary<int32_t, std::optional<std::string>>{{5, "x"}, {4, {}}})),
              (Dictionary<int32_t, std::optional<std::string>>{{4, {}}, {5, "x"}}));
    EXPECT_EQ(StoreAndLoad(New<QzBindable<std::string>>("x"))->GetValue(), "x");
    EXPECT_EQ(StoreAndLoad(LocalizedString::CreateFromId(7))->ID(), 7);
}

TEST_P(StoredValues, ContinueFromTheirStoredState) {
    Ref<LCGRandom> random = New<LCGRandom>(5);
    random->Int();
    EXPECT_EQ(StoreAndLoad(random)->Int(), Ref<LCGRandom>(random)->Int());

    Collections::IdMap<int32_t, std::string> names;
    const int32_t ann = names.Add("Ann"), bob = names.Add("Bob");
    names.Remove(ann);
    auto loaded = StoreAndLoad(names);
    EXPECT_EQ(loaded[bob], "Bob");
    EXPECT_FALSE(loaded.IsValidKey(ann));
    EXPECT_EQ(loaded.Add("Cat"), names.Add("Cat"));
}

// Stats update their cached value before they are serialized, and observe their inputs again after they are loaded.
TEST_P(StoredValues, IncludeTheCurrentValuesOfStats) {
    Ref<IAccumulated> total = New<IAccumulated>();
    total->Accumulate(5);
    EXPECT_EQ(StoreAndLoad(total)->Current(), 5);

    Ref<IPrioritizedValue> value = New<IPrioritizedValue>();
    EXPECT_TRUE(StoreAndLoad(value)->Empty());
    value->Prioritize(5, 3);
    value->Prioritize(7, 1);
    EXPECT_EQ(StoreAndLoad(value)->Current(), 5);
}

// After a load, a modifier can still be removed through its quantity, regardless of whether the quantity or the stat
// was serialized first.
TEST_P(StoredValues, IncludeModifiersThatCanStillBeRemoved) {
    using Quantity = Ref<AccumulatedQuantity>;
    const auto number = [](double of) { return FixedPointNumber(of); };
    const EAccumulatorOp ops[] = {EAccumulatorOp::Add, EAccumulatorOp::Multiply};
    const auto maximumOf = [](const Ref<FPoolStat>& pool) {
        return TypeOf<FPoolStat>().FindField("_max")->Read(*pool).As<Ref<FModified>>();
    };

    const Ref<FPoolStat> pool = New<FPoolStat>(number(0), number(100), number(100), ops);
    const Quantity gift = maximumOf(pool)->AddToAccumulator(0, number(20));
    pool->AddToAccumulator(1, number(0.5), {}, EAdjustAccumulators::Max, true);
    ASSERT_EQ(pool->Max(), 180);
    ASSERT_EQ(pool->Current(), 160);
    const auto check = [&](const Ref<FPoolStat>& loaded, const Quantity& loadedGift) {
        EXPECT_EQ(loaded->Max(), 180);
        EXPECT_EQ(loaded->Current(), 160);
        EXPECT_EQ(maximumOf(loaded)->Modifiers(), maximumOf(pool)->Modifiers());
        const auto listener = Listen(loaded);
        loadedGift->Remove();
        EXPECT_EQ(loaded->Max(), 150);
        EXPECT_EQ(listener->seen, 150);
        EXPECT_EQ(listener->TakeReports(), 1);
    };
    const auto [poolFirst, itsGift] = StoreAndLoad(std::tuple(pool, gift));
    check(poolFirst, itsGift);
    const auto [giftFirst, itsPool] = StoreAndLoad(std::tuple(gift, pool));
    check(itsPool, giftFirst);

    const Ref<IModifiedStat> stat = New<IModifiedStat>(0, 10, 8, ops);
    const auto [loaded, bonus] = StoreAndLoad(std::tuple(stat, Quantity(stat->AddToAccumulator(0, number(5)))));
    EXPECT_EQ(loaded->Current(), 10);
    const auto listener = Listen(loaded);
    bonus->Remove();
    EXPECT_EQ(listener->seen, 8);
}
