#include "game/MetaWorld.h"
#include "game/loot/EventLootTables.h"
#include "game/loot/Gacha.h"
#include "game/loot/LootContainerManager.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::MetaTest {
namespace {

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"soft_limit": 1000, "hard_limit": 9000}, "gold": {"soft_limit": 100, "hard_limit": 200}},
    "player": {"default_name": "P{0}", "min_name_length": 1, "max_name_length": 9, "level_progression": [0, 100, 300],
               "rewards": [{"roll_strategy": "SelectAll"}, {"roll_strategy": "SelectAll"},
                           {"roll_strategy": "SelectAll"}]},
    "loot_containers": {
        "small": {"initial_stack_count": 4, "time_to_complete": "1h", "rewards": TABLE},
        "large": {"time_to_complete": "8h", "rewards": TABLE}},
    "loot_container_manager": {
        "icon": "chest", "num_slots": "Sim.Player.Level * 2 + Sim.Player.TotalStarLevel", "rush_complete_cost": [
            {"spendable": "Sim.Resources.Chips", "amount": "LootSlot.GetCompleteMinutesRemaining(Sim.Now).ToInt()"}]},
    "gacha": {"wheel": {"table": {"roll_strategy": "SelectAll"}}},
    "event_loot_tables": {
        "last": {"loot": TABLE}, "late": {"priority_order": 5, "loot": TABLE},
        "early": {"priority_order": 2, "loot": TABLE, "requirements": {"exp": "ZidorRoom.MaxPlayers == 3"}}}
})j";

Ref<ProtoDataRoot> CompileTables() {
    std::string text(cContent);
    for (size_t at; (at = text.find("TABLE")) != std::string::npos;)
        text.replace(at, 5, R"({"roll_strategy": "SelectAll", "table_entries": []})");
    return Compile(text);
}

struct LootContainersTest : testing::Test {
    const Ref<ProtoDataRoot> root = CompileTables();
    MetaWorld world{root};
    Ref<MetaSimulation> sim = world.NewPlayer(7);

    template<class T> Ref<T> Find(const char* path) const { return root->GetByID<T>(ProtoIDGen::FromPath(path)); }
    void Wait(TimeSpan time) {
        world.clock.Advance(time);
        sim->UpdateTo(sim->CommandTime());
    }
    void Reload() {
        world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
        const std::string state = world.store->RetrievePersistencyData();
        world.store->EjectPersistencyRecord();
        world.store->SetPersistencyData(state, true);
        sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
    }
};

TEST_F(LootContainersTest, CookInSlotsUntilReadyOrRushed) {
    const auto small = Find<ProtoLootContainer>("loot_containers.small");
    const auto large = Find<ProtoLootContainer>("loot_containers.large");
    LootContainerManager* manager = sim->LootContainerManager().Get();
    ASSERT_EQ(manager->NumSlots(), 2);
    EXPECT_FALSE(manager->GetSlotNearestToCompletion());
    manager->LootSlots()[0]->StartCooking(large);
    manager->LootSlots()[1]->StartCooking(small);
    EXPECT_FALSE(manager->HasOpenSlot());
    EXPECT_EQ(manager->GetSlotNearestToCompletion(), manager->LootSlots()[1]);
    Wait(TimeSpan::FromMinutes(30));
    EXPECT_EQ(manager->GetRushCost(manager->LootSlots()[1]).at(0).Amount, 30);
    Reload();
    manager = sim->LootContainerManager().Get();
    Wait(TimeSpan::FromMinutes(30));
    EXPECT_TRUE(manager->LootSlots()[1]->ReadyToCollect());
    EXPECT_EQ(manager->GetHighestProtoReadyToCollect(), small);
    manager->RushLootContainer(manager->LootSlots()[0]);
    EXPECT_EQ(manager->GetHighestProtoReadyToCollect(), large);
    manager->ClaimLootContainer(manager->LootSlots()[0]);
    EXPECT_TRUE(manager->HasOpenSlot());
    EXPECT_TRUE(manager->GetRushCost(manager->LootSlots()[0]).empty());

    sim->Player()->SetLevel(2);
    manager->StartSession();
    EXPECT_EQ(manager->NumSlots(), 4);
    sim->Player()->SetXP(0);
    manager->StartSession();
    EXPECT_EQ(manager->NumSlots(), 4);
}

TEST_F(LootContainersTest, HaveNoStackLimitByDefault) {
    const Ref<Resource>& small = sim->LootContainerInventory()->At(ProtoIDGen::Of("loot_containers.small"));
    EXPECT_EQ(small->StackHardLimit(), INT32_MAX);
    EXPECT_EQ(small->StackSoftLimit(), INT32_MAX);
    EXPECT_TRUE(sim->LootContainerInventory()->HasAnyLootContainers());
    EXPECT_THROW(small->Spend(5), InvalidOperationException);
    EXPECT_EQ(small->Current(), 4);
}

// Event loot tables and loot that the player hasn't seen yet must survive saving and loading on the server.
TEST_F(LootContainersTest, EventLootTablesAndPendingLootAreStored) {
    const Ref<SimObject> event = sim->LootContainerManager(), other = sim->Player();
    for (const char* path : {"event_loot_tables.last", "event_loot_tables.late"})
        sim->EventLootTables.Add(event, Find<ProtoEventLootTable>(path));
    sim->EventLootTables.Add(other, Find<ProtoEventLootTable>("event_loot_tables.early"));
    sim->EventLootTables.Add(other, ProtoRef<ProtoEventLootTable>::CreateInvalid(5)); // a table that no longer exists
    const auto tables = [this](int32_t playersInRoom) {
        const auto room = New<Proto::ProtoZidorRoom>();
        room->MaxPlayers = playersInRoom;
        const auto context = New<EventLootTableRequirementContext>(sim, room);
        std::string names;
        for (const auto& table : sim->EventLootTables.For(context)) names += std::string(table->ProtoName()) + " ";
        return names;
    };
    sim->PendingLootContainers.push_back({{.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(3)}});
    ++sim->GachaRollCounts[Find<ProtoGacha>("gacha.wheel")];
    Reload();
    EXPECT_EQ(tables(3), "early late last ");
    EXPECT_EQ(tables(50), "late last ");
    sim->EventLootTables.Remove(sim->LootContainerManager());
    EXPECT_EQ(tables(3), "early ");
    EXPECT_EQ(sim->GachaRollCounts.At(Find<ProtoGacha>("gacha.wheel")), 1);
    ASSERT_EQ(sim->PendingLootContainers.size(), 1u);
    EXPECT_EQ(sim->PendingLootContainers[0].at(0).WholeAmount(), 3);
    ClearPendingLootContainersCmd().Apply(*sim);
    EXPECT_TRUE(sim->PendingLootContainers.empty());
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
