// Tests the rooms' dialogs without a round.
#include "client/fixtures/RoomStage.h"
#include "features/room/awards/AwardsDialog.h"
#include "features/room/connectivity/ZidorGameLostConnectionDialog.h"
#include "features/room/hud/ZidorFTUEPanel.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"

namespace Brackwen::Client {
namespace {

using testing::ElementsAre;
using Choice = ZidorGameConnectivityActionType;

struct RoomDialogsTest : FeatureFixture {
    RoomDialogsTest() {
        container->AddInstance(RefTo(ui));
        RoomFeature().Install(*container);
    }
    const Ref<ZidorGameConnectivityUtil> connectivity = New<ZidorGameConnectivityUtil>();
};

TEST_F(RoomDialogsTest, ALostConnectionOpensOneDialogForAllCallers) {
    container->Inject(*connectivity);
    const Task<Choice> first = connectivity->StartMatchFail(), second = connectivity->StartMatchFail();
    stage.Play(0.5);
    EXPECT_EQ(On<BrackwenStackedPanel>(UILayerId::GlobalPopupLayer).size(), 1u);
    const std::string exit = "GlobalPopupLayer/GenericMessageBox/Card/Buttons/One";
    stage.Tap(exit);
    EXPECT_FALSE(first.HasEnded()) << "a tap right after the box has appeared must be ignored";
    stage.Play(0.5);
    stage.Tap(exit);
    EXPECT_EQ(first.Result(), Choice::ExitToLobby);
    EXPECT_EQ(second.Result(), Choice::ExitToLobby);
    stage.Play(0.5);

    const auto config = GameContent()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->ConnectivityConfig;
    using enum ZidorGameConnectivityDialogType;
    for (const auto& [dialog, layer] : {std::pair(LostConnection_Prefab_Retry_or_Lobby, UILayerId::LocalPopupLayer6),
                                        std::pair(LostConnection_Retry_or_Lobby, UILayerId::GlobalPopupLayer),
                                        std::pair(StartFailed_Lobby, UILayerId::GlobalPopupLayer)})
        for (const bool isCovered : {false, true}) {
            config->StartMatchFailDialogType = dialog;
            const Task<Choice> reconnected = connectivity->StartMatchFail();
            stage.Play(0.5);
            if (isCovered) ui->StackPanelManager->ActivateGenericMessageBox(layer, "Quit?", "", true);
            stage.Play(0.5);
            stage.Device->Input.Press(0, {360, 40}), stage.Frame();
            stage.Device->Input.Release(0, {360, 40}), stage.Play(0.5);
            EXPECT_FALSE(reconnected.HasEnded()) << "a tap on a card of the round mustn't answer";
            Actions()->TriggerAction("zidor_connection_success");
            stage.Play(0.5);
            EXPECT_TRUE(reconnected.HasEnded());
        }

    const Task<Choice> third = connectivity->StartMatchFail(); // opens above the box "Quit?"
    stage.Play(0.5);
    PressBack();
    stage.Play(0.5);
    ASSERT_TRUE(third.HasEnded()) << "closing the box counts as an answer";
    EXPECT_EQ(third.Result(), Choice::Retry);
    connectivity->HasInternetConnection = [] { return true; };
    EXPECT_EQ(connectivity->PreGameCheckConnectivity().Result(), Choice::None);
}

TEST_F(RoomDialogsTest, ThePlayerCanRetryAnyNumberOfTimes) {
    int attempts = 0;
    std::vector<Choice> answers;
    const auto intent = New<ConnectivityIntent>();
    intent->RetryInPlace = [&] { ++attempts; };
    intent->Answer = [&](Choice answer) { answers.push_back(answer); };
    const auto open = [&] {
        ui->StackPanelManager->ActivatePanel("ZidorGameLostConnectionDialog", UILayerId::LocalPopupLayer6,
                                             {{&TypeOf<ZidorGameLostConnectionDialogDataProvider>(), intent}});
        stage.Play(0.5);
    };
    const std::string card = "LocalPopupLayer6/ZidorGameLostConnectionDialog/Card/";
    open();
    EXPECT_TRUE(stage.LooksLike("lost-connection"));
    PressBack();              // ignored, because the player has to choose
    stage.Tap(card + "Exit"); // ignored, because the player was tapping a card, and can't have read the dialog yet
    const int32_t cover =
        ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::LocalPopupLayer6, "A new day", "", true);
    stage.Play(0.5);
    EXPECT_THAT(answers, ElementsAre()) << "covering the dialog doesn't answer it";
    ui->StackPanelManager->DeactivatePanel(UILayerId::LocalPopupLayer6, cover);
    stage.Play(0.5);
    for (int i = 1; i <= 2; ++i) {
        stage.Tap(card + "Retry");
        stage.Play(0.1);
        EXPECT_FALSE(stage.Find(card + "Retry").IsActive());
        Actions()->TriggerAction("zidor_reconnection_failed");
        stage.Play(0.1);
        EXPECT_EQ(attempts, i);
    }
    EXPECT_THAT(answers, ElementsAre());
    Actions()->TriggerAction("zidor_connection_success");
    stage.Play(0.5);
    EXPECT_THAT(answers, ElementsAre(Choice::None));
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(RoomDialogsTest, AnArrowPointsAtTheTutorialsTarget) {
    ui->StackPanelManager->ActivatePanel("ZidorFTUEPanel", UILayerId::FTUELayer);
    stage.Play(0.1);
    const auto target = New<SceneObject>();
    target->Place.position = {-150, 200};
    auto& tutorialTarget = target->Add<ZidorFTUETarget>();
    container->Inject(tutorialTarget);
    tutorialTarget._targetId = "ball";
    tutorialTarget._offset = {0, -40};
    target->SetParent(&Layer(UILayerId::HUDLayer));
    stage.Frame();

    const SceneObject& pointer = stage.Find("FTUELayer/ZidorFTUEPanel/Pointer");
    Actions()->TriggerAction("zidor_ftue_trigger_pointer_target", ZidorFTUETriggerParam{.TargetID = "cube"});
    EXPECT_FALSE(pointer.Find("Left")->IsActive());
    Actions()->TriggerAction("zidor_ftue_trigger_pointer_target", ZidorFTUETriggerParam{.TargetID = "ball"});
    EXPECT_TRUE(pointer.Find("Left")->IsActive()) << "the arrow for targets on the left is shown";
    EXPECT_NEAR(pointer.Place.position.x, -150, 0.1);
    EXPECT_NEAR(pointer.Place.position.y, 160, 0.1);
    stage.Play(3.2);
    EXPECT_FALSE(pointer.Find("Left")->IsActive()) << "the arrow disappears automatically";
}

} // namespace
} // namespace Brackwen::Client
