#include "client/fixtures/RoomStage.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "engine/device/Preferences.h"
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
    std::vector<std::string> Balls() const { // on the tray, the newest first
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
    std::string Said() const { // what the newest message says
        const auto labels = stage.Find("Flyoffs").GetAllBelow<Label>(Among::Active);
        return labels.empty() ? "" : labels.back()->_text;
    }
    Ref<AwardsIntent> Awards() const {
        const auto owner = AddPlayer();
        const auto intent = New<AwardsIntent>();
        intent->ProtoRoom = dto.Proto.Proto();
        intent->BetLevel = dto.BetLevel.Proto();
        intent->Report = New<Sim::Meta::RewardsReport>("", owner->EventDispatcher());
        auto& awards = intent->Report->Awards;
        awards.EndOfGame = sim->GetEndOfGameMessageForOffline(sim.Get());
        awards.ZidorLeaderboardAwards = awards.EndOfGame->ZidorLeaderboardAwards;
        awards.BoardAwards = awards.EndOfGame->BoardLoot;
        awards.JackpotLoot = awards.EndOfGame->JackpotLoot;
        const GeneratedLoot second{.Type = LootType::Resource, // for the second bingo on a card
                                   .Proto = owner->Resources()->Chips()->Proto(),
                                   .Amount = FixedPointNumber(300)};
        awards.ZidorBonusAwards = {{1, {1, {second}}}};
        awards.AllZidorLoot = {second};
        const auto add = [&](const std::vector<GeneratedLoot>& loot) {
            awards.AllZidorLoot.insert(awards.AllZidorLoot.end(), loot.begin(), loot.end());
        };
        for (const auto& [place, loot] : awards.ZidorLeaderboardAwards) add(loot);
        add(awards.BoardAwards);
        add(awards.JackpotLoot);
        return intent;
    }
};

} // namespace

TEST_F(RoomScreenTest, ARoundFromTheCountdownToTheAwards) {
    dto.Powerups = {GameContent<ProtoPowerup>("power_ups.free_daub")};
    const auto vibrator = New<Vibrator>();
    container->AddInstance<IVibrator>(vibrator);
    container->AddInstance(New<Config::QzConfig>());
    container->Resolve<Preferences>()->SetInt(EnginePrefsDrivenConfig::cVibration_PrefKeyEnd, 1);
    Enter();
    Watch(4);
    EXPECT_FALSE(scene->Cards()[0]->Owner().IsActive()) << "nobody sees the cards before the round";
    EXPECT_TRUE(stage.LooksLike("room-waiting"));
    while (!scene->Cards()[0]->Owner().IsActive()) Watch(0.02);
    Watch(0.5);
    EXPECT_TRUE(IsBodyShown(0));
    EXPECT_FALSE(IsBodyShown(1)) << "one comes after the other";

    while (Balls().empty()) Watch(0.02);
    EXPECT_THAT(Balls(), ElementsAre("G54"));
    TapSpace(0, 6);
    EXPECT_EQ(Said(), "Not Called!");
    TapSpace(1, 54);
    const auto space = room->Cards->At<CardModel>(1)->FindSpace(54);
    EXPECT_FALSE(space->IsDaubed->Value()) << "it is on its way";
    Watch(0.3);
    EXPECT_TRUE(space->IsDaubed->Value());

    PlayWell();
    Watch(4.3);
    EXPECT_TRUE(stage.LooksLike("room-play"));
    for (const BallTemplate* ball : stage.Game.Root().GetAllBelow<BallTemplate>())
        EXPECT_EQ(ball->Owner().Place.scale.x > 1, ball->Owner().Place.position.x == 0) << "the newest is large";
    const auto waitFor = [this](const char* banner) {
        for (int i = 0; i < 1000 && !std::ranges::count(Flying(), banner); ++i) Watch(0.02);
        EXPECT_THAT(Flying(), Contains(banner));
    };
    waitFor("ZidorFlyoff");
    Watch(0.8);
    EXPECT_TRUE(stage.LooksLike("room-bingo"));
    EXPECT_EQ(vibrator->count, 1);
    waitFor("JackpotFlyoff");
    waitFor("DoubleFlyoff");
    EXPECT_FALSE(room->RoundOver->Value()) << "the last bingo is celebrated before the cards go";
    while (!room->RoundOver->Value()) Watch(0.1);
    Watch(4);
    EXPECT_EQ(stage.Find("HUDLayer").GetAllBelow<ZidorCard>().size(), 0u);
    EXPECT_FLOAT_EQ(stage.Game.Root().GetBelow<ZidorRoomPanel>()->_treasureBox->Place.position.y, -190)
        << "the box of the rewards is gone";

    Hear({"awards_over"});
    Actions()->TriggerAction("hide_zidor_room");
    ui->StackPanelManager->ActivatePanel("AwardsDialog", UILayerId::LocalPopupLayer2,
                                         {{&TypeOf<AwardsDataProvider>(), Awards()}});
    Watch(2);
    const std::string dialog = "LocalPopupLayer2/AwardsDialog/";
    EXPECT_FALSE(stage.Find(dialog + "Wallet/Rating").IsActive());
    Watch(9);
    EXPECT_TRUE(stage.LooksLike("room-awards"));
    Take();
    stage.Tap(dialog + "Continue");
    EXPECT_THAT(heard, ElementsAre("awards_over"));
}

// The start of the round and the order to lay out the cards may come in one frame, before the cards' template is there.
TEST_F(RoomScreenTest, CardsAreLaidOutOnceHoweverLateTheyCome) {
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
    stopwatch->AddSimTime(TimeSpan::FromSeconds(14)); // the player was in another app during the countdown
    while (!IsBodyShown(3)) Watch(0.02);
    for (int frames = 0; frames < 60; ++frames, Watch(0.02))
        for (const auto& card : scene->Cards()) ASSERT_EQ(card->_animator->Owner().Place.position, Vec2());
}

TEST_F(RoomScreenTest, ARoundGoesOnWithoutBackgroundAndMessages) {
    Enter();
    loader->Missing = "Flyoffs/GenericFlyoff";
    Watch(10.5);
    TapSpace(1, 54);
    Watch(0.3);
    EXPECT_TRUE(room->Cards->At<CardModel>(1)->FindSpace(54)->IsDaubed->Value());
}

// The player may daub a space while a powerup is still flying to it. Even then, the powerup's own daubs mustn't wait
// for ever.
TEST_F(RoomScreenTest, APowerupActsOnceWhereverItIs) {
    Enter();
    Watch(10.5);
    Hear({"powerup_place_daubs", "stop_highlight_space"});
    const auto firework = GameContent<ProtoPowerup>("power_ups.firework");
    Actions()->TriggerAction("show_powerup_to_space_doobers", SpawnPowerupParam{0, 14, firework});
    Watch(0.1);
    EXPECT_FALSE(room->Cards->At<CardModel>(0)->FindSpace(14)->Powerup);
    Actions()->TriggerAction("active_board_powerup", ActivatePowerupParam{0, 14});
    EXPECT_TRUE(room->Cards->At<CardModel>(0)->FindSpace(14)->Powerup) << "it has landed";
    Watch(2);
    EXPECT_THAT(heard, Contains("stop_highlight_space").Times(1)) << "the space is lit until the powerup has acted";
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
    Actions()->TriggerAction("remove_board_powerup", SpawnPowerupParam{1, 54, nullptr}); // the chest
    Watch(0.1);
    EXPECT_EQ(shown(), 1);
    TapSpace(1, 54);
    Watch(2);
    EXPECT_EQ(shown(), 0);
}

static Routine Note(Routine routine, bool& isOver) {
    co_await std::move(routine);
    isOver = true;
}

// The daub counts as placed when it lands for the first time. Its animation continues, and then the daub jumps again.
TEST_F(RoomScreenTest, ATravellingDaubEndsEachJump) {
    Enter();
    const Ref<SceneObject> object =
        container->Resolve<ZidorRoomPresentation>()->GetDaubTemplate("Rooms/Daub")->Instantiate(&stage.Game.Root());
    auto& orb = object->Add<ZidorDaub_OmetOrb>();
    orb._placeDirector = object->Get<TimelinePlayer>();
    AnimData way;
    way.Direction = {1, 0}, way.SecondTimeDirection = {0, 1};
    bool isPlaced = false;
    orb.StartRoutine(Note(orb.PlayOmetPlaceAnimation(true, TimeSpan::Zero, way), isPlaced));
    Watch(0.4); // each jump takes 0.45 seconds
    EXPECT_TRUE(isPlaced);
    EXPECT_NEAR(orb._placeDirector->Time(), 0.4, 0.05);
    Watch(0.4);
    EXPECT_TRUE(orb._placeDirector->IsPlaying());
    Watch(0.4);
    EXPECT_FALSE(orb._placeDirector->IsPlaying());
}

// If this daub waited, the rocket would only start after the last space on its way was daubed.
TEST_F(RoomScreenTest, ADaubThatStaysDoesntWaitForTheRestOfTheWay) {
    Enter();
    const Ref<SceneObject> object =
        container->Resolve<ZidorRoomPresentation>()->GetDaubTemplate("Rooms/Daub")->Instantiate(&stage.Game.Root());
    AnimData way;
    way.Direction = {1, 0}, way.TimeToEnd = 1.5f;
    bool isPlaced = false;
    auto& daub = *object->Get<ZidorDaub>();
    daub.StartRoutine(Note(daub.PlayOmetPlaceAnimation(true, TimeSpan::Zero, way), isPlaced));
    Watch(0.4);
    EXPECT_TRUE(isPlaced);
    Watch(0.4);
    daub.StartRoutine(daub.PlayGongPlaceAnimation(true, TimeSpan::Zero, way));
    Watch(0.1);
    EXPECT_TRUE(daub._placeDirector->IsPlaying()) << "bubbles stamp theirs, too";
}

TEST_F(RoomScreenTest, ABingoWaitsForTheJackpotOfTheSameDaub) {
    Enter();
    Watch(10.5);
    Actions()->TriggerAction("play_zidor_animation", ZidorCallParam{0, 1});
    Actions()->TriggerAction("play_jackpot_animation", ZidorCallParam{0, 0});
    Watch(1);
    EXPECT_THAT(Flying(), ElementsAre("JackpotFlyoff"));
    Watch(2);
    EXPECT_THAT(Flying(), ElementsAre("ZidorFlyoff"));
}

TEST_F(RoomScreenTest, BackLeavesARoundOnceThePlayerKnowsTheGame) {
    const auto owner = AddPlayer();
    Enter();
    Hear({"exit_zidor"});
    Watch(10.5);
    PressBack();
    EXPECT_THAT(heard, Not(Contains("exit_zidor"))) << "the player is still learning";
    owner->DisableFtue();
    PressBack();
    EXPECT_THAT(Take(), Contains("exit_zidor"));
    ui->StackPanelManager->DeactivateAllPanels();
    ui->PanelManager->UnregisterPanelRequest(1, "ZidorRoomDialog");
    Watch(1);
    ui->PanelManager->RequestPanelActivation(1, {"ZidorRoomDialog"}); // players who come late see it only now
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

TEST_F(RoomScreenTest, AWindowThatBecomesWideShowsTheRoomAndNoOtherPage) {
    const Vec2 size{1680, 720};
    Enter(4);
    Watch(12);
    Engine::Screen::Of(*ui).SetSize(size);
    Watch(0.02);
    const SceneObject& next = scene->Cards().at(2)->Owner();
    EXPECT_GT(LocalToScreen(next, next.Area.min).x, size.x);
    EXPECT_NE(stage.Picture().At(0, 360), 0xff000000) << "the room ends in black";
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
    stage.Tap("FullScreenOverlayLayer/ZidorRoomDialog/Foot/Swap");
    Watch(0.3);
    const GenericFlyoff* banner = stage.Find("Flyoffs").GetBelow<GenericFlyoff>(Among::Active);
    EXPECT_LT(LocalToScreen(banner->Owner()).x, 0) << "it goes with its card";
    EXPECT_FALSE(scene->Cards()[0]->CardIsOnScreen());
    EXPECT_TRUE(scene->Cards()[3]->CardIsOnScreen());
}
INSTANTIATE_TEST_SUITE_P(Rooms, RoomPagesTest, testing::Values("hall", "kitchen"));

} // namespace Brackwen::Client
