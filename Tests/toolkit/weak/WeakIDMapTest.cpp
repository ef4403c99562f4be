#include "toolkit/weak/WeakIDMap.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace Qz::Core {
namespace {

class Thing : public Object {};

std::vector<Ref<Thing>> MakeThings(int count) {
    std::vector<Ref<Thing>> things;
    for (int i = 0; i < count; ++i) things.push_back(New<Thing>());
    return things;
}

TEST(WeakIDMap, AssignsIDsToObjects) {
    WeakIDMap<Thing> map;
    auto things = MakeThings(6);
    EXPECT_EQ(map.TryGetID(things[0]), WeakIDMap<Thing>::InvalidID);
    for (uint32_t i = 0; i < 5; ++i) EXPECT_EQ(map.GetOrCreateID(things[i]), i + 1); // the fifth ID makes the map grow
    EXPECT_EQ(map.GetOrCreateID(things[1]), 2u);
    EXPECT_EQ(map.TryGetID(things[4]), 5u);
    EXPECT_EQ(map.TryGetRef(5), things[4]);

    for (uint32_t wrong : {0u, 6u, 0x00010001u, 0xFFFFu, 0xFFFF0000u}) {
        EXPECT_EQ(map.TryGetRef(wrong), nullptr);
        EXPECT_FALSE(map.Remove(wrong));
    }
}

TEST(WeakIDMap, OldIDsNeverFindNewObjects) {
    WeakIDMap<Thing> map;
    auto things = MakeThings(3);
    map.GetOrCreateID(things[0]);
    map.GetOrCreateID(things[1]);
    EXPECT_TRUE(map.Remove(1));
    EXPECT_FALSE(map.Remove(things[0]));
    EXPECT_EQ(map.GetOrCreateID(things[2]), 0x00010001u);
    EXPECT_EQ(map.TryGetRef(1), nullptr);
    EXPECT_EQ(map.TryGetRef(0x00010001), things[2]);
    EXPECT_EQ(map.TryGetRef(2), things[1]);
}

TEST(WeakIDMap, ReusesTheSlotsOfDestroyedObjectsWhenFull) {
    WeakIDMap<Thing> map;
    auto things = MakeThings(6);
    for (int i = 0; i < 4; ++i) map.GetOrCreateID(things[i]);
    things[1] = things[2] = nullptr;
    EXPECT_EQ(map.TryGetRef(2), nullptr);

    EXPECT_EQ(map.GetOrCreateID(things[4]), 0x00010002u);
    EXPECT_EQ(map.GetOrCreateID(things[5]), 0x00010003u);
    EXPECT_EQ(map.TryGetRef(2), nullptr);

    std::vector<Ref<Thing>> alive;
    map.ForEachAlive([&](const Ref<Thing>& thing) { alive.push_back(thing); });
    EXPECT_THAT(alive, testing::ElementsAre(things[0], things[3], things[4], things[5]));
}

TEST(WeakIDMap, ThrowsWhenNoIDIsLeft) {
    WeakIDMap<Thing> map(40000);
    auto things = MakeThings(65535);
    for (const auto& thing : things) map.GetOrCreateID(thing);
    EXPECT_EQ(map.TryGetRef(65535), things.back());

    Ref<Thing> another = New<Thing>();
    EXPECT_THROW(map.GetOrCreateID(another), InvalidOperationException);
    things[700] = nullptr;
    EXPECT_EQ(map.GetOrCreateID(another), 0x00010000u + 701);
}

} // namespace
} // namespace Qz::Core
