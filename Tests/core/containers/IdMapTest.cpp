#include "core/containers/IdMap.h"

using namespace Qz;
using namespace Qz::Core::Collections;
using testing::ElementsAre;

namespace {

// An id that also identifies its map.
struct TicketId {
    struct IdEncoder {
        uint32_t office;
        uint32_t MaxIndex() const { return 0xFFFF; }
        uint32_t MaxVersion() const { return 3; }
        TicketId Create(uint32_t index, uint32_t version) const { return {office, version << 16 | index}; }
        uint32_t GetIndex(const TicketId& id) const { return id.number & 0xFFFF; }
        uint32_t GetVersion(const TicketId& id) const { return id.number >> 16; }
    };
    uint32_t office, number;
};

template<class K> K IdOf(uint32_t slot, uint32_t version) { return HalvesIdEncoder<K>::Create(slot, version); }

template<class Map> std::vector<std::string> Values(const Map& map) {
    std::vector<std::string> values;
    for (auto [id, value] : map) values.push_back(value);
    return values;
}

} // namespace

template<class K> class HalvesIds : public testing::Test {};
using Integers = testing::Types<int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t>;
TYPED_TEST_SUITE(HalvesIds, Integers);

TYPED_TEST(HalvesIds, ContainTheIndexAndVersion) {
    using Encoder = HalvesIdEncoder<TypeParam>;
    for (uint32_t index : {0u, 1u, Encoder::MaxIndex() - 1})
        for (uint32_t version : {0u, 1u, Encoder::MaxVersion()}) {
            const TypeParam id = Encoder::Create(index, version);
            EXPECT_EQ(Encoder::GetIndex(id), index);
            EXPECT_EQ(Encoder::GetVersion(id), version);
        }
}

TEST(IdMap, ReusesTheMostRecentlyFreedSlot) {
    IdMap<int32_t, std::string> map;
    std::vector<int32_t> ids;
    for (const char* each : {"a", "b", "c", "d"}) ids.push_back(map.Add(each));
    EXPECT_THAT(ids, ElementsAre(0x10000, 0x10001, 0x10002, 0x10003));

    EXPECT_EQ(map.Remove(ids[1]), "b");
    EXPECT_EQ(map.RemoveValue("d"), ids[3]);
    EXPECT_FALSE(map.RemoveValue("d"));
    EXPECT_EQ(map.Add("e"), IdOf<int32_t>(3, 2));
    EXPECT_EQ(map.Add("f"), IdOf<int32_t>(1, 2));
    EXPECT_EQ(map.Add("g"), IdOf<int32_t>(4, 1));
    EXPECT_EQ(map.GetOrCreateId("e"), IdOf<int32_t>(3, 2));
    EXPECT_THAT(Values(map), ElementsAre("a", "f", "c", "e", "g"));

    for (int32_t old : {ids[1], ids[3]}) {
        EXPECT_FALSE(map.IsValidKey(old));
        EXPECT_EQ(map.TryGetById(old), nullptr);
        EXPECT_FALSE(map.Remove(old));
    }
    map.Clear();
    EXPECT_FALSE(map.Contains("a"));
    EXPECT_EQ(map.Add("h"), IdOf<int32_t>(0, 2)) << "Clear must keep the versions of the slots";
}

TEST(IdMap, ThrowsForInvalidKeysAndDuplicateValues) {
    IdMap<int32_t, std::string> map;
    const int32_t id = map.Add("a");
    map.Remove(id);
    map.Add("b");
    struct {
        std::function<void()> act;
        const char* message;
    } failures[]{{[&] { map[id]; }, "dead key"},
                 {[&] { map[IdOf<int32_t>(3, 0)]; }, "dead key"},
                 {[&] { map[IdOf<int32_t>(4, 1)]; }, "invalid key"},
                 {[&] { map.Add("b"); }, "Value already exists in mapping"}};
    for (auto& [act, message] : failures) {
        try {
            act();
            ADD_FAILURE() << message;
        } catch (const Exception& e) {
            EXPECT_EQ(e.Message(), message);
        }
    }
}

TEST(IdMap, HoldsUpTo255ValuesWith16BitIds) {
    IdMap<int16_t, int> map;
    for (int i = 0; i < 255; ++i) ASSERT_EQ(map.Add(i), IdOf<int16_t>(i, 1));
    EXPECT_THROW(map.Add(255), InvalidOperationException);
    EXPECT_EQ(map.Count(), 255);
    EXPECT_EQ(map.TryGetByValue(254), IdOf<int16_t>(254, 1));

    IdMap<int16_t, int> loaded;
    auto momento = map.CreateSerializationMomento();
    loaded.LoadFromSerializationMomento(momento);
    EXPECT_EQ(loaded[IdOf<int16_t>(254, 1)], 254);
    momento.freeList->push_back({});
    loaded.RemoveValue(3);
    EXPECT_THROW(loaded.LoadFromSerializationMomento(momento), InvalidOperationException);
    EXPECT_EQ(loaded.Count(), 254);
}

TEST(IdMap, VersionsWrapAround) {
    IdMap<TicketId, int> map(TicketId::IdEncoder{7});
    std::vector<uint32_t> versions;
    for (int i = 0; i < 5; ++i) {
        const TicketId id = map.Add(i);
        EXPECT_EQ(id.office, 7u);
        versions.push_back(id.number >> 16);
        map.Remove(id);
    }
    EXPECT_THAT(versions, ElementsAre(1, 2, 3, 0, 1));
}

TEST(IdMap, FindsModifiedValues) {
    IdMap<int32_t, int> map(3);
    const int32_t id = map.Add(1);
    map.Add(2);
    map.ModifyAllValues([](int value) { return value * 10; });
    EXPECT_EQ(map[id], 10);
    EXPECT_EQ(map.TryGetByValue(10), id);
    EXPECT_FALSE(map.Contains(1));
}

TEST(IdMap, ElementsCanBeRemovedDuringIteration) {
    IdMap<int32_t, int> map;
    for (int i = 0; i < 6; ++i) map.Add(i);
    std::vector<int> seen;
    for (auto [id, value] : map) {
        seen.push_back(value);
        map.Remove(id);
    }
    EXPECT_THAT(seen, ElementsAre(0, 1, 2, 3, 4, 5));
    EXPECT_EQ(map.Count(), 0);
}

class SavedIdMap : public testing::Test {
protected:
    // Slots 0, 2 and 3 are in use; 1 and 4 to 7 are free.
    SavedIdMap() {
        for (const char* each : {"a", "b", "c", "d", "e"}) map.Add(each);
        map.RemoveValue("e");
        map.RemoveValue("b");
    }
    IdMap<int32_t, std::string> map;
};

TEST_F(SavedIdMap, CreatesTheSameIdsAfterLoading) {
    const auto momento = map.CreateSerializationMomento();
    EXPECT_EQ(momento.nextFree, 1);
    EXPECT_THAT(*momento.freeList,
                ElementsAre(SerializationHoleInfo{4, 1}, SerializationHoleInfo{5, 1}, SerializationHoleInfo{6, 0},
                            SerializationHoleInfo{7, 0}, SerializationHoleInfo{-1, 0}));
    IdMap<int32_t, std::string> loaded;
    loaded.LoadFromSerializationMomento(momento);
    for (auto [id, value] : map) EXPECT_EQ(loaded[id], value);
    for (int i = 0; i < 7; ++i) EXPECT_EQ(loaded.Add(std::to_string(i)), map.Add(std::to_string(i)));
    EXPECT_EQ(loaded.RemoveValue("c"), IdOf<int32_t>(2, 1));
}

TEST_F(SavedIdMap, KeepsTheExtraSlotsOfALargerMap) {
    IdMap<int32_t, std::string> large(10);
    for (int i = 0; i < 10; ++i) large.Add(std::to_string(i));
    large.LoadFromSerializationMomento(map.CreateSerializationMomento());
    EXPECT_THAT(Values(large), ElementsAre("a", "c", "d"));
    std::vector<int32_t> ids;
    for (int i = 0; i < 7; ++i) ids.push_back(large.Add(std::to_string(i)));
    EXPECT_THAT(ids, ElementsAre(0x20001, 0x20004, 0x10005, 0x10006, 0x10007, 0x20008, 0x20009));

    large.LoadFromSerializationMomento({});
    EXPECT_EQ(large.Count(), 0);
    EXPECT_EQ(large.Add("x"), 0x20000);
}

TEST_F(SavedIdMap, RejectsDamagedDataAndStaysUnchanged) {
    using Momento = SerializationMomento<std::string>;
    const std::pair<const char*, void (*)(Momento&)> damages[]{
        {"no free list", [](Momento& m) { m.freeList.reset(); }},
        {"an entry outside", [](Momento& m) { (*m.entries)[0].index = 8; }},
        {"a slot used twice", [](Momento& m) { (*m.entries)[0].index = 2; }},
        {"a chain into a live slot", [](Momento& m) { (*m.freeList)[2].nextFree = 3; }},
        {"a chain that loops", [](Momento& m) { (*m.freeList)[4].nextFree = 1; }},
        {"a chain that loops early", [](Momento& m) { (*m.freeList)[1].nextFree = 4; }},
        {"a chain that ends early", [](Momento& m) { (*m.freeList)[2].nextFree = -1; }},
        {"a chain that leads outside", [](Momento& m) { (*m.freeList)[4].nextFree = 8; }},
        {"a hole that claims to be live", [](Momento& m) { (*m.freeList)[4].nextFree = -2; }},
        {"a wrong head", [](Momento& m) { m.nextFree = 0; }}};
    for (auto& [name, damage] : damages) {
        Momento momento = map.CreateSerializationMomento();
        damage(momento);
        EXPECT_THROW(map.LoadFromSerializationMomento(momento), Exception) << name;
        EXPECT_THAT(Values(map), ElementsAre("a", "c", "d")) << name;
    }
    EXPECT_EQ(map.Add("x"), 0x20001);
}
