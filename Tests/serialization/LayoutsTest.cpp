// Types of the lower layers, which say nothing of how they are stored.
#include "core/containers/IdMap.h"
#include "core/helpers/Either.h"
#include "core/localization/LocalizedString.h"
#include "core/random/LCGRandom.h"
#include "core/stats/AccumulatedValue.h"
#include "core/stats/PoolStat.h"
#include "core/stats/PrioritizedValue.h"
#include "core/utilities/QzBindable.h"
#include "runtime/collections/HashSet.h"
#include "serialization/SerializationUtil.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Math;
using namespace Qz::Serialization;

template<class T> static T Again(const T& value) {
    const std::string text = SerializationUtil::SerializeToBase64(value);
    T loaded = SerializationUtil::DeserializeFromBase64<T>(text, true);
    EXPECT_EQ(SerializationUtil::SerializeToBase64(loaded), text);
    return loaded;
}

template<class Type> static std::string MembersOf() {
    std::string names;
    for (const MemberVersionInfo& member : TypeRegistry::CurrentVersion(TypeOf<Type>()).members)
        names += (names.empty() ? "" : " ") + member.name;
    return names;
}

TEST(Layouts, StoreMembersInTheirOrder) {
    EXPECT_EQ(MembersOf<FModified>(), "_accumulators _cachedCurrent _baseValue");
    EXPECT_EQ(MembersOf<AccumulatedQuantityOf<int32_t>>(), "Amount _parent");
    EXPECT_EQ(MembersOf<LCGRandom>(), "_offset _scalar _currentSeed");
    EXPECT_EQ((MembersOf<Either<int32_t, std::string>>()), "_isLeft _left _right");
    EXPECT_EQ((MembersOf<std::tuple<int32_t, bool>>()), "Item1 Item2");
}

TEST(Layouts, RebuildValues) {
    using Anything = std::tuple<int32_t, std::string, std::vector<bool>>;
    EXPECT_EQ(Again(Anything{5, "x", {true, false, true}}), (Anything{5, "x", {true, false, true}}));
    EXPECT_EQ((Again(Either<int32_t, std::string>("x"))), (Either<int32_t, std::string>("x")));
    EXPECT_EQ((Again(HashSet<std::string>{"b", "a"})), (HashSet<std::string>{"b", "a"}));
    EXPECT_EQ((Again(Dictionary<int32_t, std::optional<std::string>>{{5, "x"}, {4, {}}})),
              (Dictionary<int32_t, std::optional<std::string>>{{4, {}}, {5, "x"}}));
    EXPECT_EQ(Again(New<QzBindable<std::string>>("x"))->GetValue(), "x");
    EXPECT_EQ(Again(LocalizedString::CreateFromId(7))->ID(), 7);
}

TEST(Layouts, GoOnWhereTheyStood) {
    Ref<LCGRandom> random = New<LCGRandom>(5);
    random->Int();
    EXPECT_EQ(Again(random)->Int(), Ref<LCGRandom>(random)->Int());

    Collections::IdMap<int32_t, std::string> names;
    const int32_t ann = names.Add("Ann"), bob = names.Add("Bob");
    names.Remove(ann);
    auto loaded = Again(names);
    EXPECT_EQ(loaded[bob], "Bob");
    EXPECT_FALSE(loaded.IsValidKey(ann));
    EXPECT_EQ(loaded.Add("Cat"), names.Add("Cat"));
}

// What a stat listens to isn't stored, and what it remembers is brought up to date before.
TEST(Layouts, KeepStatsAlive) {
    Ref<FPoolStat> pool = New<FPoolStat>(FixedPointNumber(0), FixedPointNumber(10), FixedPointNumber(8),
                                         std::vector{EAccumulatorOp::Add});
    Ref<FPoolStat> loaded = Again(pool);
    EXPECT_EQ(loaded->Current(), 8);
    loaded->AddToAccumulator(0, FixedPointNumber(-5), {}, EAdjustAccumulators::Max);
    EXPECT_EQ(loaded->Current(), 5);

    Ref<IAccumulated> total = New<IAccumulated>();
    auto quantity = total->Accumulate(5);
    EXPECT_EQ(Again(total)->Current(), 5);

    Ref<IPrioritizedValue> value = New<IPrioritizedValue>();
    EXPECT_TRUE(Again(value)->Empty());
}
