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
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    StickerBook& book = *sim->StickerBook();
    const Ref<Proto::ProtoStickerCollection> london =
        GameContent<Proto::ProtoStickerCollection>("sticker_collections.london_1"); // needs a tower and two buses
    const Ref<Adventures::AdventurePoint> point = sim->AdventureManager()->GetAdventures().at(0)->AllPoints().at(0);

    StickerBookTest() { world.player->SetSim(sim); }
    Ref<Resource> Sticker(const char* name) { return sim->Resources()->At(ProtoIDGen::FromPath(name)); }
    void CheckCompletion() {
        sim->Process([&] { sim->Publish(CheckStickerBookCompleteEvent()); });
    }
};

TEST_F(StickerBookTest, RewardDependsOnThePlayersLevelAtCompletion) {
    sim->StartSession({});
    const int32_t chips = sim->Resources()->Chips()->Current();
    const auto claim = New<ClaimStickerCollectionCmd>(london);
    world.Handle(claim);
    EXPECT_EQ(point->Stars, 0);

    Sticker("resources.sticker_tower")->Credit(1);
    Sticker("resources.sticker_bus")->Credit(3);
    EXPECT_EQ(book.CollectionsReadyToClaim(), 1);
    EXPECT_EQ(book.GetCollectionByResource(Sticker("resources.sticker_bus")->Proto()), london);
    CheckCompletion();
    sim->Process([&] { sim->Player()->SetXP(400); }); // level 5
    CheckCompletion();
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID())->Level, 1);

    std::string events;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const CollectionQuest& event) {
        events += event.IsCollectionComplete ? "complete again" : "claimed";
    });
    world.Handle(claim);
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 1000);
    EXPECT_EQ(Sticker("resources.sticker_bus")->Current(), 1);
    EXPECT_EQ(point->Stars, 1);
    const auto twoStars = sim->QuestManager()->GetQuestData(GameContent<ProtoQuest>("quests_fulfillment.superstar"));
    EXPECT_EQ(twoStars->Quest->Progress(), 1);
    EXPECT_EQ(events, "claimed");
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID()), nullptr);
}

TEST_F(StickerBookTest, WeeklyQuestCountsOnlyCollectionsOfRooms) {
    sim->Process([&] { sim->Player()->SetXP(400); }); // level 5; weekly quests start at level 3
    sim->StartSession({});
    const auto isDone = [&](const CollectionQuest& claimed) {
        sim->Process([&] { sim->Publish(claimed); });
        return sim->QuestManager()->IsQuestReadyToCollect(GameContent<ProtoQuest>("quests_collections.album"));
    };
    EXPECT_FALSE(isDone({}));
    EXPECT_TRUE(isDone({.ZidorRoom = london->ZidorRoom.Proto()}));
}

TEST_F(StickerBookTest, RemovesCompletedCollectionsThatNoCasinoHasAnyMore) {
    Sticker("resources.sticker_tower")->Credit(1);
    Sticker("resources.sticker_bus")->Credit(2);
    CheckCompletion();
    point->Stars = 1;
    CheckCompletion();
    EXPECT_EQ(book.GetStickyDataOfCompletedCollection(london->ProtoID()), nullptr);
}

TEST_F(StickerBookTest, RemembersSeenCollections) {
    EXPECT_FALSE(book.HasSeenCollectionReadyToClaim(london));
    for (int32_t times = 0; times < 2; ++times) world.Handle(New<SeenCollectionReadyToClaimCommand>(london));
    EXPECT_TRUE(book.HasSeenCollectionReadyToClaim(london));
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
