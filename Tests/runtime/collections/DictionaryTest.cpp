#include "runtime/collections/Dictionary.h"
#include "runtime/Exception.h"
#include "runtime/collections/HashSet.h"
#include "runtime/objects/Ref.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <map>
#include <random>

namespace Qz {
namespace {

using testing::ElementsAre;
using testing::Pair;

TEST(Dictionary, IteratesInTheOrderOfAddition) {
    Dictionary<std::string, int> coins{{"Ann", 1}, {"Bob", 2}};
    coins["Cat"] += 3;
    coins.Add("Dan", 4);
    EXPECT_TRUE(coins.Remove("Ann"));
    EXPECT_FALSE(coins.Remove("Ann"));
    EXPECT_TRUE(coins.TryAdd("Ann", 5));
    EXPECT_FALSE(coins.TryAdd("Bob", 6));
    EXPECT_THAT(coins, ElementsAre(Pair("Bob", 2), Pair("Cat", 3), Pair("Dan", 4), Pair("Ann", 5)));

    EXPECT_EQ(coins.At("Cat"), 3);
    EXPECT_EQ(coins.Find("Eve"), nullptr);
    EXPECT_THROW(coins.At("Eve"), KeyNotFoundException);
    try {
        coins.Add("Bob", 7);
        FAIL();
    } catch (const ArgumentException& failure) {
        EXPECT_EQ(failure.Message(), "An item with the same key has already been added.");
    }
    EXPECT_EQ(coins.Count(), 4);
}

// A hash function with many collisions.
struct PoorHash {
    int32_t operator()(int key) const { return key % 7; }
};
// Compares a dictionary with a plain list after random additions and removals.
template<class Hash> void CompareWithAList() {
    std::mt19937 random(7);
    Dictionary<int, std::string, Hash> dictionary;
    std::vector<std::pair<int, std::string>> expected;
    for (int step = 0; step < 3000; ++step) {
        int key = static_cast<int>(random() % (step % 1000 + 1));
        auto found = std::find_if(expected.begin(), expected.end(), [&](auto& entry) { return entry.first == key; });
        ASSERT_EQ(dictionary.Contains(key), found != expected.end());
        if (found != expected.end()) {
            EXPECT_EQ(dictionary.At(key), found->second);
            expected.erase(found);
            dictionary.Remove(key);
        } else {
            expected.emplace_back(key, std::to_string(step));
            dictionary.Add(key, std::to_string(step));
        }
        if (step % 500 != 499) continue;
        std::vector<std::pair<int, std::string>> walked(dictionary.begin(), dictionary.end());
        ASSERT_EQ(walked, expected);
    }
}
TEST(Dictionary, MatchesAListAfterRandomChanges) {
    CompareWithAList<Hasher>();
    CompareWithAList<PoorHash>();
}

TEST(Dictionary, ThrowsIfChangedDuringIteration) {
    using Numbers = Dictionary<int, int>;
    void (*changes[])(Numbers&) = {
        [](Numbers& numbers) { numbers.Add(9, 9); },   [](Numbers& numbers) { numbers[9]; },
        [](Numbers& numbers) { numbers.Remove(1); },   [](Numbers& numbers) { numbers.Clear(); },
        [](Numbers& numbers) { numbers = Numbers(); }, [](Numbers& numbers) { Numbers taken = std::move(numbers); },
    };
    for (auto change : changes) {
        Numbers numbers{{1, 1}, {2, 2}};
        int steps = 0;
        auto walk = [&] {
            for ([[maybe_unused]] auto& entry : numbers) {
                ++steps;
                change(numbers);
            }
        };
        EXPECT_THROW(walk(), InvalidOperationException);
        EXPECT_EQ(steps, 1);
    }

    Numbers numbers{{1, 1}, {2, 2}};
    for (auto& [key, value] : numbers) numbers[key] = value = key * 10; // allowed, because no entries are added
    EXPECT_THAT(numbers, ElementsAre(Pair(1, 10), Pair(2, 20)));
    EXPECT_EQ(numbers.RemoveWhere([](const auto& entry) { return entry.second == 10; }), 1);
    EXPECT_THAT(numbers, ElementsAre(Pair(2, 20)));
}

TEST(Dictionary, CopiesAndCompares) {
    Dictionary<std::string, int> first{{"a", 1}, {"b", 2}};
    Dictionary<std::string, int> second = first;
    second.Remove("a");
    EXPECT_NE(first, second);
    second["a"] = 1;
    EXPECT_EQ(first, second); // the order doesn't matter
    second["a"] = 2;
    EXPECT_NE(first, second);

    first = std::move(second);
    EXPECT_THAT(first, ElementsAre(Pair("b", 2), Pair("a", 2)));
    first.Clear();
    EXPECT_TRUE(first.IsEmpty());
    EXPECT_FALSE(first.Contains("a"));
    first["c"] = 3;
    EXPECT_THAT(first, ElementsAre(Pair("c", 3)));
}

// An object whose destructor adds entries to the dictionary that contained it.
class Tenant : public Object {
public:
    using House = Dictionary<int, Ref<Tenant>>;
    explicit Tenant(House& house) : _house(house) {}
    ~Tenant() override {
        for (int key = 100; key < 120; ++key) _house[key];
    }

private:
    House& _house;
};
TEST(Dictionary, ElementDestructorsMayAddEntries) {
    Tenant::House house;
    house.Add(1, New<Tenant>(house));
    house.Remove(1);
    EXPECT_EQ(house.Count(), 20);
    house.Add(1, New<Tenant>(house));
    house.Clear();
    EXPECT_EQ(house.Count(), 20);
}

TEST(HashSet, KeepsEachElementOnce) {
    HashSet<double> numbers{2.5, NAN, 0.0};
    EXPECT_FALSE(numbers.Add(-0.0));
    EXPECT_FALSE(numbers.Add(-NAN));
    EXPECT_TRUE(numbers.Remove(2.5));
    EXPECT_TRUE(numbers.Add(2.5));
    EXPECT_THAT(numbers, ElementsAre(testing::IsNan(), 0.0, 2.5));
    EXPECT_EQ(numbers, (HashSet<double>{2.5, 0.0, NAN}));
    EXPECT_NE(numbers, (HashSet<double>{2.5, 0.0, 1.0}));
}

} // namespace
} // namespace Qz
