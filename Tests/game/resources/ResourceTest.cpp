#include "game/MetaWorld.h"
#include "game/resources/ProtoCheatResource.h"

namespace Brackwen::Sim::MetaTest {

struct ResourceTest : testing::Test {
    MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    const Ref<ResourceInventory> resources = sim->Resources();
    const Ref<Resource> chips = resources->Chips();
};

TEST_F(ResourceTest, AmountStaysBetweenZeroAndTheHardLimit) {
    chips->Credit(INT32_MAX);
    EXPECT_EQ(chips->Current(), 1000);
    chips->Spend(1000);
    EXPECT_EQ(chips->Current(), 0);
    EXPECT_THROW(chips->Spend(1), InvalidOperationException);
    chips->Credit(-5);
    EXPECT_EQ(TextOf(chips), "[resources.stamina]x0");

    sim->TotalDaysPlayed = -300;
    chips->SetStackCount(900);
    struct Listener : Object {
        int32_t last = 0;
        void OnChips(int32_t amount) { last = amount; }
    };
    const auto listener = New<Listener>();
    chips->OnChange().Add({listener, &Listener::OnChips});
    resources->StartSession();
    EXPECT_EQ(chips->Current(), 700);
    EXPECT_EQ(listener->last, 700);
}

TEST_F(ResourceTest, LimitsChangeOnlyWhenTheyAreEvaluated) {
    const Ref<Resource> vouchers = resources->At(IDs::Resources::Vouchers);
    EXPECT_EQ(vouchers->StackSoftLimit(), 500); // number of chips when the limit was last evaluated
    chips->Spend(100);
    vouchers->EvaluateLimits();
    EXPECT_EQ(vouchers->StackSoftLimit(), 400);
    EXPECT_EQ(vouchers->PrevStackSoftLimit(), 500);
    vouchers->SetAdditionalStorage(sim, 50);
    EXPECT_EQ(vouchers->StackSoftLimit(), 450);
    vouchers->SetAdditionalStorage(sim, -900);
    EXPECT_EQ(vouchers->StackSoftLimit(), 0);
    vouchers->SetAdditionalStorage(sim, 0);
    EXPECT_EQ(vouchers->StackSoftLimit(), 400);
}

TEST_F(ResourceTest, AddHonorsTheSoftLimitOnRequest) {
    const struct {
        int32_t before, amount;
        bool honorSoftCap;
        int32_t added, after;
    } cases[] = {
        {390, 30, true, 10, 400},  {400, 30, true, 0, 400},    {450, 30, true, 0, 450},
        {390, 30, false, 30, 420}, {990, 30, false, 30, 1000}, {10, -30, false, -30, 0},
    };
    for (const auto& each : cases) {
        chips->SetStackCount(each.before);
        EXPECT_EQ(resources->Add(chips->InventoryKey(), each.amount, each.honorSoftCap), each.added) << each.before;
        EXPECT_EQ(chips->Current(), each.after) << each.before;
    }
    EXPECT_THROW(resources->Set(ProtoRef<ProtoResource>::CreateInvalid(5), 1), InvalidOperationException);
}

TEST_F(ResourceTest, LoadedInventoryMatchesTheContent) {
    chips->SetStackCount(123);
    resources->At(IDs::Resources::Diamonds)->SetStackCount(7);
    world.store->Save<MetaSimulation>(MetaSimulation::PID(), sim);
    MetaWorld next(Compile(R"({"resources": {
        "tea": {"initial_stack_count": 3, "soft_limit": 1, "hard_limit": 9},
        "stamina": {"soft_limit": 1, "hard_limit": 900}}})"));
    next.store->SetPersistencyData(world.store->RetrievePersistencyData(), true);
    const auto loaded = next.store->Load<MetaSimulation>(MetaSimulation::PID());
    std::string all;
    for (const auto& [protoID, resource] : *loaded->Resources()) all += TextOf(resource);
    EXPECT_EQ(all, "[resources.stamina]x123[resources.tea]x3");

    MetaWorld again; // the default content defines diamonds again, so the player gets them back
    again.store->SetPersistencyData(next.store->RetrievePersistencyData(), true);
    const auto back = again.store->Load<MetaSimulation>(MetaSimulation::PID());
    EXPECT_EQ(back->Resources()->At(IDs::Resources::Diamonds)->Current(), 7);
}

TEST(ResourceContentTest, ResourcesNeedBothLimits) {
    testing::internal::CaptureStdout();
    EXPECT_FALSE(Compile(R"({"resources": {"gold": {"soft_limit": 9}}})"));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("resources.gold: A resource needs both"));
}

TEST_F(ResourceTest, CheatResourceHasAResourceAndAQuantity) {
    const auto cheat = Content()->GetByID<ProtoCheatResource>(ProtoIDGen::FromPath("cheat_resources.rich"));
    EXPECT_EQ(cheat->Resource, resources->At(IDs::Resources::Diamonds)->InventoryKey());
    EXPECT_EQ(cheat->Quantity, 5);
}

} // namespace Brackwen::Sim::MetaTest
