#include "game/quests/StickerBook.h"
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/adventures/AdventureManager.h"
#include "game/loot/LootEvents.h"
#include "game/quests/QuestManager.h"
#include "game/quests/StickerCommands.h"
#include "game/zidor/GameContent.h"
#include "game/zidor/content/ProtoZidorRoom.h"

namespace Brackwen::Sim::MetaTest {
namespace {

struct StickerBookTest : testing::Test {
    MetaWorld world{GameContentFolder().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    StickerBook& book = *sim->StickerBook();
    const Ref<Proto::ProtoStickerCollection> london =
        GameContent<Proto::ProtoStickerCollection>("sticker_collections.london_1"); // a tower and two buses
    const Ref<Adventures::AdventurePoint> point = sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);

    StickerBookTest() { world.player->SetSim(sim); }
    Ref<Resource> Sticker(const char* name) { return sim->Resources()->At(ProtoIDGen::FromPath(name)); }
    void Check() {
        sim->Process([&] { sim->Publish(CheckStickerBookCompleteEvent()); });
    }
};

TEST_F(StickerBookTest, ACollectionIsExchangedForTheRewardOfTheLevelThatCompletedIt) {
    sim->StartSession({});
    const int32_t chips = sim->Resources()->Chips()->Current();
    const auto claim = New<ClaimStickerCollectionCmd>(london);
    world.Handle(claim);
    EXPECT_EQ(point->Stars, 0);

    Sticker("resources.sticker_tower")->Credit(1);
    Sticker("resources.sticker_bus")->Credit(3);
    EXPECT_EQ(book.CollectionsReadyToClaim(), 1);
    EXPECT_EQ(book.GetCollectionByResource(Sticker("resources.sticker_bus")->Proto()), london);
    Check();
    sim->Process([&] { sim->Player()->SetXP(400); }); // level 5
    Check();
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID())->Level, 1);

    std::string told;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const CollectionQuest& event) {
        told += event.IsCollectionComplete ? "complete again" : "claimed";
    });
    world.Handle(claim);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 1000);
    EXPECT_EQ(Sticker("resources.sticker_bus")->Current(), 1);
    EXPECT_EQ(point->Stars, 1);
    const auto twoStars = sim->QuestManager()->GetQuestData(GameContent<ProtoQuest>("quests_fulfillment.superstar"));
    EXPECT_EQ(twoStars->Quest->Progress(), 1);
    EXPECT_EQ(told, "claimed");
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID()), nullptr);
}

TEST_F(StickerBookTest, TheWeeksQuestAsksForAPageAndNotForAnEventsBasket) {
    sim->Process([&] { sim->Player()->SetXP(400); }); // level 5 has the week's quests
    sim->StartSession({});
    const auto isDone = [&](const CollectionQuest& claimed) {
        sim->Process([&] { sim->Publish(claimed); });
        return sim->QuestManager()->IsQuestReadyToCollect(GameContent<ProtoQuest>("quests_collections.album"));
    };
    EXPECT_FALSE(isDone({}));
    EXPECT_TRUE(isDone({.ZidorRoom = london->ZidorRoom.Proto()}));
}

TEST_F(StickerBookTest, ForgetsCollectionsThatNoCasinoHasAnyMore) {
    Sticker("resources.sticker_tower")->Credit(1);
    Sticker("resources.sticker_bus")->Credit(2);
    Check();
    point->Stars = 1;
    Check();
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID()), nullptr);
}

TEST_F(StickerBookTest, RemembersWhatThePlayerHasSeen) {
    EXPECT_FALSE(book.HasSeenCollectionReadyToClaim(london));
    for (int32_t times = 0; times < 2; ++times) world.Handle(New<SeenCollectionReadyToClaimCommand>(london));
    EXPECT_TRUE(book.HasSeenCollectionReadyToClaim(london));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
