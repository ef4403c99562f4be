#include "features/minigames/SlotsEngine.h"
#include "client/fixtures/RecordingSession.h"
#include "client/fixtures/RoundFixture.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/player/Player.h"
#include "game/quests/PatchedContent.h"
#include "game/zidor/minigames/SlotsCommands.h"
#include "screens/assets/ShippedAssetLoader.h"
#include "session/commands/CommandBatch.h"
#include "slots/game/GameApi.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using ZodaDerira2::GameApi;

// Tests the slots engine on a screen with the layers that a machine covers.
struct SlotsEngineTest : FeatureFixture {
    SlotsEngineTest() {
        PublishGlobal(events, MetaSessionInstantiated{server});
        container->AddInstance(batch);
        container->AddInstance(RefTo(ui));
        container->AddSingle<SlotsGameApiContract>();
        container->AddSingle<SlotsEngine, ISlotsEngine>();
        container->Remove<IAssetLoader>();
        container->AddInstance<IAssetLoader>(
            New<ShippedAssetLoader>(stage.Screens, stage.Files, stage.Game.MainThread));
        RecordActions({"hide_strip_scene", "show_ball_loading", "hide_ball_loading", "show_strip_scene"});
    }
    void Open(const Ref<ProtoMinigame>& minigame) {
        const auto intent = New<MinigameIntent>();
        intent->Proto = minigame;
        intent->MetaSim = sim;
        ui->StackPanelManager->ActivatePanel("SlotsMinigameDialog", UILayerId::LocalPopupLayer3,
                                             {{&TypeOf<SlotsMinigameDataProvider>(), intent}});
    }
    void CloseMachine() {
        Actions()->TriggerAction("Close");
        stage.Play(0.1);
    }
    bool IsLobbyShown() {
        return Layer(UILayerId::FullScreenOverlayLayer).IsActive() && Layer(UILayerId::LocalPopupLayer2).IsActive() &&
               Layer(UILayerId::NavHUDLayer).IsActive();
    }
    std::vector<std::string> TakeActions() { // omits the player's commands
        auto actions = Take();
        std::erase_if(actions, [](const std::string& each) { return each.ends_with("Cmd"); });
        return actions;
    }
    GameApi* Machine() { return stage.Find("SlotMachine").Get<GameApi>(); }

    const Ref<MetaSimulation> sim = AddPlayer();
    const Ref<ProtoMinigame> fruit = GameContent<ProtoMinigame>("minigames.chips");
    const Ref<DirectEventDispatcher> events = New<DirectEventDispatcher>();
    const Ref<MetaSessionProvider> sessions = New<MetaSessionProvider>(events, false);
    const Ref<Testing::RecordingSession> server = New<Testing::RecordingSession>();
    const Ref<CommandBatch> batch = New<CommandBatch>(stage.Clock, stage.Game.MainThread, events, sessions);
};

TEST_F(SlotsEngineTest, AMachineTakesThePlaceOfTheLobbyUntilThePlayerLeaves) {
    ActionSubscriber bets;
    bets.On(Actions(), "slots_bet_level_changed", batch.Get(), [this](CommandBatch& commands) {
        commands.AddToBatch(New<TimeStampedSimCommand>(SimTime(), New<SetSlotsBetLevelCmd>(fruit, 1), 0, 0));
    });
    Open(fruit);
    EXPECT_THAT(TakeActions(), ElementsAre("hide_strip_scene", "show_ball_loading"));
    EXPECT_TRUE(IsLobbyShown()) << "the lobby stays visible until the loading screen covers it";
    stage.Play(2);
    EXPECT_THAT(TakeActions(), ElementsAre("hide_ball_loading"));
    EXPECT_FALSE(IsLobbyShown());
    ASSERT_TRUE(Machine());
    EXPECT_EQ(Machine()->Game()->CurrentState, "InitState");
    EXPECT_THAT(server->received, ElementsAre("0: 1")) << "the first spin doesn't have to wait for the bet";
    CloseMachine();
    EXPECT_THAT(TakeActions(), ElementsAre("show_strip_scene"));
    EXPECT_TRUE(IsLobbyShown());
    EXPECT_FALSE(Machine());
    EXPECT_TRUE(stage.Find("SlotMachine").Children().empty());
    EXPECT_TRUE(stage.Device->StaysAwake) << "the device stays awake in the lobby, too";
}

TEST_F(SlotsEngineTest, APlayerWhoLeavesImmediatelyFindsTheLobbyAndNoMachine) {
    for (const double seconds : {0.05, 0.5, 0.95, 1.0}) {
        Open(fruit);
        stage.Play(seconds);
        CloseMachine();
        EXPECT_THAT(TakeActions(),
                    ElementsAre("hide_strip_scene", "show_ball_loading", "hide_ball_loading", "show_strip_scene"))
            << seconds;
        stage.Play(2);
        EXPECT_TRUE(IsLobbyShown()) << seconds;
        EXPECT_FALSE(Machine()) << seconds;
    }
}

// A machine's scripts may change the object that contains it, but can only access the files of slot machines.
TEST_F(SlotsEngineTest, ChangesByAMachineDontAffectTheNextOne) {
    Open(fruit);
    stage.Play(2);
    SceneObject& place = stage.Find("SlotMachine");
    EXPECT_THROW(Machine()->Game()->Host->GetAssetFromBundle<SceneObject>("..", "../../UI/SettingsDialog", {}),
                 ArgumentException);
    New<SceneObject>()->SetParent(&place);
    place.Place.scale = {0, 0};
    place.Name = "Mine";
    CloseMachine();
    Open(fruit);
    stage.Play(2);
    ASSERT_TRUE(Machine());
    EXPECT_EQ(Machine()->Owner().Place.scale, (Vec2{1, 1}));
    EXPECT_EQ(Machine()->Owner().Children().size(), 1u);
    CloseMachine();
}

TEST_F(SlotsEngineTest, AMachineThatCantStartReturnsThePlayerToTheLobby) {
    Open(fruit);
    TakeActions();
    container->Resolve<ISlotsEngine>()->StartSlots("nothing");
    stage.Play(2);
    EXPECT_THAT(TakeActions(), ElementsAre("hide_ball_loading", "show_strip_scene", "hide_strip_scene",
                                           "show_ball_loading", "hide_ball_loading", "show_strip_scene"));
    EXPECT_TRUE(IsLobbyShown());
    EXPECT_FALSE(ui->StackPanelManager->IsPanelActive("SlotsMinigameDialog"));
    EXPECT_TRUE(ui->StackPanelManager->IsPanelActive("GenericMessageBox"));
}

TEST_F(SlotsEngineTest, APatchThatChangesTheBetsClosesTheMachine) {
    const auto announcePatch = [&] {
        sim->Process([&] { PublishGlobal(sim->EventDispatcher(), DCC::Shared::DCCUpdateLocalEvent()); });
        stage.Play(1);
    };
    Open(fruit);
    stage.Play(2);
    announcePatch();
    EXPECT_TRUE(Machine()) << "a patch that keeps the bets doesn't close the machine";
    const Sim::MetaTest::TemporaryPatch patch(*GameContent(), R"j({"brisvanechips": {
        "base_bet_amount": 20, "global_multiplier": 10, "payout_multipliers": [1, 2, 5]}})j");
    announcePatch();
    EXPECT_FALSE(Machine());
}

} // namespace
} // namespace Brackwen::Client
