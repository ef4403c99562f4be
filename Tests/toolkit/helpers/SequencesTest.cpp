#include "toolkit/helpers/Sequences.h"
#include "core/helpers/TreeWalks.h"
#include "runtime/collections/Dictionary.h"
#include "toolkit/helpers/ProjectedViews.h"
#include "toolkit/helpers/SetComparison.h"

#include <gmock/gmock.h>

namespace Qz::Core {
namespace {

using testing::ElementsAre;
using testing::Pair;
using List = std::vector<int32_t>;

struct Reward : Object {};
struct Coins : Reward {
    explicit Coins(int32_t number) : amount(number) {}
    int32_t amount;
};
struct Pack : Reward {};
struct Other : Reward {};

TEST(Sequences, MissingListsCountAsEmpty) {
    const Dictionary<std::string, List> lists{{"a", {1, 2}}};
    EXPECT_EQ(&OrEmpty(lists.Find("a")), lists.Find("a"));
    EXPECT_TRUE(OrEmpty(lists.Find("b")).empty());
    EXPECT_TRUE(IsNullOrEmpty(lists.Find("b")) && IsNullOrEmpty(List()) && IsNullOrEmpty(std::string()));
    EXPECT_FALSE(IsNullOrEmpty(lists.Find("a")) || IsNullOrEmpty(std::optional(List{1})));

    EXPECT_EQ(AggregateOrNullable(List{1, 2}, std::plus<>()), 3);
    const auto add = [](int64_t sum, int32_t number) { return sum + number; };
    EXPECT_EQ(AggregateOrNullable(List{INT32_MAX, 1}, add), int64_t{1} << 31);
    EXPECT_EQ(AggregateOrNullable(List(), 5, std::plus<>()), std::nullopt);
}

TEST(Sequences, VisitCallsTheFirstFunctionThatAcceptsTheElement) {
    const std::vector<Ref<Reward>> rewards{New<Coins>(5), New<Pack>(), nullptr, New<Other>(), New<Coins>(7)};
    std::string log;
    const auto onCoins = [&](const Ref<Coins>& coins) { log += TextOf(coins->amount); };
    const auto onPack = [&](const Pack&) { log += "pack"; };
    EXPECT_EQ(Visit(rewards, onCoins, onPack), 3);
    EXPECT_EQ(log, "5pack7");
    log.clear();
    EXPECT_EQ(Visit(
                  rewards, [&](const Ref<Reward>&) { log += "-"; }, onCoins),
              4);
    EXPECT_EQ(log, "----");
}

TEST(Sequences, FindElementsByGreatestAndSmallestKey) {
    const auto amount = [](const Ref<Coins>& coins) { return coins->amount; };
    const std::vector<Ref<Coins>> coins{nullptr, New<Coins>(5), New<Coins>(5), New<Coins>(2)};
    EXPECT_EQ(MaxElement(coins, amount), coins[1]);
    EXPECT_EQ(MinElement(coins, amount), coins[3]);
    EXPECT_EQ(MinElement(Take(coins, 1), amount), nullptr);
    EXPECT_EQ(MaxElement(List{-3, 0, -1}, std::identity()), 0);
}

TEST(SetComparison, FindSetMarksWhichListsContainAnElement) {
    const auto compare = [](std::string first, std::string second) {
        std::string text;
        for (const auto& [letter, state] : FindSet(first, second)) text += letter + TextOf(state);
        return text;
    };
    EXPECT_EQ(compare("ab", "bc"), "a1b0c6");
    EXPECT_EQ(compare("aa", "a"), "a0a5");
    EXPECT_EQ(compare("xa", "ab"), "x1a0b6");
    EXPECT_EQ(compare("dcba", "abcdee"), "d0c0b0a0e6e6");
    EXPECT_EQ(compare("", "ab"), "a6b6");
    EXPECT_EQ(compare("ab", ""), "a5b5");

    EXPECT_TRUE(HasSameElements(List{1, 2, 2}, List{2, 1, 2}));
    EXPECT_FALSE(HasSameElements(List{1, 1, 2}, List{1, 2, 2}) || HasSameElements(List{1}, List{1, 2}));
    EXPECT_TRUE(ElementsEqual(List{1, 2}, List{1, 2}));
    EXPECT_FALSE(ElementsEqual(List{1, 2}, List{2, 1}) || ElementsEqual(List{1}, List{1, 2}));
}

TEST(TreeWalks, VisitEveryNodeOnce) {
    std::map<char, std::string> tree{{'R', "AB"}, {'A', "CD"}};
    std::string asked;
    const auto children = [&](char node) { return asked += node, tree[node]; };
    std::string order;
    for (char node : DepthFirstPreTraversal('R', children)) order += node;
    EXPECT_EQ(order, "RACDB");
    EXPECT_EQ(asked, "RACDB");

    const auto postOrder = DepthFirstPostTraversal('R', children);
    for (int32_t round = 0; round < 2; ++round) {
        order.clear();
        for (char node : postOrder) order += node;
        EXPECT_EQ(order, "BDCAR");
    }
    order.clear();
    for (char node : postOrder) {
        order += node;
        for (auto& [parent, nodes] : tree) std::erase(nodes, node); // visited nodes may be removed
    }
    EXPECT_EQ(order, "BDCAR");
}

TEST(ProjectedViews, ReflectLaterChangesOfTheirSource) {
    List numbers{1, 2, 3};
    int32_t calls = 0;
    const auto tens = SelectList(numbers, [&](int32_t n) { return ++calls, n * 10; });
    numbers.push_back(4);
    EXPECT_EQ(tens.Count(), 4);
    EXPECT_EQ(tens[3] + tens[3], 80);
    EXPECT_EQ(calls, 2);
    EXPECT_THAT(ToList(Skip(tens, 2)), ElementsAre(30, 40));

    Dictionary<std::string, int32_t> prices{{"a", 1}, {"b", 2}};
    const auto texts = SelectDictionary(prices, [](int32_t n) { return TextOf(n) + "$"; });
    prices["c"] = 3;
    EXPECT_EQ(texts.At("c"), "3$");
    EXPECT_EQ(texts.TryGetValue("d"), std::nullopt);
    EXPECT_THROW(texts.At("d"), KeyNotFoundException);
    EXPECT_THAT(ToList(texts), ElementsAre(Pair("a", "1$"), Pair("b", "2$"), Pair("c", "3$")));
}

} // namespace
} // namespace Qz::Core
