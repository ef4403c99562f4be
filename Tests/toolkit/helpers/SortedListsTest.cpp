#include "toolkit/helpers/BinarySearch.h"
#include "toolkit/helpers/Buckets.h"
#include "toolkit/helpers/LinkedLists.h"
#include "toolkit/helpers/Packing.h"
#include "toolkit/helpers/SpanSort.h"

#include <gmock/gmock.h>

#include <cmath>
#include <random>

namespace Qz::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;
using List = std::vector<int32_t>;

TEST(BinarySearch, FindsAMatchOrTheIndexToInsertAt) {
    const struct {
        List list;
        int32_t wanted, expected;
    } cases[] = {{{1, 3, 5, 7}, 5, 2},  {{1, 3, 5, 7}, 4, ~2}, {{1, 3, 5, 7}, 0, ~0},
                 {{1, 3, 5, 7}, 9, ~4}, {{2, 2, 2, 2}, 2, 2},  {{}, 5, ~0}};
    const auto difference = [](int32_t a, int32_t b) { return a - b; };
    for (const auto& [list, wanted, expected] : cases) {
        EXPECT_EQ(BinarySearch(list, wanted), expected);
        EXPECT_EQ(BinarySearch(list, wanted, difference), expected);
        EXPECT_EQ(BinarySearch(list, [&](int32_t element) { return wanted - element; }), expected);
    }
    EXPECT_EQ(BinarySearch(List{1, 3, 5, 7}, 7, difference, 1, 2), ~3);
}

TEST(BinarySearch, ChecksRanges) {
    const struct {
        int32_t start, count;
        const char* name;
    } cases[] = {{-1, 1, "start"}, {2, 1, "start"}, {0, 0, "count"}, {1, 2, "count"}, {1, INT32_MAX, "count"}};
    for (const auto& [start, count, name] : cases) {
        try {
            BinarySearch(
                List{1, 2}, 1, [](int32_t a, int32_t b) { return a - b; }, start, count);
            ADD_FAILURE() << start << ", " << count;
        } catch (const ArgumentOutOfRangeException& failure) {
            EXPECT_EQ(failure.ParamName(), name);
        }
    }
}

TEST(SpanSort, SortsListsInAnyOrder) {
    std::mt19937 random(7);
    for (int32_t size : {0, 1, 2, 3, 4, 5, 50, 1000}) {
        for (int32_t range : {2, 10, 100000}) {
            std::vector<uint32_t> ids(static_cast<size_t>(size));
            for (uint32_t& id : ids) id = random() % static_cast<uint32_t>(range) - 1; // some exceed INT32_MAX
            auto expected = ids;
            std::sort(expected.begin(), expected.end());
            Sort(std::span(ids));
            EXPECT_EQ(ids, expected);
        }
    }
    // The worst case: each partition splits off a single element, so there are as many pending ranges as elements.
    List falling(3000);
    for (size_t i = 0; i < falling.size(); ++i) falling[i] = -static_cast<int32_t>(i);
    Sort(std::span(falling));
    EXPECT_TRUE(std::is_sorted(falling.begin(), falling.end()));
}

TEST(SpanSort, ComparesSortedElementsOnlyOnce) {
    int32_t comparisons = 0;
    const auto count = [&](int32_t a, int32_t b) { return ++comparisons, a - b; };
    List sorted{1, 2, 3, 4, 5};
    Sort(std::span(sorted), count);
    EXPECT_EQ(comparisons, 4);

    List part{9, 3, 2, 0};
    Sort(std::span(part), 1, 2);
    EXPECT_THAT(part, ElementsAre(9, 2, 3, 0));
    EXPECT_THROW(Sort(std::span(part), 3, 2), ArgumentOutOfRangeException);

    // The sort must terminate even if the comparison never returns 0.
    List equal{2, 1, 1, 1, 2, 1};
    Sort(std::span(equal), [](int32_t a, int32_t b) { return a < b ? -1 : 1; });
    EXPECT_THAT(equal, ElementsAre(1, 1, 1, 1, 2, 2));
}

TEST(Packing, TakesTheLargestFirstUnlessAllFit) {
    const std::vector<std::pair<char, int64_t>> items{{'a', 5}, {'b', 3}, {'c', 4}, {'d', 3}};
    EXPECT_THAT(GetPackingSubset(items, 8), ElementsAre(Pair('a', 5), Pair('b', 3)));
    EXPECT_THAT(GetPackingSubset(items, 4), ElementsAre(Pair('c', 4)));
    EXPECT_EQ(GetPackingSubset(items, 15), items);
    EXPECT_THAT(GetPackingSubset<char>({{'a', INT64_MAX}, {'b', INT64_MAX}}, INT64_MAX),
                ElementsAre(Pair('a', INT64_MAX)));
}

TEST(LinkedLists, InsertAfterEqualElementsAndPopFromTheFront) {
    std::list<std::pair<int32_t, char>> list{{1, 'a'}, {2, 'a'}, {3, 'a'}};
    const auto byNumber = [](const auto& a, const auto& b) { return a.first - b.first; };
    for (int32_t number : {2, 0, 9}) EXPECT_EQ(*SortedInsert(list, {number, 'b'}, byNumber), std::pair(number, 'b'));
    std::string order;
    while (!list.empty()) {
        const auto [number, letter] = PopFirst(list);
        order += std::to_string(number) + letter;
    }
    EXPECT_EQ(order, "0b1a2a2b3a9b");
    EXPECT_THROW(PopFirst(list), InvalidOperationException);
}

TEST(Buckets, CountTheBoundsThatAValueHasReached) {
    const std::pair<int32_t, int32_t> cases[] = {{5, 0}, {10, 1}, {15, 1}, {20, 3}, {99, 4}};
    for (const auto& [value, bucket] : cases) EXPECT_EQ(Bucket(List{10, 20, 20, 30}, value), bucket);
    EXPECT_THAT(ToStrings(std::vector<std::optional<int32_t>>{7, {}}), ElementsAre("7", "<null>"));
    EXPECT_THAT(ToStrings(std::vector<Value>{7, {}}), ElementsAre("7", "<null>"));
}

} // namespace
} // namespace Qz::Core
