#include "core/algorithms/Sorting.h"

#include "runtime/Exception.h"
#include "toolkit/algorithms/PrimeHelper.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <numeric>
#include <random>

namespace Qz::Core::Algorithms {
namespace {

using testing::ElementsAre;

using Card = std::pair<int, int>; // a rank, and the index before the sort
int32_t ByRank(const Card& a, const Card& b) { return a.first - b.first; }

// Both sort functions, so that tests can iterate over them.
template<class T> using Sort = void (*)(std::vector<T>&, int32_t (*)(const T&, const T&));
template<class T>
constexpr Sort<T> cSorts[] = {
    [](std::vector<T>& list, auto compare) { MergeSort(list, compare); },
    [](std::vector<T>& list, auto compare) { QuickSort(list, compare); },
};

TEST(Sorting, KeepsEqualElementsInTheirOrder) {
    std::mt19937 random(3);
    for (int size = 0; size < 60; ++size) {
        for (int ranks : {1, 3, 1000}) {
            std::vector<Card> cards;
            for (int i = 0; i < size; ++i) cards.emplace_back(random() % ranks, i);
            std::vector<Card> expected = cards;
            std::sort(expected.begin(), expected.end());
            for (auto sort : cSorts<Card>) {
                std::vector<Card> sorted = cards;
                sort(sorted, ByRank);
                ASSERT_EQ(sorted, expected);
            }
        }
    }
}

TEST(Sorting, ComparesInAFixedOrder) {
    using Pairs = std::vector<std::pair<int, int>>;
    struct {
        std::vector<int> list;
        Pairs compared;
    } cases[] = {
        {{1, 1}, {{1, 1}}},
        {{1, 2, 3}, {{1, 2}, {3, 1}, {3, 2}}},
        {{1, 3, 2}, {{1, 3}, {2, 1}, {2, 3}}},
        {{2, 3, 1}, {{2, 3}, {1, 2}}},
        {{2, 2, 3}, {{2, 2}, {3, 2}}},
        {{2, 2, 1}, {{2, 2}, {1, 2}}},
        {{3, 2, 1}, {{3, 2}, {1, 2}}},
        {{3, 1, 2}, {{3, 1}, {2, 1}, {2, 3}}},
        {{2, 1, 3}, {{2, 1}, {3, 1}, {3, 2}}},
        {{1, 2, 3, 4}, {{1, 2}, {2, 3}, {3, 4}}},
        {{3, 1, 2, 5, 4},
         {{3, 1}, // the pivot is 1
          {3, 1},
          {1, 1},
          {2, 1},
          {5, 1},
          {4, 1}, //
          {3, 2}, // the next pivot is 2
          {3, 2},
          {2, 2},
          {5, 2},
          {4, 2}, //
          {3, 5},
          {4, 3},
          {4, 5}}},
    };
    for (auto& [list, expected] : cases) {
        Pairs compared;
        std::vector<int> sorted = list;
        QuickSort(sorted, [&](int a, int b) {
            compared.emplace_back(a, b);
            return a - b;
        });
        EXPECT_TRUE(std::is_sorted(sorted.begin(), sorted.end()));
        EXPECT_EQ(compared, expected) << testing::PrintToString(list);
    }
}

TEST(Sorting, SortsOnlyTheGivenRange) {
    std::vector<int> numbers{9, 8, 7, 6, 5, 4, 3};
    MergeSort(numbers, 1, 5);
    EXPECT_THAT(numbers, ElementsAre(9, 4, 5, 6, 7, 8, 3));

    struct {
        int32_t index, count;
        const char* wrong;
    } cases[] = {{0, 0, ""},      {7, 0, "index"},  {-1, 1, "index"},       {8, 1, "index"},
                 {7, 1, "count"}, {0, -1, "count"}, {1, INT32_MAX, "count"}};
    for (const auto& [index, count, wrong] : cases) {
        std::string named;
        try {
            QuickSort(numbers, index, count);
        } catch (const ArgumentOutOfRangeException& failure) {
            named = failure.ParamName();
        }
        EXPECT_EQ(named, wrong) << index << ", " << count;
    }
}

TEST(Sorting, KeepsAllElementsDespiteBadComparisons) {
    std::vector<int> numbers(100);
    std::iota(numbers.begin(), numbers.end(), 0);
    std::vector<int> expected = numbers;
    std::shuffle(numbers.begin(), numbers.end(), std::mt19937(5));
    numbers.insert(numbers.end(), {0, 0, 0, 0});
    expected.insert(expected.begin(), {0, 0, 0, 0});

    for (auto sort : cSorts<int>) {
        std::vector<int> sorted = numbers;
        sort(sorted, [](const int& a, const int& b) { return a < b ? -1 : 1; }); // never 0, even for equal numbers
        EXPECT_EQ(sorted, expected);

        static int sLeft;
        for (int calls : {0, 20, 90, 300}) {
            sLeft = calls;
            std::vector<int> stopped = numbers;
            auto compareOrThrow = [](const int& a, const int& b) {
                if (sLeft-- == 0) throw FormatException();
                return a - b;
            };
            EXPECT_THROW(sort(stopped, compareOrThrow), FormatException);
            EXPECT_THAT(stopped, testing::UnorderedElementsAreArray(numbers));
        }
    }
}

TEST(Sorting, SortsStringsAlphabetically) {
    std::vector<std::string> names{"Zoo", "apple", "_id", "Äpfel", "Apple", "1st"};
    MergeSort(names);
    EXPECT_THAT(names, ElementsAre("_id", "1st", "Äpfel", "apple", "Apple", "Zoo"));
}

TEST(Sorting, PutsNotANumberFirst) {
    std::vector<double> floats{2.5, NAN, -1, 7, NAN, 0};
    MergeSort(floats);
    EXPECT_THAT(floats, ElementsAre(testing::IsNan(), testing::IsNan(), -1, 0, 2.5, 7));
}

TEST(PrimeHelper, ReturnsSizesForHashTables) {
    EXPECT_EQ(PrimeHelper::GetPrime(0), 3);
    EXPECT_EQ(PrimeHelper::GetPrime(16), 17);
    EXPECT_EQ(PrimeHelper::GetPrime(7199369), 7199369);
    EXPECT_EQ(PrimeHelper::GetPrime(7199370), 7199370);
    EXPECT_EQ(PrimeHelper::ExpandPrime(17), 37);
    EXPECT_EQ(PrimeHelper::ExpandPrime(1 << 30), PrimeHelper::cMaxPrimeArrayLength);
    EXPECT_THROW(PrimeHelper::ExpandPrime(PrimeHelper::cMaxPrimeArrayLength), InvalidOperationException);
}

} // namespace
} // namespace Qz::Core::Algorithms
