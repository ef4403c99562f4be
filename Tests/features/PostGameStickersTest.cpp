// The stickers of a round on their way into the book.
#include "client/boot/Features.h"
#include "client/fixtures/RoundFixture.h"
#include "core/events/Publish.h"
#include "engine/ui/Label.h"
#include "features/awards/AwardItemModel.h"
#include "features/stickers/PostGameStickerBookDataProvider.h"
#include "game/EventDomains.h"
#include "game/adventures/AdventureManager.h"
#include "game/resources/ResourceInventory.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct PostGameStickersTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<AdventurePoint> casino = sim->AdventureManager()->GetAdventures()[0]->AllPoints()[0];
    const Ref<PostGameStickerBookIntent> won = New<PostGameStickerBookIntent>();
    Ref<PostGameStickerBookDataProvider> data;

    PostGameStickersTest() {
        container->AddInstance(RefTo(ui));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        won->AdventurePoint = casino;
        for (const char* sticker : {"stickers.tower", "stickers.bus"})
            won->StickerStartAmounts[GameContent<ProtoSticker>(sticker)] = 0;
        Hear({"post_game_sticker_book_update_sticker", "post_game_sticker_book_stickers_finished"});
    }
    static GeneratedLoot Loot(const std::string& resource, int32_t amount) {
        return {.Type = LootType::Resource,
                .Proto = GameContent<ProtoResource>("resources." + resource),
                .Amount = FixedPointNumber(amount)};
    }
    void Win(const std::string& sticker) {
        won->Stickers.push_back(Loot(sticker, 1));
        sim->Process([&] { sim->Resources()->At(won->Stickers.back().Proto.ProtoID())->Credit(1); });
    }
    void Open() {
        ui->StackPanelManager->ActivatePanel("PostGameStickerBookDialog", UILayerId::LocalPopupLayer,
                                             {{&TypeOf<PostGameStickerBookDataProvider>(), won}});
        Play(1);
        data = Data()->GetDataProvider<PostGameStickerBookDataProvider>();
    }
    void Play(double seconds) {
        for (int steps = static_cast<int>(seconds * 20); steps > 0; --steps) {
            stage.Play(0.05);
            for (const auto& load : std::exchange(loader->Waiting, {})) load();
        }
    }
    void Tap(const char* button) { stage.Tap("LocalPopupLayer/PostGameStickerBookDialog/Foot/" + std::string(button)); }
    int32_t Collected() { return data->StickerCollection->Progress->Current->AsInt(); }
};

} // namespace

TEST_F(PostGameStickersTest, EachLandsOnItsPlace) {
    Win("sticker_tower");
    Win("sticker_bus");
    won->ExcessLootGrants.push_back({won->Stickers[1].Proto.Proto().As<ProtoResource>(), 1, {Loot("stamina", 500)}});
    won->AlsoFound = {Loot("stamina", 44), Loot("sticker_teapot", 1)}; // the player has enough teapots
    won->ExcessLootGrants.push_back({won->AlsoFound[1].Proto.Proto().As<ProtoResource>(), 1, {Loot("stamina", 200)}});
    Open();
    ASSERT_EQ(data->AlsoFound->Count(), 1);
    EXPECT_EQ(data->AlsoFound->At<AwardItemModel>(0)->Quantity->Value(), 244);
    EXPECT_TRUE(stage.LooksLike("post-game-stickers"));
    std::vector<int32_t> counts; // how many stickers are collected, each time that one lands
    Actions()->AddActionListener("post_game_sticker_book_update_sticker",
                                 [&](const std::string&, const Value&) { counts.push_back(Collected()); });
    const std::string rewards = "LocalPopupLayer/PostGameStickerBookDialog/Card/Rewards";
    stage.Find(rewards).Children().back()->Name = "Star";
    Layer(UILayerId::TapTipLayer).Add<TapTipProvider>();
    Play(0.1);
    stage.Press(rewards + "/Star");
    Play(0.6);
    EXPECT_EQ(stage.Get<Label>("TapTipLayer/GenericTapTip/Title")._text, "Star Bonus+");
    stage.Release();
    Play(0.3);
    EXPECT_EQ(Collected(), 0); // as before the round
    Play(0.4);                 // now they fly on their own
    EXPECT_TRUE(data->AnimationRunning->Value());
    PressBack();
    Play(7);
    EXPECT_THAT(Take(), ElementsAre("post_game_sticker_book_update_sticker", "post_game_sticker_book_update_sticker",
                                    "post_game_sticker_book_stickers_finished"));
    EXPECT_THAT(counts, ElementsAre(1, 2));
    EXPECT_TRUE(data->StickerCollection->Stickers->At<StickerModel>(1)->ShowExcessLootVFX->Value());
    EXPECT_TRUE(data->ShowInfoText->Value()); // the page still lacks a bus
    Tap("Continue");
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(PostGameStickersTest, ACompletePageBringsAStar) {
    Win("sticker_tower");
    Win("sticker_bus");
    Win("sticker_bus");
    Open();
    Tap("Collect");
    Play(0.1);
    stage.Tap("LocalPopupLayer/PostGameStickerBookDialog/Skip"); // the others fly together
    Play(9);
    EXPECT_TRUE(data->ShowCollectStarButton->Value());
    Tap("Star");
    Play(1);
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("StarUpDialog"));
    Actions()->TriggerAction("star_up_finished");
    Play(1);
    EXPECT_TRUE(data->ShowContinueButton->Value());
    EXPECT_EQ(casino->Stars, 1);
}

// A casino that has all its stars offers the same page of stickers again and again.
TEST_F(PostGameStickersTest, ThePlayerGoesOnAfterAPrize) {
    const auto diamonds = sim->Resources()->At(GameContent<ProtoResource>("resources.gold")->ProtoID());
    won->Stickers = {Loot("sticker_tower", 1)};
    for (const bool isFull : {false, true}) {
        sim->Process([&] {
            casino->SetStars(casino->Proto()->MaxStars());
            for (const auto& each : casino->CurrentStickerCollection()->GetResourceAndAmountsForCompletion())
                sim->Resources()->At(each.Resource.ProtoID())->Credit(each.Amount);
            if (isFull) diamonds->Credit(diamonds->Max());
        });
        Open();
        Play(6);
        Tap("Prize");
        Play(1);
        EXPECT_EQ(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"), !isFull) << "there is nothing to show";
        Actions()->TryTriggerAction("simple_rewards_finish");
        Play(3);
        EXPECT_TRUE(data->ShowContinueButton->Value());
        Tap("Continue");
        Play(1);
    }
}

TEST_F(PostGameStickersTest, WithoutStickersThePlayerGoesOn) {
    Open();
    EXPECT_TRUE(data->ShowContinueButton->Value());
    EXPECT_FALSE(data->ShowCollectButton->Value());
    EXPECT_FALSE(stage.Find("LocalPopupLayer/PostGameStickerBookDialog/Found/Pack").IsActive()) << "nothing was in it";
}

} // namespace Brackwen::Client
