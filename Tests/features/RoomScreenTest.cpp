#include "client/fixtures/RoomStage.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "engine/device/Preferences.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "features/awards/AwardsDataProvider.h"
#include "features/room/hud/BallTray.h"
#include "features/room/hud/ZidorRoomPanel.h"
#include "game/EventDomains.h"
#include "game/resources/ResourceInventory.h"
#include "screens/EnginePrefsDrivenConfig.h"

namespace Brackwen::Client {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

struct Vibrator final : Object, IVibrator {
    void Vibrate() override { ++count; }
    int32_t count = 0;
};

struct RoomScreenTest : RoomStage {
    std::vector<std::string> Balls() const { // returns the balls on the tray, newest first
        std::vector<std::pair<float, std::string>> balls;
        for (const BallTemplate* ball : stage.Game.Root().GetAllBelow<BallTemplate>())
            if (ball->VisibilityRoot->IsActive())
                balls.emplace_back(ball->Owner().Place.position.x, ball->ColumnLabel->_text + ball->NumberLabel->_text);
        std::ranges::sort(balls);
        std::vector<std::string> names;
        for (const auto& [x, name] : balls) names.push_back(name);
        return names;
    }
    bool IsBodyShown(size_t card) const { return scene->Cards()[card]->_animator->Owner().IsActive(); }
    std::string NewestMessage() const {
        const auto labels = stage.Find("Flyoffs").GetAllBelow<Label>(Among::Active);
        return labels.empty() ? "" : labels.back()->_text;
    }
    Ref<AwardsIntent> Awards() const {
        const auto metaSim = AddPlayer();
        const auto intent = New<AwardsIntent>();
        intent->ProtoRoom = dto.Proto.Proto();
        intent->BetLevel = dto.BetLevel.Proto();
        intent->Report = New<Sim::Meta::RewardsReport>("", metaSim->EventDispatcher());
        auto& awards = intent->Report->Awards;
        awards.EndOfGame = sim->GetEndOfGameMessageForOffline(sim.Get());
        awards.ZidorLeaderboardAwards = awards.EndOfGame->ZidorLeaderboardAwards;
        awards.BoardAwards = awards.EndOfGame->BoardLoot;
        awards.JackpotLoot = awards.EndOfGame->JackpotLoot;
        const GeneratedLoot second{.Type = LootType::Resource, // for the second bingo on a card
                                   .Proto = metaSim->Resources()->Chips()->Proto(),
                                   .Amount = FixedPointNumber(300)};
        awards.ZidorBonusAwards = {{1, {1, {second}}}};
        awards.AllZidorLoot = {second};
        const auto add = [&](const std::vector<GeneratedLoot>& loot) {
            awards.AllZidorLoot.insert(awards.AllZidorLoot.end(), loot.begin(), loot.end());
        };
        for (const auto& [place, loot] : awards.ZidorLeaderboardAwards) add(loot);
        add(awards.BoardAwards);
        add(awards.JackpotLoot);
        for (const char* found : {"gold", "voucher", "gold_voucher", "clubbingoball", "lp", "BelwickPoints"})
            add({{.Type = LootType::Resource,
                  .Proto = GameContent<ProtoResource>("resources." + std::string(found)),
                  .Amount = FixedPointNumber(5)}});
        return intent;
    }
};

} // namespace

TEST_F(RoomScreenTest, ARoundLeadsFromTheCountdownToTheAwards) {
    dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    const auto vibrator = New<Vibrator>();
    container->AddInstance<IVibrator>(vibrator);
    container->AddInstance(New<Config::QzConfig>());
    container->Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cVibration_PrefKeyEnd, 1);
    Enter();
    Watch(4);
    EXPECT_FALSE(scene->Cards()[0]->Owner().IsActive()) << "the cards are hidden before the round";
    EXPECT_TRUE(stage.LooksLike("room-waiting"));
    while (!scene->Cards()[0]->Owner().IsActive()) Watch(0.02);
    Watch(0.5);
    EXPECT_TRUE(IsBodyShown(0));
    EXPECT_FALSE(IsBodyShown(1)) << "the second card appears after the first";

    while (Balls().empty()) Watch(0.02);
    EXPECT_THAT(Balls(), ElementsAre("G54"));
    TapSpace(0, 6);
    EXPECT_EQ(NewestMessage(), "Not Called!");
    TapSpace(1, 54);
    const auto space = room->Cards->At<CardModel>(1)->FindSpace(54);
    EXPECT_FALSE(space->IsDaubed->Value()) << "the daub is still flying to the space";
    Watch(0.3);
    EXPECT_TRUE(space->IsDaubed->Value());

    StartAutoPlay();
    Watch(4.3);
    EXPECT_TRUE(stage.LooksLike("room-play"));
    for (const BallTemplate* ball : stage.Game.Root().GetAllBelow<BallTemplate>())
        EXPECT_EQ(ball->Owner().Place.scale.x > 1, ball->Owner().Place.position.x == 0)
            << "only the newest ball is large";
    const auto waitFor = [this](const char* banner) {
        for (int i = 0; i < 1000 && !std::ranges::count(FlyingMessages(), banner); ++i) Watch(0.02);
        EXPECT_THAT(FlyingMessages(), Contains(banner));
    };
    waitFor("ZidorFlyoff");
    Watch(0.8);
    EXPECT_TRUE(stage.LooksLike("room-bingo"));
    EXPECT_EQ(vibrator->count, 1);
    waitFor("JackpotFlyoff");
    waitFor("DoubleFlyoff");
    stage.Frame(3); // the phone hangs
    EXPECT_FALSE(room->RoundOver->Value()) << "the last bingo is celebrated before the cards disappear";
    while (!room->RoundOver->Value()) Watch(0.1);
    Watch(4);
    EXPECT_EQ(stage.Find("HUDLayer").GetAllBelow<ZidorCard>().size(), 0u);
    EXPECT_FLOAT_EQ(stage.Game.Root().GetBelow<ZidorRoomPanel>()->_treasureBox->Place.position.y, -190)
        << "the treasure box has disappeared";

    RecordActions({"awards_over"});
    Actions()->TriggerAction("hide_zidor_room");
    ui->StackPanelManager->ActivatePanel("AwardsDialog", UILayerId::LocalPopupLayer2,
                                         {{&TypeOf<AwardsDataProvider>(), Awards()}});
    Watch(1);
    const std::string dialog = "LocalPopupLayer2/AwardsDialog/";
    EXPECT_FALSE(stage.Find(dialog + "Wallet/Rating").IsActive());
    Watch(16);
    EXPECT_TRUE(stage.LooksLike("room-awards"));
    Take();
    stage.Tap(dialog + "Continue");
    EXPECT_THAT(heard, ElementsAre("awards_over"));
}

// The start of the round and the command to lay out the cards may arrive in the same frame, before the card template
// has been loaded.
TEST_F(RoomScreenTest, CardsAreLaidOutOnceEvenIfTheyLoadLate) {
    Enter();
    loadsSlowly = true;
    Watch(8);
    EXPECT_THAT(scene->Cards(), IsEmpty());
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorSetupCardEvent{2, 2});
    LoadAll();
    loadsSlowly = false;
    Watch(3);
    ASSERT_EQ(scene->Cards().size(), 2u);
    EXPECT_TRUE(IsBodyShown(0) && IsBodyShown(1));
    TapSpace(1, 54);
    Watch(0.3);
    EXPECT_TRUE(room->Cards->At<CardModel>(1)->FindSpace(54)->IsDaubed->Value());
}

TEST_F(RoomScreenTest, NoCardFliesInOnceBallsAreCalled) {
    Enter(4);
    Watch(2);
    stopwatch->AddSimTime(TimeSpan::FromSeconds(14));       // the player was in another app during the countdown
    while (!IsBodyShown(3)) Watch(0.02), stage.Frame(0.25); // the first frames after a pause take longer
    for (int frames = 0; frames < 60; ++frames, Watch(0.02))
        for (const auto& card : scene->Cards()) {
            const SceneObject& body = card->_animator->Owner();
            ASSERT_EQ(body.Place.position, Vec2());
            ASSERT_EQ(body.Area.size, card->Owner().Area.size);
        }
}

TEST_F(RoomScreenTest, ARoundContinuesWithoutBackgroundAndMessages) {
    Enter();
    loader->Missing = "Flyoffs/GenericFlyoff";
    Watch(10.5);
    TapSpace(1, 54);
    Watch(0.3);
    EXPECT_TRUE(room->Cards->At<CardModel>(1)->FindSpace(54)->IsDaubed->Value());
}

// The player may daub a space while a powerup is still flying to it. Even then, the powerup's own daubs must be placed.
TEST_F(RoomScreenTest, APowerupActsOnceEvenIfItIsStillFlying) {
    Enter();
    Watch(10.5);
    RecordActions({"powerup_place_daubs", "stop_highlight_space"});
    const auto firework = GameContent<ProtoPowerup>("power_ups.firework");
    Actions()->TriggerAction("show_powerup_to_space_doobers", SpawnPowerupParam{0, 14, firework});
    Watch(0.1);
    EXPECT_FALSE(room->Cards->At<CardModel>(0)->FindSpace(14)->Powerup);
    Actions()->TriggerAction("active_board_powerup", ActivatePowerupParam{0, 14});
    EXPECT_TRUE(room->Cards->At<CardModel>(0)->FindSpace(14)->Powerup) << "the powerup lands immediately";
    Watch(2);
    EXPECT_THAT(heard, Contains("stop_highlight_space").Times(1))
        << "the space is highlighted until the powerup has acted";
    EXPECT_THAT(Take(), Contains("powerup_place_daubs").Times(1));
    EXPECT_FALSE(stage.Game.Root().GetBelow<ZidorPowerup>()->Number == 14);
}

TEST_F(RoomScreenTest, ASubSymbolStaysUntilItsSpaceIsDaubed) {
    Enter();
    Watch(10.5);
    const auto shown = [&] {
        const auto powerups = stage.Game.Root().GetAllBelow<ZidorPowerup>();
        return std::ranges::count_if(powerups,
                                     [](const auto* each) { return each->CardIndex == 1 && each->Number == 54; });
    };
    const auto doubleChips = GameContent<ProtoPowerup>("power_ups.double_chips");
    sim->GetZidorCard(1)->GetSpaceByNumber(54)->SetSubSymbolPowerup(doubleChips);
    for (const auto& powerup : {GameContent<ProtoPowerup>("power_ups.chest"), doubleChips})
        Actions()->TriggerAction("spawn_board_powerup", SpawnPowerupParam{1, 54, powerup});
    Watch(1);
    EXPECT_EQ(shown(), 2);
    Actions()->TriggerAction("remove_board_powerup", SpawnPowerupParam{1, 54, nullptr}); // removes the chest
    Watch(0.1);
    EXPECT_EQ(shown(), 1);
    TapSpace(1, 54);
    Watch(2);
    EXPECT_EQ(shown(), 0);
}

static Routine AwaitAndSet(Routine routine, bool& isOver) {
    co_await std::move(routine);
    isOver = true;
}

// The daub counts as placed after its first jump, although its animation continues with a second jump.
TEST_F(RoomScreenTest, ATravellingDaubIsPlacedAfterItsFirstJump) {
    Enter();
    const Ref<SceneObject> object =
        container->Resolve<ZidorRoomPresentation>()->GetDaubTemplate("Rooms/Daub")->Instantiate(&stage.Game.Root());
    auto& orb = object->Add<ZidorDaub_OmetOrb>();
    orb._placeDirector = object->Get<TimelinePlayer>();
    AnimData animation;
    animation.Direction = {1, 0}, animation.SecondTimeDirection = {0, 1};
    bool isPlaced = false;
    orb.StartRoutine(AwaitAndSet(orb.PlayOmetPlaceAnimation(true, TimeSpan::Zero, animation), isPlaced));
    Watch(0.4); // each jump takes 0.45 seconds
    EXPECT_TRUE(isPlaced);
    EXPECT_NEAR(orb._placeDirector->Time(), 0.4, 0.05);
    Watch(0.4);
    EXPECT_TRUE(orb._placeDirector->IsPlaying());
    Watch(0.4);
    EXPECT_FALSE(orb._placeDirector->IsPlaying());
}

// If the daub waited, the rocket wouldn't start until the last space on its path was daubed.
TEST_F(RoomScreenTest, ADaubThatStaysDoesntWaitForTheFollowingSpaces) {
    Enter();
    const Ref<SceneObject> object =
        container->Resolve<ZidorRoomPresentation>()->GetDaubTemplate("Rooms/Daub")->Instantiate(&stage.Game.Root());
    AnimData animation;
    animation.Direction = {1, 0}, animation.TimeToEnd = 1.5f;
    bool isPlaced = false;
    auto& daub = *object->Get<ZidorDaub>();
    daub.StartRoutine(AwaitAndSet(daub.PlayOmetPlaceAnimation(true, TimeSpan::Zero, animation), isPlaced));
    Watch(0.4);
    EXPECT_TRUE(isPlaced);
    Watch(0.4);
    daub.StartRoutine(daub.PlayGongPlaceAnimation(true, TimeSpan::Zero, animation));
    Watch(0.1);
    EXPECT_TRUE(daub._placeDirector->IsPlaying()) << "daubs placed by bubbles are animated, too";
}

TEST_F(RoomScreenTest, ABingoWaitsForTheJackpotOfTheSameDaub) {
    Enter();
    Watch(10.5);
    Actions()->TriggerAction("play_zidor_animation", ZidorCallParam{0, 1});
    Actions()->TriggerAction("play_jackpot_animation", ZidorCallParam{0, 0});
    Watch(1);
    EXPECT_THAT(FlyingMessages(), ElementsAre("JackpotFlyoff"));
    Watch(2);
    EXPECT_THAT(FlyingMessages(), ElementsAre("ZidorFlyoff"));
}

TEST_F(RoomScreenTest, BackLeavesARoundOnlyAfterTheTutorial) {
    const auto metaSim = AddPlayer();
    Enter();
    RecordActions({"exit_zidor"});
    Watch(10.5);
    PressBack();
    EXPECT_THAT(heard, Not(Contains("exit_zidor"))) << "the back button is ignored during the tutorial";
    metaSim->DisableFtue();
    PressBack();
    EXPECT_THAT(Take(), Contains("exit_zidor"));
    ui->StackPanelManager->DeactivateAllPanels();
    ui->PanelManager->UnregisterPanelRequest(1, "ZidorRoomDialog");
    Watch(1);
    ui->PanelManager->RequestPanelActivation(1, {"ZidorRoomDialog"}); // as for players who join late
    Watch(1);
    PressBack();
    EXPECT_THAT(heard, Contains("exit_zidor"));
}

TEST_F(RoomScreenTest, FourCardsFitOnTheNarrowestScreenThatShowsThemTogether) {
    const Vec2 size{640, 960};
    Engine::Screen::Of(*ui).SetSize(size);
    Enter(4);
    Watch(12);
    ASSERT_EQ(scene->Cards().size(), 4u);
    for (const auto& card : scene->Cards()) {
        const Rect& area = card->Owner().Area;
        EXPECT_GE(LocalToScreen(card->Owner(), area.min).x, 0);
        EXPECT_LE(LocalToScreen(card->Owner(), area.min + area.size).x, size.x);
    }
}

TEST_F(RoomScreenTest, AWidenedWindowShowsOnlyTheFirstPageOfCards) {
    const Vec2 size{1680, 720};
    Enter(4);
    Watch(12);
    Engine::Screen::Of(*ui).SetSize(size);
    Watch(0.02);
    const SceneObject& next = scene->Cards().at(2)->Owner();
    EXPECT_GT(LocalToScreen(next, next.Area.min).x, size.x);
    EXPECT_NE(stage.Picture().At(0, 360), 0xff000000) << "the room's background covers the whole window";
}

struct RoomPagesTest : RoomScreenTest, testing::WithParamInterface<const char*> {};

TEST_P(RoomPagesTest, FourCardsTakeTwoPagesOnAPhone) {
    Enter(4, GetParam());
    Watch(12);
    ASSERT_EQ(scene->Cards().size(), 4u);
    EXPECT_TRUE(scene->Cards()[0]->CardIsOnScreen());
    EXPECT_FALSE(scene->Cards()[2]->CardIsOnScreen());
    Actions()->TriggerAction("play_jackpot_animation", ZidorCallParam{0, 0});
    Watch(0.1);
    for (int32_t touch = 0; touch < 2; ++touch) { // the second touch of a shaky hand turns no page
        stage.Tap("FullScreenOverlayLayer/ZidorRoomDialog/Foot/Swap");
        Watch(0.15);
    }
    const GenericFlyoff* banner = stage.Find("Flyoffs").GetBelow<GenericFlyoff>(Among::Active);
    EXPECT_LT(LocalToScreen(banner->Owner()).x, 0) << "the banner moves away with its card";
    EXPECT_FALSE(scene->Cards()[0]->CardIsOnScreen());
    EXPECT_TRUE(scene->Cards()[3]->CardIsOnScreen());
    const auto* sign = stage.Find("FullScreenOverlayLayer/ZidorRoomDialog/Foot/Swap/Bingo").Get<CanvasGroup>();
    for (const int32_t card : {3, 1}) {
        Actions()->TriggerAction("play_zidor_animation", ZidorCallParam{card, 1});
        Watch(0.5);
        EXPECT_EQ(sign->Alpha > 0, card == 1) << "only hidden cards need a sign, because their banners can't be seen";
    }
    stage.Tap("FullScreenOverlayLayer/ZidorRoomDialog/Foot/Swap");
    Watch(0.1);
    EXPECT_EQ(sign->Alpha, 0) << "the player now sees the card itself";
}
INSTANTIATE_TEST_SUITE_P(Rooms, RoomPagesTest, testing::Values("hall", "kitchen"));

} // namespace Brackwen::Client
