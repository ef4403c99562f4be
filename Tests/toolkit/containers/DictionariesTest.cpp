#include "runtime/text/Strings.h"
#include "toolkit/containers/Heap.h"
#include "toolkit/containers/KeyCollection.h"
#include "toolkit/containers/SafeDictionary.h"
#include "toolkit/containers/WeakDictionary.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Collections;
using testing::ElementsAre;

TEST(KeyCollections, AreEqualIfTheirElementsAreEqual) {
    Dictionary<KeyCollection<std::string>, int> lists;
    Dictionary<UnorderedKeyCollection<std::string>, int> sets;
    for (const auto& names : {std::vector<std::string>{"a", "b"}, {"b", "a"}, {"a", "b"}, {"a"}})
        ++lists[KeyCollection(names)], ++sets[UnorderedKeyCollection(names)];
    EXPECT_EQ(lists.Count(), 3);
    EXPECT_EQ(sets.Count(), 2);
}

TEST(SafeDictionary, ReturnsDefaultsWithoutStoringThem) {
    SafeDictionary<std::string, int> lengths([](std::string_view key) { return int(key.size()); });
    EXPECT_EQ(lengths["abc"], 3);
    EXPECT_EQ(lengths.Count(), 0);
    lengths.Set("abc", 5);
    lengths.Set("abc", 6);
    EXPECT_EQ(lengths["abc"], 6);
    EXPECT_THROW(lengths.Add("abc", 7), ArgumentException);
    EXPECT_TRUE(lengths.Remove("abc"));
    EXPECT_FALSE(lengths.ContainsKey("abc"));
    EXPECT_EQ((SafeDictionary<int, int>()[1]), 0);

    SafeDictionary<std::string, int, HashIgnoringCase, EqualIgnoringCase> scores;
    scores.Set("Ann", 5);
    EXPECT_EQ(scores["ANN"], 5);
}

namespace {
struct Named : Object {
    explicit Named(std::string text) : name(std::move(text)) {}
    bool Equals(const Object& other) const override { return name == static_cast<const Named&>(other).name; }
    int32_t GetHashCode() const override { return HashOf(name); }
    std::string name;
};
} // namespace

TEST(WeakKeyedDictionary, FindsEqualKeysAndDropsDestroyedOnes) {
    auto scores = New<WeakKeyedDictionary<Named, int>>();
    auto ann = New<Named>("Ann"), bob = New<Named>("Bob");
    auto token = New<WeakToken>();
    scores->Add(ann, 1);
    scores->Add(bob, 2, token);
    EXPECT_THROW(scores->Add(New<Named>("Ann"), 3), ArgumentException);
    EXPECT_THROW(scores->Add(nullptr, 3), ArgumentNullException);
    ++*scores->Find(New<Named>("Ann"));
    std::string seen;
    scores->ForEach([&](const Ref<Named>& key, int value) { seen += key->name + std::to_string(value); });
    EXPECT_EQ(seen, "Ann2Bob2");

    ann = nullptr;
    EXPECT_EQ(scores->Count(), 1);
    EXPECT_EQ(scores->Find(New<Named>("Ann")), nullptr);
    token->Invoke();
    EXPECT_EQ(scores->Count(), 0);
}

TEST(WeakDictionary, DropsEntriesWhoseValueIsDestroyed) {
    auto friends = New<WeakDictionary<Named, Named>>();
    auto ann = New<Named>("Ann"), bob = New<Named>("Bob"), cat = New<Named>("Cat");
    friends->Set(ann, bob);
    friends->Set(bob, nullptr);
    friends->Set(ann, cat);
    EXPECT_EQ(friends->Find(ann)->Lock(), cat);
    cat = nullptr;
    EXPECT_FALSE(friends->ContainsKey(ann));
    EXPECT_TRUE(friends->ContainsKey(bob)) << "entries with a null value are kept";
    EXPECT_EQ(friends->Count(), 1);
}

TEST(Heap, RemovesItsElementsInOrder) {
    MinHeap<int> heap{5, 3, 8, 1, 3};
    EXPECT_EQ(heap.Root(), 1);
    EXPECT_EQ(heap.Swap(4), 1);
    std::vector<int> removed;
    while (auto next = heap.Remove()) removed.push_back(*next);
    EXPECT_THAT(removed, ElementsAre(3, 3, 4, 5, 8));
    EXPECT_THROW(heap.Root(), IndexOutOfRangeException);
    EXPECT_THROW(heap.Swap(1), IndexOutOfRangeException);
    EXPECT_EQ((MaxHeap<int>{5, 8, 1}.Root()), 8);
}

TEST(Heap, FindsAndRemovesAnyElement) {
    for (int victim = 0; victim < 40; ++victim) {
        MinHeap<int> heap;
        for (int i = 0; i < 40; ++i) heap.Add(i * 17 % 40);
        ASSERT_TRUE(heap.Remove(victim));
        ASSERT_FALSE(heap.Remove(victim));
        for (int i = 0; i < 40; ++i) ASSERT_EQ(heap.Contains(i), i != victim);
        int before = -1;
        while (auto next = heap.Remove()) {
            ASSERT_GT(*next, before);
            before = *next;
        }
    }
}

TEST(Heap, SortsAnyList) {
    std::vector<int> list{3, 1, 2, 5, 4};
    Heap::Sort(list);
    EXPECT_THAT(list, ElementsAre(1, 2, 3, 4, 5));
    Heap::Sort(list, ReverseOrder());
    EXPECT_THAT(list, ElementsAre(5, 4, 3, 2, 1));
}
