#include "game/loot/PrizeBoxes.h"

#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/loot/LootContainers.h"
#include "game/loot/LootEvents.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

constexpr std::string_view cContent = R"j({
    "resources": {"stamina": {"soft_limit": 900, "hard_limit": 900}, "gold": {"soft_limit": 900, "hard_limit": 900}},
    "econ_modifiers": {"all": {"resource_multiplier": {"resources.gold": {"offers": 2}}}},
    "prize_boxes": {
        "gold": {"friendly_name": "Gold", "potential_rolls": 3, "chance_per_roll": 100,
                 "loot": {"roll_strategy": "SelectAll", "table_entries": [
                     {"loot_type": "Resource", "resource": "resources.gold", "min_amount": 5, "max_amount": 5}]},
                 "bonus_loot": {"roll_strategy": "SelectAll", "table_entries": [
                     {"loot_type": "Resource", "resource": "resources.stamina", "min_amount": 7, "max_amount": 7}]}},
        "empty": {"friendly_name": "Empty", "potential_rolls": 3, "chance_per_roll": 100,
                  "loot": {"roll_strategy": "SelectAll"}}}
})j";

struct PrizeBoxesTest : testing::Test {
    const Ref<ProtoDataRoot> content = CompileWithAllCommands(cContent);
    MetaWorld world{content};
    Ref<MetaSimulation> sim = world.NewPlayer(7);
    std::vector<int32_t> grants;
    Subscriber subscriber;

    PrizeBoxesTest() { RecordGrants(); }
    void RecordGrants() {
        world.player->SetSim(sim);
        subscriber.SubscribeGlobal(sim->EventDispatcher(), [this](const LootGrantedEvent& granted) {
            grants.push_back(granted.Loot.at(0).WholeAmount());
        });
    }
    Ref<Proto::ProtoPrizeBox> Box(const std::string& name) const {
        return content->GetByID<Proto::ProtoPrizeBox>(ProtoIDGen::FromPath("prize_boxes." + name));
    }
    void GiveBoxes(const std::string& name, int32_t count, const std::string& source = "") {
        sim->Process([&] {
            ClaimLoot(*sim, {{.Type = LootType::PrizeBox, .Proto = Box(name), .Amount = FixedPointNumber(count)}},
                      {.Source = source});
        });
    }
    void Open(const std::string& name, const std::string& source = "") {
        const auto open = New<AwardPrizeBoxCmd>();
        open->prizeBox = Box(name);
        open->EconSource = source;
        world.Handle(open);
    }
};

TEST_F(PrizeBoxesTest, EachOwnedBoxOpensOnce) {
    Open("gold");
    EXPECT_THAT(grants, ElementsAre());
    GiveBoxes("gold", 1);
    Open("gold");
    EXPECT_THAT(grants, ElementsAre(7, 7, 7, 5)); // bonus loot is granted first
    Open("gold");
    EXPECT_EQ(grants.size(), 4u);

    GiveBoxes("empty", 1);
    const int64_t random = sim->Random()->PeekCurrent();
    Open("empty");
    EXPECT_EQ(grants.size(), 4u);
    EXPECT_EQ(sim->Random()->PeekCurrent(), random); // an empty box draws no random numbers
}

// Boxes that are still unopened when the game closes can be opened in a later session.
TEST_F(PrizeBoxesTest, UnopenedBoxesStayForLaterSessions) {
    GiveBoxes("gold", 1);
    GiveBoxes("gold", 2);
    const auto gone = ProtoRef<Proto::ProtoPrizeBox>::CreateInvalid(99); // a box that a patch removed
    sim->UnopenedPrizeBoxes[gone] = 1;
    sim->PendingLootContainers = {{{.Type = LootType::PrizeBox, .Proto = Box("gold"), .Amount = FixedPointNumber(1)}}};
    for (int32_t session = 0; session < 2; ++session) {
        sim->StartSession({});
        ASSERT_EQ(sim->PendingLootContainers.size(), 2u);
        EXPECT_EQ(sim->PendingLootContainers[1].at(0).WholeAmount(), 2);
        EXPECT_EQ(sim->PendingLootContainers[1].size(), 1u);
        EXPECT_TRUE(sim->UnopenedPrizeBoxes.Contains(gone));
    }
    sim->PendingLootContainers.push_back({{.Type = LootType::PlayerExperience}});
    ClearPendingLootContainersCmd().Apply(*sim); // clears everything except unopened boxes
    ASSERT_EQ(sim->PendingLootContainers.size(), 1u);
    EXPECT_EQ(sim->PendingLootContainers[0].at(0).WholeAmount(), 3);
    GiveBoxes("gold", 1);
    Open("gold"); // opens the new box, so the pending boxes stay
    EXPECT_EQ(sim->PendingLootContainers[0].at(0).WholeAmount(), 3);
    for (int32_t box = 0; box < 3; ++box) Open("gold");
    EXPECT_TRUE(sim->PendingLootContainers.empty());
}

// The multiplier depends on the source, so each box is stored with its source. The source sent by the client is used
// only for boxes that were stored without one.
TEST_F(PrizeBoxesTest, StoredSourceDecidesTheMultiplier) {
    GiveBoxes("gold", 1);
    GiveBoxes("gold", 1, "offers");
    ++sim->UnopenedPrizeBoxes[Box("gold")]; // a box stored without a source by an older release
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    const std::string state = world.store->RetrievePersistencyData();
    world.store->EjectPersistencyRecord();
    world.store->SetPersistencyData(state, true);
    sim = world.store->Load<MetaSimulation>(MetaSimulation::PID());
    RecordGrants();
    sim->StartSession({});
    for (int32_t box = 0; box < 3; ++box) Open("gold", "offers");
    EXPECT_THAT(grants, ElementsAre(7, 7, 7, 10, 7, 7, 7, 5, 7, 7, 7, 10));
}

TEST(GachaTest, NeedsATable) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(CompileWithAllCommands(R"({"gacha": {"daily": {"name": "Daily"}}})"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("Value for 'table' must be defined."));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
