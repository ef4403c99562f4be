#include "toolkit/queries/Queries.h"

#include "runtime/collections/Dictionary.h"
#include "toolkit/containers/SafeDictionary.h"

#include <gmock/gmock.h>

#include <forward_list>
#include <list>
#include <span>

namespace Qz::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;
using List = std::vector<int32_t>;

constexpr auto cIsEven = [](int32_t n) { return n % 2 == 0; };
constexpr auto cTimesTen = [](int32_t n) { return n * 10; };
constexpr auto cSelf = [](int32_t n) { return n; };

struct Sevens {
    bool Next() { return true; }
    int32_t Current() const { return 7; }
};

template<class Query> std::string TextOf(const Query& letters) {
    std::string text;
    for (char letter : letters) text += letter;
    return text;
}

TEST(Queries, ReportTheirExactOrMaximumCount) {
    struct Counts {
        std::optional<int32_t> exact, max;
        bool operator==(const Counts&) const = default;
    };
    const auto of = [](const auto& query) { return Counts{query.TryGetCount(), query.TryGetMaxCount()}; };
    const auto exactly = [](int32_t count) { return Counts{count, count}; };
    const auto atMost = [](int32_t count) { return Counts{std::nullopt, count}; };

    const List four{1, 2, 3, 4};
    const Enumerable endless{Sevens()};
    EXPECT_EQ(of(ToEnumerable(List())), exactly(0));
    EXPECT_EQ(of(Where(four, cIsEven)), atMost(4));
    EXPECT_EQ(of(Select(four, cTimesTen)), exactly(4));
    EXPECT_EQ(of(Take(Where(four, cIsEven), 3)), atMost(3));
    EXPECT_EQ(of(Skip(Select(four, cTimesTen), 3)), exactly(1));
    EXPECT_EQ(of(Concat(four, Skip(four, 1))), exactly(7));
    EXPECT_EQ(of(Concat(four, Where(four, cIsEven))), atMost(8));
    EXPECT_EQ(of(Concat(four, endless)), Counts());
    EXPECT_EQ(of(Take(endless, 3)), Counts());
}

TEST(Queries, SlicesAreClampedToTheSource) {
    const std::string list = "abcde";
    const std::list<char> sequence(list.begin(), list.end());
    const struct {
        int32_t start, count;
        const char* expected;
    } parts[] = {{0, 3, "abc"}, {1, 2, "bc"}, {3, 97, "de"}, {3, INT32_MAX, "de"},
                 {10, 1, ""},   {0, -1, ""},  {-1, 3, "ab"}};
    for (const auto& [start, count, expected] : parts) {
        SCOPED_TRACE(testing::Message() << start << ", " << count);
        EXPECT_EQ(TextOf(TakeSlice(list, start, count)), expected);
        EXPECT_EQ(TextOf(TakeSlice(sequence, start, count)), expected);
        EXPECT_EQ(TakeSlice(list, start, count).TryGetCount(), std::string(expected).size());
        EXPECT_EQ(TakeSlice(sequence, start, count).TryGetCount(), std::string(expected).size());
    }

    const struct {
        int32_t start, end;
        const char* expected;
    } slices[] = {{1, -1, "bcd"}, {-2, 5, "de"}, {-9, 2, "ab"}, {0, -9, ""}, {3, 1, ""}};
    for (const auto& [start, end, expected] : slices) EXPECT_EQ(TextOf(Slice(list, start, end)), expected);
}

TEST(Queries, ReadNoMoreElementsThanNeeded) {
    int32_t steps = 0;
    struct Counting {
        int32_t* steps;
        bool Next() { return ++*steps <= 10; }
        int32_t Current() const { return *steps; }
    };
    const Enumerable source{Counting{&steps}};
    EXPECT_THAT(ToArray(TakeSlice(source, 2, 3)), ElementsAre(3, 4, 5));
    EXPECT_EQ(steps, 5);
    EXPECT_FALSE(Any(Take(source, 0)));
    EXPECT_EQ(steps, 5);
}

TEST(Queries, RunTheirFunctionsOnlyWhenRead) {
    const List list{1, 2, 3};
    int32_t calls = 0;
    const auto query = Select(list, [&](int32_t n) { return ++calls, n * 10; });
    EXPECT_EQ(Count(Skip(query, 1)), 2);
    EXPECT_EQ(calls, 0);
    EXPECT_THAT(ToArray(query), ElementsAre(10, 20, 30));
    EXPECT_EQ(calls, 3);
}

TEST(Queries, MayReadAListThatGrowsDuringIteration) {
    List all{1, 2, 3}, part{1, 2, 3};
    for (int32_t n : ToEnumerable(all))
        if (n < 3) all.push_back(n + 10);
    EXPECT_THAT(all, ElementsAre(1, 2, 3, 11, 12));
    List seen;
    for (int32_t n : Skip(part, 1)) {
        part.push_back(n); // Skip() ignores elements that are added later
        seen.push_back(n);
    }
    EXPECT_THAT(seen, ElementsAre(2, 3));
}

TEST(Queries, ReadAllKindsOfContainers) {
    const int32_t array[] = {1, 2};
    const Dictionary<std::string, int32_t> dictionary{{"a", 3}, {"b", 4}};
    const auto makeList = [] { return List{5, 6}; };
    const auto values = Select(dictionary, [](const auto& entry) { return entry.second; });
    const auto all = Concat(Concat(array, values), makeList()); // takes ownership of the temporary list
    EXPECT_THAT(ToArray(all), ElementsAre(1, 2, 3, 4, 5, 6));
    EXPECT_THAT(ToList(Where(all, cIsEven)), ElementsAre(2, 4, 6));
    EXPECT_EQ(Sum(std::span(array)), 3);

    const std::forward_list<int32_t> uncounted{7, 8};
    EXPECT_EQ(ToEnumerable(uncounted).TryGetMaxCount(), std::nullopt);
    EXPECT_THAT(ToArray(uncounted), ElementsAre(7, 8));
    const Collections::SafeDictionary<int32_t, int32_t> byNumber(Dictionary<int32_t, int32_t>{{5, 9}});
    EXPECT_THAT(ToArray(byNumber), ElementsAre(Pair(5, 9))); // SafeDictionary's operator[] takes a key, not an index
}

TEST(Queries, SearchAndAggregate) {
    const List list{1, 2, 3, 2}, none;
    const auto is = [](int32_t wanted) { return [=](int32_t n) { return n == wanted; }; };
    EXPECT_TRUE(Any(list, is(3)) && !Any(list, is(4)) && !Any(none, is(3)) && !Any(none) && Any(list));
    EXPECT_TRUE(All(none, is(3)) && !All(list, is(1)));
    EXPECT_EQ(Count(list, is(2)), 2);
    EXPECT_EQ(FindIndex(list, is(2)), 1);
    EXPECT_EQ(FindLastIndex(list, is(2)), 3);
    EXPECT_EQ(FindIndex(list, is(4)), -1);
    EXPECT_EQ(FindLastIndex(none, is(4)), -1);
    EXPECT_EQ(FirstOrNullable(list, cIsEven), 2);
    EXPECT_EQ(FirstOrNullable(none), std::nullopt);
    EXPECT_EQ(ForEachUntil(list, [](int32_t n) { return n != 3; }), 2);
    EXPECT_EQ(ForEachUntil(none, cIsEven), -1);

    EXPECT_EQ(Sum(List{INT32_MAX, 1}), INT32_MIN);
    EXPECT_EQ(Sum(Where(list, cIsEven), cTimesTen), 40);
    EXPECT_EQ(Aggregate(TakeSlice(list, 1, 2), std::string(">"),
                        [](std::string s, int32_t n) { return s + std::to_string(n); }),
              ">23");
    EXPECT_EQ(Min(List{5, 3}, 4, cSelf), 3);
    EXPECT_EQ(Min(List{5, 3}, 1, cSelf), 1);
    EXPECT_EQ(Min(none, 4, cSelf), 4);
    const std::vector<std::string> words{"ab", "cde", "fgh"};
    const auto length = [](const std::string& word) { return word.size(); };
    EXPECT_THAT(MaxOrDefaultSelected(words, length), Pair("cde", 3));
    EXPECT_THAT(MaxOrDefaultSelected(Take(words, 0), length), Pair("", 0));
}

TEST(Queries, CopySelectedOverwritesElements) {
    List target{0, 0, 0, 0};
    EXPECT_EQ(CopySelected(List{1, 2}, target, cTimesTen, 1), 2);
    EXPECT_THAT(target, ElementsAre(0, 10, 20, 0));
    EXPECT_EQ(CopySelected(List{3, 4, 5}, target, cTimesTen, 2, 1), 3);
    EXPECT_THAT(target, ElementsAre(0, 10, 30, 0));
    EXPECT_THROW(CopySelected(List{1, 2}, target, cTimesTen, 3), IndexOutOfRangeException);
    EXPECT_THROW(CopySelected(List{1, 2}, target, cTimesTen, -1), IndexOutOfRangeException);
}

} // namespace
} // namespace Qz::Core
