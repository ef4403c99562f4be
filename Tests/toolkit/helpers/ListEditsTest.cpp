#include "toolkit/helpers/ListEdits.h"

#include <gmock/gmock.h>

#include <span>

namespace Qz::Core {
namespace {

constexpr auto cIsCapital = [](char c) { return c >= 'A' && c <= 'Z'; };

TEST(ListEdits, RemoveAllFillsGapsFromTheEnd) {
    const struct {
        std::string list, left;
    } cases[] = {{"aXbc", "acb"}, {"XX", ""}, {"", ""}, {"ab", "ab"}, {"XaXbXc", "bac"}};
    for (const auto& [list, left] : cases) {
        std::string byValue = list, byCondition = list, bySpan = list;
        std::span<char> span(bySpan);
        const auto removed = static_cast<int32_t>(list.size() - left.size());
        EXPECT_EQ(RemoveAll(byValue, 'X'), removed);
        EXPECT_EQ(RemoveAll(byCondition, cIsCapital), removed);
        EXPECT_EQ(RemoveAll(span, 'X'), removed);
        EXPECT_EQ(byValue, left);
        EXPECT_EQ(byCondition, left);
        EXPECT_EQ(std::string(span.begin(), span.end()), left);
    }
    std::vector<std::string> names{"a", "b", "a"};
    EXPECT_EQ(RemoveAll(names, names[0]), 2); // the argument may refer to an element of the list
}

TEST(ListEdits, EraseIfKeepsTheOrderAndTheLength) {
    std::string list = "aXbYc";
    EXPECT_EQ(EraseIf(list, cIsCapital), 3);
    EXPECT_EQ(list, "abcYX");
    list = "aXbYc";
    EXPECT_EQ(EraseIf(list, 2, cIsCapital), 1);
    EXPECT_EQ(list, "aXbYc");
    EXPECT_EQ(EraseIf(list, 'b'), 4);
}

TEST(ListEdits, PartitionPutsMatchesFirstInTheirOrder) {
    std::vector<int32_t> list{1, 2, 3, 4, 6};
    const auto isEven = [](int32_t n) { return n % 2 == 0; };
    EXPECT_EQ(Partition(list, isEven), 3);
    EXPECT_THAT(std::vector(list.begin(), list.begin() + 3), testing::ElementsAre(2, 4, 6));
    EXPECT_EQ(Partition(list, 1, 2, isEven), 3);
    EXPECT_THROW(Partition(list, 4, 2, isEven), IndexOutOfRangeException);
    list.clear();
    EXPECT_EQ(Partition(list, isEven), 0);
}

TEST(ListEdits, MoveToFrontReportsAMatchAndPopLastAcceptsEmptyLists) {
    std::string text = "bca";
    EXPECT_TRUE(MoveToFront(text, [](char c) { return c == 'a'; }));
    EXPECT_FALSE(MoveToFront(text, cIsCapital));
    EXPECT_EQ(text, "abc");
    std::vector<int32_t> list{7};
    EXPECT_EQ(PopLast(list), 7);
    EXPECT_EQ(PopLast(list), 0);
}

TEST(ListEdits, RemoveDuplicatesComparesNeighbours) {
    std::vector<int32_t> list{1, 1, 2, 1, 1};
    EXPECT_EQ(RemoveDuplicates(list), 2);
    EXPECT_THAT(list, testing::ElementsAre(1, 2, 1));
    list = {3, 1, 3, 2, 1};
    EXPECT_EQ(SortAndRemoveDuplicates(list), 2);
    EXPECT_THAT(list, testing::ElementsAre(1, 2, 3));

    struct Card {
        int32_t rank;
        char suit;
        bool operator==(const Card&) const = default;
        bool operator<(const Card& other) const { return rank < other.rank; }
    };
    std::vector<Card> cards{{2, 'a'}, {1, 'a'}, {1, 'b'}, {2, 'a'}};
    EXPECT_EQ(SortAndRemoveDuplicates(cards), 1) << "cards of the same rank aren't equal";
    EXPECT_EQ(SortAndRemoveDuplicates(cards, [](const Card& a, const Card& b) { return a.rank - b.rank; }), 1);
}

} // namespace
} // namespace Qz::Core
