#include "game/loot/providers/LootStore.h"

#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {
namespace {

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"soft_limit": 80, "hard_limit": 9000, "excess_loot": {
                      "roll_strategy": "SelectAll", "table_entries": [
                          {"loot_type": "resource", "resource": "resources.gold", "min_amount": "ExcessAmount"}]}},
                  "gold": {"soft_limit": 100, "hard_limit": 200}, "voucher": {"soft_limit": 100, "hard_limit": 200}},
    "loot_stores": {
        "vault": {"collect_timeout": "1h", "should_cap_amount": "Value > 10", "get_capped_amount": "Value / 2",
                  "can_start_collect": "GetAmount(@p{resources.stamina}) >= 10",
                  "loot": [{"all_loot": true},
                           {"type": "None", "key": "resources.stamina", "max": 100, "starting_amount": 5,
                            "amount_to_display_collection_icon": 50}]},
        "small": {"loot": [{"type": "Resource", "all_loot": true, "should_cap_amount": "Value >= 3"}]}}
})j";

struct LootStoreTest : testing::Test {
    const Ref<ProtoDataRoot> root = Compile(cContent);
    MetaWorld world{root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<LootStore> store = New<LootStore>(Find<ProtoLootStore>("loot_stores.vault"), sim->Now().ToDateTime());
    const LootKey chips{LootType::Resource, Find<ProtoResource>("resources.stamina")};
    const LootKey gold{LootType::Resource, Find<ProtoResource>("resources.gold")};

    template<class T> Ref<T> Find(const char* path) const { return root->GetByID<T>(ProtoIDGen::FromPath(path)); }
    bool Put(const LootKey& key, double amount) {
        return store->HandleLoot({.Type = key.Type, .Proto = key.Proto, .Amount = FixedPointNumber(amount)});
    }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
};

struct Watcher : Object {
    void OnFull(const LootKey& key, const LootStore::LootStoreItem& item) {
        full += Format("{0} {1}|", key.Proto->ProtoName(), item.Amount);
    }
    std::string full;
};

TEST_F(LootStoreTest, KeepsLootUpToItsLimits) {
    const auto watcher = New<Watcher>();
    store->OnItemFull().Add({watcher.Get(), &Watcher::OnFull});
    EXPECT_FALSE(store->CanCollect());
    sim->AddToSim(store);
    EXPECT_EQ(store->Item(chips).Amount, 5);
    EXPECT_TRUE(Put(chips, 60));
    EXPECT_EQ(watcher->full, "");
    EXPECT_TRUE(Put(chips, 60));
    EXPECT_EQ(store->Item(chips).Amount, 100);
    EXPECT_TRUE(store->Item(chips).IsFull && store->IsFull());
    EXPECT_FALSE(Put(chips, 10));
    // The store's own limit applies to loot whose entry has no limit.
    EXPECT_TRUE(Put(gold, 14));
    EXPECT_EQ(store->Item(gold).Amount, 7);
    EXPECT_EQ(watcher->full, "stamina 100|");

    EXPECT_TRUE(store->SetProto(Find<ProtoLootStore>("loot_stores.small")));
    EXPECT_FALSE(store->SetProto(Find<ProtoLootStore>("loot_stores.small")));
    store->Clear();
    EXPECT_TRUE(Put(gold, 2));
    EXPECT_FALSE(Put(gold, 2)); // refused, because `small` defines no `get_capped_amount`
    EXPECT_EQ(store->Item(gold).Amount, 2);
    EXPECT_FALSE(store->CanHandleType(LootType::Powerup));
    EXPECT_TRUE(LootStore().CanHandleType(LootType::Powerup));
}

TEST_F(LootStoreTest, CollectGrantsLootUpToTheSoftLimitAndKeepsTheRest) {
    sim->AddToSim(store);
    Put(chips, 55);
    EXPECT_FALSE(store->Item(chips).ShouldDisplayCollectionIcon);
    Wait(TimeSpan::FromHours(1));
    EXPECT_TRUE(store->Item(chips).ShouldDisplayCollectionIcon);
    sim->RemoveFromSim(store);
    sim->AddToSim(store); // the loot can still be collected
    EXPECT_TRUE(store->Item(chips).ShouldDisplayCollectionIcon);
    sim->Resources()->Chips()->SetStackCount(50);
    const auto got = store->Collect();
    ASSERT_EQ(got.size(), 1u);
    EXPECT_EQ(got[0].Amount, 30);
    EXPECT_EQ(store->Item(chips).Amount, 30);
    EXPECT_TRUE(store->LastUnclaimedLoot().Contains(chips));
    EXPECT_EQ(sim->Resources()->At(IDs::Resources::Diamonds)->Current(), 0); // the rest isn't converted into diamonds
    EXPECT_FALSE(store->Item(chips).ShouldDisplayCollectionIcon);
    sim->Resources()->Chips()->SetStackCount(0);
    Put(gold, 0.5);
    store->Collect();
    EXPECT_TRUE(store->LastUnclaimedLoot().IsEmpty());
    EXPECT_EQ(store->Item(gold).Amount, FixedPointNumber::OneHalf);
    EXPECT_FALSE(store->CanCollect());
    // Fewer than 10 chips can't be collected.
    Wait(TimeSpan::FromHours(2));
    Put(chips, 9);
    EXPECT_FALSE(store->Item(chips).ShouldDisplayCollectionIcon);

    const LootKey gone{LootType::PortraitItem, ProtoRef<ProtoIdentifiable>::CreateInvalid(5)};
    Put(gone, 0);
    ASSERT_EQ(store->Collect().size(), 1u); // only the chips
    EXPECT_TRUE(store->LastUnclaimedLoot().Contains(gone));
    EXPECT_TRUE(store->Loot().Contains(gone));
}

TEST(LootStoreContent, ReportsInvalidEntries) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"({"loot_stores": {"a": {"loot": [
        {"all_loot": true, "max": 5}, {"max": 5, "should_cap_amount": "true", "key": "x"},
        {"get_capped_amount": "1", "starting_amount": 5}], "get_capped_amount": "1", "collect_timeout": "-1s"}}})"));
    const std::string errors = testing::internal::GetCapturedStdout();
    for (const char* error : {"when all_loot is true", "but not both", "either max or should_cap_amount is also",
                              "other than resources", "if should_cap_amount is also"})
        EXPECT_THAT(errors, testing::HasSubstr(error));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
