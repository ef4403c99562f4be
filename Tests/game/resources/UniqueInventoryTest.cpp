#include "game/resources/UniqueInventory.h"

#include "core/events/Subscriber.h"
#include "core/stats/ClampedValue.h"
#include "game/MetaWorld.h"

namespace Brackwen::Sim::MetaTest {

struct Badges : UniqueInventory<IClamped> {};
struct Pets : UniqueInventory<SimObject> {};

TEST(UniqueInventory, LimitsTheNumberOfItems) {
    const auto badges = New<Badges>();
    badges->SetHardLimit(3);
    badges->SetSoftLimit(2);
    std::vector<Ref<IClamped>> all;
    for (int32_t i = 0; i < 4; ++i) all.push_back(New<IClamped>(0, 9, i));
    EXPECT_TRUE(badges->Add(all[0], true));
    EXPECT_TRUE(badges->Add(all[1], true));
    EXPECT_FALSE(badges->Add(all[2], true));
    EXPECT_TRUE(badges->Add(all[2], false));
    EXPECT_FALSE(badges->Add(all[3], false));

    struct Listener : Object {
        int32_t calls = 0;
        void OnChange() { ++calls; }
    };
    const auto listener = New<Listener>();
    badges->OnChange().Add({listener, &Listener::OnChange});
    all[0]->SetCurrent(5);
    EXPECT_EQ(listener->calls, 1);
    badges->SetHardLimit(1);
    EXPECT_THAT(badges->Items(), testing::ElementsAre(all[0]));
    EXPECT_EQ(listener->calls, 3);
}

TEST(UniqueInventory, AddsItemsToTheSimulationAndRemovesThem) {
    const MetaWorld world;
    const Ref<MetaSimulation> sim = world.NewPlayer(1);
    const auto pets = sim->AddToSim(New<Pets>());
    const auto cat = New<SimObject>(), dog = New<SimObject>();
    pets->Add(cat, false);
    pets->Add(dog, false);
    EXPECT_EQ(cat->Sim(), sim);
    EXPECT_EQ(pets->ClearAndKeepItemsInSim().size(), 2u);
    EXPECT_EQ(cat->Sim(), sim);
    EXPECT_FALSE(cat->Parent());
    pets->Add(dog, false);
    pets->ClearAndRemoveItemsFromSim();
    EXPECT_FALSE(dog->Sim());

    Subscriber subscriber;
    int32_t old = 0;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const UniqueInventoryHardLimitChangeEvent& change) {
        old = change.OldInventoryLimit;
    });
    pets->SetHardLimit(5);
    EXPECT_EQ(old, 999);
}

} // namespace Brackwen::Sim::MetaTest
