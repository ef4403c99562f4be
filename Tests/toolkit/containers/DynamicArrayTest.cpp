#include "core/containers/DynamicArray.h"
#include "Outcomes.h"
#include "runtime/objects/Ref.h"
#include "toolkit/containers/StackList.h"

using namespace Qz;
using namespace Qz::Core::Collections;
using testing::ElementsAre;

namespace {
bool IsEven(int number) { return number % 2 == 0; }
} // namespace

template<class List> class ArrayOperations : public testing::Test {};
using Lists = testing::Types<DynamicArray<int>, StackList_10<int>>;
TYPED_TEST_SUITE(ArrayOperations, Lists);

TYPED_TEST(ArrayOperations, EditsInPlace) {
    TypeParam list{1, 2, 3};
    list.Add(4) = 5;
    list.Insert(0, 7);
    list.Insert(5, 8);
    EXPECT_THAT(Listed(list), ElementsAre(7, 1, 2, 3, 5, 8));
    EXPECT_EQ(list.SwapBackAndRemove(0), 7);
    EXPECT_EQ(list.SwapBackAndRemove(4), 5);
    EXPECT_THAT(Listed(list), ElementsAre(8, 1, 2, 3));
    list.RemoveRange(1, 2);
    list.RemoveRange(9, 0);
    EXPECT_TRUE(list.Remove(3));
    EXPECT_FALSE(list.Remove(3));
    list.AddCount(2)[1] = 9;
    EXPECT_THAT(Listed(list), ElementsAre(8, 0, 9));

    EXPECT_THROW(list[3], IndexOutOfRangeException);
    EXPECT_THROW(list[-1], IndexOutOfRangeException);
    EXPECT_THROW(list.Insert(4, 0), IndexOutOfRangeException);
    EXPECT_THROW(list.RemoveAt(3), IndexOutOfRangeException);
    EXPECT_THROW(list.RemoveRange(2, 2), ArgumentOutOfRangeException);
    EXPECT_THROW(list.AddCount(-1), ArgumentOutOfRangeException);
    list.Clear();
    EXPECT_THROW(list.SwapBackAndRemove(0), IndexOutOfRangeException);
    EXPECT_EQ(list.Count(), 0);
}

TYPED_TEST(ArrayOperations, AddsAndInsertsElementsOfTheSameList) {
    TypeParam list{1, 2, 3};
    list.TrimExcess();
    EXPECT_EQ(list.InsertRange(1, list).size(), 3u);
    EXPECT_THAT(Listed(list), ElementsAre(1, 1, 2, 3, 2, 3));
    list.AddRange(list.AsSpan().subspan(3));
    for (int i = 0; i < 20; ++i) list.Add(list[0]);
    EXPECT_EQ(list.Count(), 29);
    EXPECT_EQ(list[8], 3);
}

TYPED_TEST(ArrayOperations, IterationIncludesElementsAddedMeanwhile) {
    TypeParam list{1, 2, 3};
    std::vector<int> seen;
    for (int each : list) {
        seen.push_back(each);
        if (seen.size() < 20) list.Add(each + 10);
    }
    EXPECT_EQ(seen.size(), 22u);
    EXPECT_EQ(seen.back(), list.Back());
}

TEST(DynamicArray, SearchesRangesInBothDirections) {
    const DynamicArray<int> list{5, 7, 5, 9};
    const auto isFive = [](int each) { return each == 5; };
    struct {
        int found, expected;
    } searches[]{{list.IndexOf(5), 0},
                 {list.IndexOf(5, 1), 2},
                 {list.IndexOf(5, 1, 1), -1},
                 {list.IndexOf(5, 4), -1},
                 {list.LastIndexOf(5), 2},
                 {list.LastIndexOf(5, 1), 0},
                 {list.LastIndexOf(5, 3, 1), -1},
                 {list.FindIndex(1, isFive), 2},
                 {list.FindLastIndex(isFive), 2},
                 {list.FindLastIndex(3, 2, isFive), 2},
                 {DynamicArray<int>().LastIndexOf(5), -1},
                 {DynamicArray<int>().IndexOf(5, 0, 5), -1},
                 {list.BinarySearch(8), ~3},
                 {list.BinarySearch(2, 2, 9), 3},
                 {list.BinarySearch(0, 2, 9), ~2}};
    for (size_t i = 0; i < std::size(searches); ++i) EXPECT_EQ(searches[i].found, searches[i].expected) << i;
    EXPECT_THROW(list.FindIndex(2, 3, isFive), ArgumentOutOfRangeException);
    EXPECT_THROW(list.FindLastIndex(1, 3, isFive), ArgumentOutOfRangeException);

    EXPECT_EQ(list.FindLast(IsEven), 0) << "without a match the result is zero";
    EXPECT_TRUE(DynamicArray<int>().TrueForAll(IsEven));
    EXPECT_FALSE(DynamicArray<int>().Exists(IsEven));
    EXPECT_THAT(Listed(list.FindAll(isFive)), ElementsAre(5, 5));
    EXPECT_THAT(Listed(list.ConvertAll([](int each) { return each * 2L; })), ElementsAre(10, 14, 10, 18));
}

TEST(DynamicArray, RemoveAllLosesNoElementIfThePredicateThrows) {
    DynamicArray<std::string> list{"a", "x", "b", "x", "c"};
    std::string asked;
    const auto isX = [&](const std::string& each) {
        asked += each;
        return each == "x";
    };
    EXPECT_EQ(list.RemoveAll(isX), 2);
    EXPECT_EQ(asked, "axbxc");
    EXPECT_EQ(list.RemoveAll(isX), 0);
    EXPECT_THAT(list.ToArray(), ElementsAre("a", "b", "c"));

    EXPECT_THROW(list.RemoveAll([](const std::string& each) -> bool {
        if (each == "c") throw InvalidOperationException();
        return each == "a";
    }),
                 InvalidOperationException);
    EXPECT_THAT(list.ToArray(), ElementsAre("b", "c"));
}

TEST(DynamicArray, SortsRanges) {
    const auto downwards = [](int a, int b) { return b - a; };
    DynamicArray<int> list{5, 4, 3, 2};
    list.Sort(1);
    EXPECT_THAT(Listed(list), ElementsAre(5, 2, 3, 4));
    list.Sort(1, downwards);
    EXPECT_THAT(Listed(list), ElementsAre(5, 4, 3, 2));
    list.Sort(1, 10);
    list.Sort(5, 2);
    list.Sort(4, 0);
    list.Sort(1, 2, downwards);
    EXPECT_THAT(Listed(list), ElementsAre(5, 3, 2, 4));
    list.Sort();
    list.Reverse(1, 3);
    EXPECT_THAT(Listed(list), ElementsAre(2, 5, 4, 3));
}

namespace {
// An element whose destructor changes the list that holds it.
struct Leaver : Object {
    explicit Leaver(DynamicArray<Ref<Leaver>>& l) : list(l) {}
    ~Leaver() override { list.Insert(0, nullptr); }
    DynamicArray<Ref<Leaver>>& list;
};
} // namespace

TEST(DynamicArray, ElementDestructorsMayChangeTheList) {
    using List = DynamicArray<Ref<Leaver>>;
    void (*const removals[])(List&){[](List& list) { list.RemoveAt(1); }, [](List& list) { list.RemoveRange(0, 3); },
                                    [](List& list) { list.RemoveAll([](auto& each) { return bool(each); }); },
                                    [](List& list) { list.Clear(); }};
    for (auto remove : removals) {
        List list;
        for (int i = 0; i < 4; ++i) list.Add(New<Leaver>(list));
        list.TrimExcess();
        remove(list);
        EXPECT_EQ(list.Count(), 4);
        EXPECT_FALSE(list[0]);
        while (list.Exists([](auto& each) { return bool(each); }))
            list.RemoveAll([](auto& each) { return bool(each); });
    }
}
