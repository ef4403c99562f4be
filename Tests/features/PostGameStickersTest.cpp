// Tests the dialog that adds the stickers of a round to the sticker book.
#include "client/fixtures/RoundFixture.h"
#include "engine/ui/Label.h"
#include "features/awards/AwardItemModel.h"
#include "features/stickers/PostGameStickerBookDataProvider.h"
#include "game/adventures/AdventureManager.h"
#include "game/resources/ResourceInventory.h"
#include "screens/ui/taptips/TapTips.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;

struct PostGameStickersTest : FeatureFixture {
    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<AdventurePoint> casino = sim->AdventureManager()->GetAdventures()[0]->AllPoints()[0];
    const Ref<PostGameStickerBookIntent> intent = New<PostGameStickerBookIntent>();
    Ref<PostGameStickerBookDataProvider> data;

    PostGameStickersTest() {
        container->AddInstance(RefTo(ui));
        HUDFeature().Install(*container);
        LinksFeature().Install(*container);
        intent->AdventurePoint = casino;
        for (const char* sticker : {"stickers.tower", "stickers.bus"})
            intent->StickerStartAmounts[GameContent<ProtoSticker>(sticker)] = 0;
        RecordActions({"post_game_sticker_book_update_sticker", "post_game_sticker_book_stickers_finished"});
    }
    static GeneratedLoot Loot(const std::string& resource, int32_t amount) {
        return {.Type = LootType::Resource,
                .Proto = GameContent<ProtoResource>("resources." + resource),
                .Amount = FixedPointNumber(amount)};
    }
    void AddSticker(const std::string& sticker) {
        intent->Stickers.push_back(Loot(sticker, 1));
        sim->Process([&] { sim->Resources()->At(intent->Stickers.back().Proto.ProtoID())->Credit(1); });
    }
    void Open() {
        ui->StackPanelManager->ActivatePanel("PostGameStickerBookDialog", UILayerId::LocalPopupLayer,
                                             {{&TypeOf<PostGameStickerBookDataProvider>(), intent}});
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

TEST_F(PostGameStickersTest, EachStickerLandsOnItsPlace) {
    AddSticker("sticker_tower");
    AddSticker("sticker_bus");
    intent->ExcessLootGrants.push_back(
        {intent->Stickers[1].Proto.Proto().As<ProtoResource>(), 1, {Loot("stamina", 500)}});
    intent->AlsoFound = {Loot("stamina", 44), Loot("sticker_teapot", 1)}; // the player already has enough teapots
    intent->ExcessLootGrants.push_back(
        {intent->AlsoFound[1].Proto.Proto().As<ProtoResource>(), 1, {Loot("stamina", 200)}});
    Open();
    ASSERT_EQ(data->AlsoFound->Count(), 1);
    EXPECT_EQ(data->AlsoFound->At<AwardItemModel>(0)->Quantity->Value(), 244);
    EXPECT_TRUE(stage.LooksLike("post-game-stickers"));
    std::vector<int32_t> counts; // number of collected stickers each time a sticker lands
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
    EXPECT_EQ(Collected(), 0); // no sticker has landed yet
    Play(0.4);                 // the stickers start flying automatically
    EXPECT_TRUE(data->AnimationRunning->Value());
    PressBack();
    Play(7);
    EXPECT_THAT(Take(), ElementsAre("post_game_sticker_book_update_sticker", "post_game_sticker_book_update_sticker",
                                    "post_game_sticker_book_stickers_finished"));
    EXPECT_THAT(counts, ElementsAre(1, 2));
    EXPECT_TRUE(data->StickerCollection->Stickers->At<StickerModel>(1)->ShowExcessLootVFX->Value());
    EXPECT_TRUE(data->ShowInfoText->Value()); // the page still needs another bus
    Tap("Continue");
    Play(1);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(PostGameStickersTest, ACompletePageBringsAStar) {
    AddSticker("sticker_tower");
    AddSticker("sticker_bus");
    AddSticker("sticker_bus");
    Open();
    Tap("Collect");
    Play(0.1);
    stage.Tap("LocalPopupLayer/PostGameStickerBookDialog/Skip"); // makes the remaining stickers fly together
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

// A casino with all its stars keeps offering the same page of stickers.
TEST_F(PostGameStickersTest, ThePlayerCanContinueAfterThePrize) {
    const auto diamonds = sim->Resources()->At(GameContent<ProtoResource>("resources.gold")->ProtoID());
    intent->Stickers = {Loot("sticker_tower", 1)};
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
        EXPECT_EQ(ui->StackPanelManager->IsPanelActive("SimpleRewardsDialog"), !isFull)
            << "no rewards are shown if the player can't hold any more";
        Actions()->TryTriggerAction("simple_rewards_finish");
        Play(3);
        EXPECT_TRUE(data->ShowContinueButton->Value());
        Tap("Continue");
        Play(1);
    }
}

TEST_F(PostGameStickersTest, WithoutStickersThePlayerCanContinueImmediately) {
    AddSticker("sticker_tower");
    intent->Stickers.clear();
    Open();
    EXPECT_EQ(Collected(), 1) << "a present has brought the sticker during the round";
    EXPECT_TRUE(data->ShowContinueButton->Value());
    EXPECT_FALSE(data->ShowCollectButton->Value());
    EXPECT_FALSE(stage.Find("LocalPopupLayer/PostGameStickerBookDialog/Found/Pack").IsActive())
        << "an empty pack isn't shown";
}

} // namespace Brackwen::Client
