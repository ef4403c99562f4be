#include "Outcomes.h"
#include "core/scratch/ScratchStack.h"
#include "runtime/objects/Ref.h"
#include "runtime/text/Strings.h"
#include "toolkit/scratch/ArrayCache.h"
#include "toolkit/scratch/ScopedStack.h"
#include "toolkit/scratch/StaticPools.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Collections;
using testing::ElementsAre;

namespace {
struct Thing : Object {};

std::string JoinEntries(const auto& table) {
    std::string texts;
    for (const auto& entry : table) {
        if constexpr (requires { entry.second; })
            texts += entry.first + TextOf(entry.second);
        else
            texts += entry;
    }
    return texts;
}
} // namespace

TEST(Scratch, ReusesTheMemoryOfDestroyedLists) {
    const int* memory;
    {
        ScratchList<int> list(100);
        memory = &list.Add(5);
        ScratchList<int> moved(std::move(list));
        EXPECT_EQ(moved.AsSpan().data(), memory);
        list.Add(6);
        moved = std::move(list);
        EXPECT_THAT(Listed(moved), ElementsAre(6));
    }
    ScratchList<int> first, second;
    EXPECT_EQ(first.Count() + second.Count(), 0);
    EXPECT_TRUE(&first.Add(1) == memory || &second.Add(1) == memory);

    ScratchSet<int> set{5};
    const int* const place = &*set.begin();
    set.Clear();
    set.Add(6);
    EXPECT_EQ(&*set.begin(), place);
    const ScratchSet<int> moved(std::move(set));
    EXPECT_TRUE(set.Add(7) && moved.Contains(6));
}

TEST(Scratch, ReleasesItsElementsWhenDisposed) {
    auto thing = New<Thing>();
    const WeakRef<Thing> alive = thing;
    ScratchList<Ref<Thing>> list{thing};
    ScratchSet<Ref<Thing>> set{thing};
    ScratchDictionary<int, Ref<Thing>> dictionary;
    dictionary.Add(1, std::move(thing));
    thing = nullptr;
    list.Dispose();
    set.Dispose();
    EXPECT_TRUE(alive.IsAlive());
    dictionary.Dispose();
    EXPECT_FALSE(alive.IsAlive());
    dictionary.Add(1, New<Thing>());
    EXPECT_EQ(dictionary.Count(), 1) << "a disposed dictionary can be used again";
}

TEST(Scratch, NewEntriesTakeThePlacesOfRemovedOnes) {
    ScratchSet<std::string> set{"a", "b", "c"};
    EXPECT_FALSE(set.Add("a"));
    EXPECT_TRUE(set.Remove("a"));
    EXPECT_TRUE(set.Remove("b"));
    for (const char* next : {"d", "e", "f"}) set.Add(next);
    EXPECT_EQ(JoinEntries(set), "edcf") << "the slot that was freed last is reused first";
    for (int i = 0; i < 100; ++i) set.Add(TextOf(i));
    EXPECT_EQ(*set.begin(), "e") << "growing keeps the order";
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(set.Remove(TextOf(i)));
    for (const char* each : {"c", "d", "e", "f"}) EXPECT_TRUE(set.Remove(each));
    EXPECT_FALSE(set.Remove("d"));
    set.Add("g");
    set.SetValue("h");
    set.SetValue("g");
    EXPECT_EQ(JoinEntries(set), "gh") << "an emptied set fills its slots from the beginning again";

    ScratchSet<std::string, HashIgnoringCase, EqualIgnoringCase> names{"Ann", "Bob", "ANN"};
    EXPECT_TRUE(names.Remove("bob"));
    names.SetValue("ann");
    EXPECT_EQ(JoinEntries(names), "ann");

    ScratchDictionary<std::string, int32_t> left(Dictionary<std::string, int32_t>{{"a", 1}, {"b", 2}, {"c", 3}});
    left.Remove("a");
    left["d"] = 4;
    ++left["b"];
    EXPECT_EQ(JoinEntries(left), "d4b3c3");
    EXPECT_THROW(left.Add("b", 5), ArgumentException);
    EXPECT_THROW(left.At("a"), KeyNotFoundException);
}

TEST(Scratch, CopiesNestedDictionaries) {
    const Dictionary<std::string, Value> inner{{"level", 5}};
    Dictionary<std::string, Value> source{{"inner", inner}, {"none", nullptr}};
    StaticPooledDictionary copy(source);
    Place place(copy["inner"]);
    (*static_cast<Dictionary<std::string, Value>*>(place.Address()))["level"] = 6;
    EXPECT_EQ((copy["inner"].As<Dictionary<std::string, Value>>().At("level")), Value(6));
    EXPECT_EQ((source["inner"].As<Dictionary<std::string, Value>>().At("level")), Value(5));
}

TEST(ArrayCache, RentsArraysOfZerosOrValues) {
    {
        auto arguments = ArrayCache::RentWith<std::string>("a", "b");
        EXPECT_THAT(arguments.ToArray(), ElementsAre("a", "b"));
    }
    EXPECT_THAT(ArrayCache::Rent<std::string>(3).ToArray(), ElementsAre("", "", ""));
    EXPECT_THROW(ArrayCache::Rent<int>(-1), ArgumentOutOfRangeException);

    RentedMemory<int> memory(2), other;
    memory.Memory()[1] = 5;
    memory.Resize(100);
    std::swap(memory, other);
    EXPECT_EQ(memory.Length(), 0);
    EXPECT_THAT(Listed(other.Resize(3)), ElementsAre(0, 5, 0));
    EXPECT_THROW(other.Resize(-1), ArgumentOutOfRangeException);
}

TEST(ScratchStack, PushesAndPops) {
    ScratchStack<int> stack(2);
    for (int i = 1; i < 7; ++i) stack.Push(i);
    stack.Peek() = 9;
    EXPECT_EQ(stack.Pop(), 9);
    stack.PopSeveral(2);
    stack.PopSeveral(0);
    EXPECT_THAT(Listed(stack.AsSpan()), ElementsAre(1, 2, 3));
    EXPECT_THROW(stack.PopSeveral(-1), ArgumentOutOfRangeException);
    stack.PopSeveral(4);
    try {
        stack.Pop();
        ADD_FAILURE();
    } catch (const InvalidOperationException& e) {
        EXPECT_EQ(e.Message(), "Attempt to peek into an empty stack");
    }
}

TEST(ScopedStack, EndsScopesInAnyOrder) {
    ScopedStack<int> stack;
    const auto a = stack.Push(1), b = stack.Push(2);
    b.End();
    const auto c = stack.Push(3);
    b.End();
    EXPECT_THAT(Listed(stack), ElementsAre(3, 1)) << "ending the scope of 2 again doesn't end the scope of 3";
    a.End();
    EXPECT_EQ(stack.Count(), 0);
    c.End();
    stack.Push(4);
    a.End();
    ScopedStack<int>::ScopeContext().End();
    EXPECT_THAT(Listed(stack), ElementsAre(4));

    EXPECT_THROW(stack.UnwindStack(2), ArgumentOutOfRangeException);
    EXPECT_THROW(stack.UnwindStack(-1), ArgumentOutOfRangeException);
    stack.UnwindStack(1);
    EXPECT_EQ(stack.Count(), 0);
}

TEST(ScopedStack, IteratorsThrowAtRemovedElements) {
    ScopedStack<int> stack;
    for (int i = 0; i < 3; ++i) stack.Push(i);
    auto iterator = stack.begin();
    ++iterator;
    stack.UnwindStack(2);
    EXPECT_THROW(*iterator, InvalidOperationException);
    EXPECT_EQ(*++iterator, 0);
}

TEST(ScopedStack, ReleasesElementsOfEndedScopes) {
    ScopedStack<Ref<Thing>> stack;
    auto thing = New<Thing>();
    const WeakRef<Thing> alive = thing;
    const auto scope = stack.Push(std::move(thing));
    scope.End();
    EXPECT_FALSE(alive.IsAlive());
}
