#include "client/fixtures/UIFixture.h"
#include "engine/ui/Label.h"
#include "screens/ui/messages/MessageBoxDataProviders.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

struct MessageBoxTest : UIFixture {
    using Options = BrackwenStackPanelManager::Options;
    using Transition = GenericMessageBoxOption::Transition;

    Log log;

    int32_t OpenMessageBox(UILayerId layer, const std::string& title, Options options) {
        const int32_t id =
            ui->StackPanelManager->ActivateGenericMessageBox(layer, title, "All that you have won so far is yours.",
                                                             true, StackInsertPosition::Active, std::move(options));
        if (BrackwenStackedPanel* box = ui->StackPanelManager->GetPanel(id))
            box->CloseAction = [this, title] { log.push_back(title + " closed"); };
        stage.Play(0.3);
        return id;
    }
    GenericMessageBoxOption Button(const char* text, Transition transition = Transition::CloseWithoutAction) {
        return {.ButtonText = text,
                .ButtonCallback = [this, text] { log.push_back(text); },
                .ButtonTransition = transition};
    }
    Log TakeLog() { return std::exchange(log, {}); }
};

} // namespace

TEST_F(MessageBoxTest, MatchesItsReferencePicture) {
    OpenMessageBox(UILayerId::GlobalPopupLayer, "Leave the round?", {Button("Leave"), Button("Play on")});
    EXPECT_TRUE(stage.LooksLike("message-box"));
}

TEST_F(MessageBoxTest, AnsweringTheTopBoxLeavesTheOneBelowOpen) {
    OpenMessageBox(UILayerId::GlobalPopupLayer, "Top", {Button("Ok")});
    OpenMessageBox(UILayerId::LocalPopupLayer3, "Below", {Button("Yes"), Button("No")});
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    EXPECT_THAT(TakeLog(), ElementsAre("Ok", "Top closed"));
    EXPECT_FALSE(ui->StackPanelManager->GetPanel(1)->AreActionsComplete());

    stage.Play(0.3);
    stage.Tap("LocalPopupLayer3/GenericMessageBox/Card/Buttons/Two");
    EXPECT_THAT(TakeLog(), ElementsAre("No", "Below closed"));
    stage.Play(0.3);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(MessageBoxTest, BoxesOnDifferentLayersShowTheirOwnTexts) {
    for (const auto layer : {UILayerId::LocalPopupLayer, UILayerId::GlobalPopupLayer})
        ui->StackPanelManager->ActivateGenericMessageBox(layer, LayerName(layer), "", true);
    stage.Frame();
    for (const char* layer : {"LocalPopupLayer", "GlobalPopupLayer"})
        EXPECT_EQ(stage.Get<Label>(std::string(layer) + "/GenericMessageBox/Card/Title/Text")._text, layer);
}

TEST_F(MessageBoxTest, ButtonTransitionsDecideWhichActionsRun) {
    const int32_t id =
        OpenMessageBox(UILayerId::GlobalPopupLayer, "Box",
                       {Button("1", Transition::CloseWithDefaultAction), Button("2"), Button("3"), Button("4")});
    EXPECT_EQ(stage.Find("GlobalPopupLayer/GenericMessageBox/Card/Buttons").Children().size(), 3u);
    ui->StackPanelManager->GetPanel(id)->DefaultAction = [&] { log.push_back("default"); };
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    stage.Play(0.3);
    EXPECT_THAT(TakeLog(), ElementsAre("1", "default", "Box closed"));

    OpenMessageBox(UILayerId::GlobalPopupLayer, "Box", {Button("1", Transition::CloseWithoutAnyAction)});
    EXPECT_FALSE(stage.Find("GlobalPopupLayer/GenericMessageBox/Card/Buttons/Two").IsActive());
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Buttons/One");
    stage.Play(0.3);
    EXPECT_THAT(TakeLog(), ElementsAre("1"));

    OpenMessageBox(UILayerId::GlobalPopupLayer, "Box", {});
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Corner/Close");
    EXPECT_THAT(TakeLog(), ElementsAre("Box closed"));
}

TEST_F(MessageBoxTest, LongMessagesLeaveTheButtonsOnTheScreen) {
    std::string message;
    for (int32_t line = 0; line < 40; ++line) message += "Testers read long messages of the log here. ";
    ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Log", message, true);
    stage.Play(0.3);
    stage.Tap("GlobalPopupLayer/GenericMessageBox/Card/Corner/Close");
    stage.Play(0.3);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
}

TEST_F(MessageBoxTest, BackButtonChoosesTheOptionThatIsPressedByBack) {
    Options options{Button("Yes"), Button("No")};
    const auto back = [&] {
        ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Leave?", "", false,
                                                         StackInsertPosition::Active, options);
        stage.Play(0.3);
        PressBack();
        stage.Play(0.3);
        EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
        return TakeLog();
    };
    EXPECT_THAT(back(), ElementsAre());
    options[1].IsPressedByBack = true;
    EXPECT_THAT(back(), ElementsAre("No"));
}

TEST_F(MessageBoxTest, TapsOutsideTheCardCloseOnlyQuestionsThatBackLeavesUnanswered) {
    const auto tapOutside = [&] {
        stage.Device->Input.Press(0, {360, 40}), stage.Frame();
        stage.Device->Input.Release(0, {360, 40}), stage.Frame();
        return TakeLog();
    };
    GenericMessageBoxOption retry = Button("Retry");
    retry.IsPressedByBack = true;
    const std::pair<Options, Log> boxes[] = {
        {{Button("Yes"), Button("Cancel")}, {"Box closed"}}, {{Button("Ok")}, {}}, {{retry, Button("Exit")}, {}}};
    for (const auto& [options, expected] : boxes) {
        OpenMessageBox(UILayerId::GlobalPopupLayer, "Box", options);
        EXPECT_EQ(tapOutside(), Log()) << "the player can't have read the box yet";
        stage.Play(0.7);
        EXPECT_EQ(tapOutside(), expected) << options[0].ButtonText;
        stage.Play(0.3);
    }
}

TEST_F(MessageBoxTest, OpensAPlainBoxIfTheTemplateIsMissing) {
    loader->Missing = "/UI/GenericMessageBox";
    EXPECT_EQ(ui->StackPanelManager->ActivateGenericMessageBox(UILayerId::GlobalPopupLayer, "Sorry", "No connection.",
                                                               true, StackInsertPosition::Active, {Button("Retry")}),
              BrackwenStackPanelManager::cNotOpened);
    stage.Play(0.1);
    EXPECT_EQ(stage.Get<Label>("GlobalPopupLayer/LocalMessageBox/Text")._text, "No connection.");
    EXPECT_TRUE(stage.Find("GlobalPopupLayer/LocalMessageBox/Buttons/Close").IsActive());
    stage.Tap("GlobalPopupLayer/LocalMessageBox/Buttons/Retry");
    EXPECT_THAT(TakeLog(), ElementsAre("Retry"));
    EXPECT_TRUE(Layer(UILayerId::GlobalPopupLayer).Children().empty());
}

TEST_F(MessageBoxTest, OnlyOneTapTipIsVisibleAtATime) {
    const auto listener = New<Listener>();
    ui->UIActionRegistry->AddActionListener("show_tap_tip", WeakDelegate(listener, &Listener::OnAction));
    const auto tip = [&](const char* id) {
        ui->StackPanelManager->ActivateTapTip(id, {&TypeOf<GenericTapTipDataProvider>(), nullptr}, "Proof");
    };
    tip("chips"), tip("gold");
    EXPECT_EQ(listener->Take().size(), 1u);
    stage.Play(0.3);
    ui->StackPanelManager->TapTipDeactivated("gold");
    EXPECT_TRUE(ui->StackPanelManager->IsTapTipActive());
    // After TapTipDeactivated(), the tip stays visible long enough to be read, unless another tip replaces it.
    ui->StackPanelManager->TapTipDeactivated("chips");
    tip("gold");
    EXPECT_EQ(listener->Take().size(), 1u);
    stage.Play(2);
    EXPECT_TRUE(ui->StackPanelManager->IsTapTipActive());
    OpenMessageBox(UILayerId::GlobalPopupLayer, "Box", {});
    PressBack(); // closes the dialog, and the tip with it
    stage.Play(0.3);
    EXPECT_FALSE(ui->StackPanelManager->IsTapTipActive());
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
    tip("chips");
    ui->StackPanelManager->TapTipDeactivated("chips");
    OpenMessageBox(UILayerId::GlobalPopupLayer, "Box", {});
    PressBack(); // also closes a deactivated tip that is still visible
    stage.Play(0.3);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
    stage.Device->Input.Press(0, {1, 1}), stage.Frame();
    tip("gold");
    stage.Play(2);
    EXPECT_TRUE(ui->StackPanelManager->IsTapTipActive());
    stage.Device->Input.Release(0, {1, 1}); // closes the tip, although no element reports the release
    stage.Play(4);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel());
    stage.Device->Input.Press(0, {1, 1}), stage.Frame();
    tip("gold");
    ui->StackPanelManager->TapTipDeactivated("gold");
    stage.Play(0.5);
    EXPECT_TRUE(ui->StackPanelManager->HasAnyActivePanel())
        << "a finger that rests on the screen doesn't close the tip";
    stage.Device->Input.Press(1, {1, 1});
    stage.Play(0.3);
    EXPECT_FALSE(ui->StackPanelManager->HasAnyActivePanel()) << "another tap does";
}

} // namespace Brackwen::Client
