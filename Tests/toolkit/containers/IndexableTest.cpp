#include "Outcomes.h"
#include "core/containers/OrderedList.h"
#include "toolkit/containers/IndexableRange.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Collections;
using testing::ElementsAre;
using testing::Pair;

TEST(Container, ReflectsLaterChangesOfItsList) {
    std::vector<int> list{1, 2};
    auto container = New<Container<int>>(&list);
    std::vector<int> seen;
    for (int each : *container) {
        seen.push_back(each);
        if (list.size() < 4) list.push_back(each + 2);
    }
    EXPECT_THAT(seen, ElementsAre(1, 2, 3, 4));
    container->Write(0, 5);
    EXPECT_EQ(list[0], 5);
    EXPECT_THROW((*container)[4], IndexOutOfRangeException);

    EXPECT_EQ(Container<int>::Empty(), Container<int>::Empty());
    EXPECT_THAT(Listed(*Container<int>::Empty()), ElementsAre());
    EXPECT_THROW(Container<int>::Empty()->Write(0, 1), IndexOutOfRangeException);
}

TEST(IndexableRange, ReadsAndWritesAPartOfAList) {
    auto list = New<Container<int>>(std::vector{0, 1, 2, 3, 4});
    auto range = New<IndexableRange<int>>(list, 1, 3);
    range->Write(2, 9);
    EXPECT_EQ((*list)[3], 9);
    EXPECT_THAT(Listed(*New<ReadOnlyIndexableRange<int>>(range, 1, 2)), ElementsAre(2, 9));
    for (int wrong : {-1, 3}) {
        EXPECT_THROW((*range)[wrong], IndexOutOfRangeException);
        EXPECT_THROW(range->Write(wrong, 0), IndexOutOfRangeException);
    }

    EXPECT_THAT(Listed(*New<IndexableRange<int>>(list, 5, 0)), ElementsAre());
    struct {
        int start, count;
        const char* param;
    } wrong[]{{6, 0, "start"}, {-1, 2, "start"}, {5, 1, "count"}, {0, -1, "count"}, {2, INT32_MAX, "count"}};
    for (auto [start, count, param] : wrong) {
        try {
            New<IndexableRange<int>>(list, start, count);
            ADD_FAILURE() << start << " " << count;
        } catch (const ArgumentOutOfRangeException& e) {
            EXPECT_EQ(e.ParamName(), param);
        }
    }
}

TEST(OrderedList, FindsRangesOfEqualElements) {
    const std::vector<int> list{1, 2, 2, 2, 3};
    struct {
        int key, first, last;
    } runs[]{{0, 0, 0}, {1, 0, 1}, {2, 1, 4}, {3, 4, 5}, {4, 5, 5}};
    for (auto [key, first, last] : runs) {
        EXPECT_THAT(OrderedList::EqualRange(list, key), Pair(first, last)) << key;
        EXPECT_THAT(OrderedList::EqualRange(std::vector<int>(), key), Pair(0, 0));
    }
    EXPECT_EQ(OrderedList::LowerBound(list, 2, 4, 2), 2);
    EXPECT_THROW(OrderedList::UpperBound(list, 2, 6, 2), ArgumentOutOfRangeException);
    const auto byLength = [](const std::string& text, int length) { return int(text.size()) - length; };
    EXPECT_EQ(OrderedList::UpperBound(std::vector<std::string>{"a", "bb", "cc", "ddd"}, 2, byLength), 3);
}

TEST(OrderedList, InsertsAfterEqualElements) {
    std::vector<std::pair<int, char>> list{{1, 'a'}, {2, 'a'}, {3, 'a'}};
    const auto byNumber = [](auto& a, auto& b) { return a.first - b.first; };
    EXPECT_EQ(OrderedList::Insert(list, {2, 'b'}, byNumber), 2);
    OrderedList::InsertRange(list, std::vector<std::pair<int, char>>{{2, 'c'}, {0, 'c'}}, byNumber);
    EXPECT_THAT(list, ElementsAre(Pair(0, 'c'), Pair(1, 'a'), Pair(2, 'a'), Pair(2, 'b'), Pair(2, 'c'), Pair(3, 'a')));

    std::vector<int> unsorted{3, 1};
    OrderedList::InsertRange(unsorted, std::vector<int>());
    EXPECT_THAT(unsorted, ElementsAre(3, 1));
}
