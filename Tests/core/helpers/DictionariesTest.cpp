#include "core/helpers/Dictionaries.h"

#include "core/containers/DynamicArray.h"

#include <gmock/gmock.h>

namespace Qz::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;
using Counters = Dictionary<std::string, int32_t>;

TEST(Dictionaries, GetOrDefaultReturnsTheDefaultForMissingKeys) {
    const Counters levels{{"Ann", 5}};
    EXPECT_EQ(GetOrDefault(levels, "Ann"), 5);
    EXPECT_EQ(GetOrDefault(levels, "Bob", 1), 1);
    const std::vector<std::string> list{"a", "b"};
    EXPECT_EQ(GetOrDefault(list, 1), "b");
    EXPECT_EQ(GetOrDefault(list, 2, "none"), "none");
    EXPECT_EQ(TryGetValue(list, -1), nullptr);
    EXPECT_EQ(GetOrDefault(Collections::DynamicArray<int32_t>{5, 6}, 1), 6);
}

TEST(Dictionaries, GetOrCreateCreatesMissingValuesOnce) {
    Counters lengths;
    int32_t calls = 0;
    const auto make = [&] {
        for (int32_t i = 0; i < 100; ++i) lengths[std::to_string(i)] = i; // growing moves the dictionary's elements
        return ++calls;
    };
    EXPECT_EQ(GetOrCreate(lengths, "new", make), 1);
    EXPECT_EQ(GetOrCreate(lengths, "new", make), 1);
    EXPECT_EQ(GetOrCreate(lengths, "zero"), 0);

    struct Room : Object {};
    Dictionary<int32_t, Ref<Room>> rooms;
    EXPECT_NE(GetOrCreate(rooms, 5), nullptr);
    EXPECT_EQ(GetOrCreate(rooms, 5), rooms.At(5));
}

TEST(Dictionaries, MergeKeepsExistingValues) {
    Counters first{{"a", 1}, {"b", 2}};
    Merge(first, {{"b", 20}, {"c", 30}});
    EXPECT_THAT(first, ElementsAre(Pair("a", 1), Pair("b", 2), Pair("c", 30)));
}

TEST(Dictionaries, DecrementRemovesCountersThatReachZero) {
    Counters counters{{"a", 5}, {"b", 5}};
    EXPECT_EQ(Decrement(counters, "a", 2), 3);
    EXPECT_EQ(Decrement(counters, "a", 3), 0);
    EXPECT_EQ(Decrement(counters, "a"), std::nullopt);
    EXPECT_EQ(Decrement(counters, "b", 6, false), -1);
    EXPECT_THAT(counters, ElementsAre(Pair("b", -1)));
}

TEST(Dictionaries, RemoveAllChecksAllElementsBeforeRemovingAny) {
    struct Watched {
        std::vector<int32_t>* removed;
        int32_t id;
        Watched(std::vector<int32_t>& list, int32_t number) : removed(&list), id(number) {}
        Watched(Watched&& other) noexcept : removed(std::exchange(other.removed, nullptr)), id(other.id) {}
        ~Watched() {
            if (removed) removed->push_back(id);
        }
    };
    std::vector<int32_t> removed, expected;
    Dictionary<int32_t, Watched> dictionary;
    for (int32_t i = 0; i < 25; ++i) dictionary.Add(i, Watched(removed, i));
    const auto isOdd = [&](int32_t key, const Watched& value) {
        EXPECT_TRUE(removed.empty());
        return key % 2 == 1 && value.id == key;
    };
    EXPECT_EQ(RemoveAll(dictionary, isOdd), 12);
    for (int32_t i = 23; i > 0; i -= 2) expected.push_back(i);
    EXPECT_EQ(removed, expected);
}

TEST(Dictionaries, TryTakeEmptiesASet) {
    HashSet<std::string> set{"a", "b"};
    EXPECT_EQ(TryTake(set), "a");
    EXPECT_EQ(TryTake(set), "b");
    EXPECT_EQ(TryTake(set), std::nullopt);
}

} // namespace
} // namespace Qz::Core
