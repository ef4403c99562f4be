#include "client/fixtures/UIFixture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "screens/ui/panels/BrackwenPanelGroup.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class TotalDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<TotalDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
        type.Field("Total", &TotalDataProvider::Total);
    }
    void Initialize(const Ref<IIntent>&) override {}
    Own<IntModel> Total{7};
};

struct CallbackIntent final : Object, IIntent {
    std::function<void()> OnInitialize;
};
class CallbackDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<CallbackDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
    }
    void Initialize(const Ref<IIntent>& intent) override { intent.Cast<CallbackIntent>()->OnInitialize(); }
};

struct PanelsTest : UIFixture {
    BrackwenStackPanelManager& dialogs = *ui->StackPanelManager;
    BrackwenPanelManager& panels = *ui->PanelManager;

    int32_t OpenMessageBox(StackInsertPosition position = StackInsertPosition::Active) {
        return dialogs.ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer, {}, position);
    }
    Ref<BrackwenPanelGroup> MakeGroup(int32_t id, std::vector<PanelPlacement> placements,
                                      std::vector<std::string> scenes = {}) {
        const auto group = New<BrackwenPanelGroup>(id, std::move(placements), std::move(scenes));
        container->Inject(*group);
        return group;
    }
};

} // namespace

TEST_F(PanelsTest, InsertPositionsDecideTheOrderOfDialogs) {
    using enum StackInsertPosition;
    const struct {
        std::vector<StackInsertPosition> opened; // insert positions of all dialogs after the first
        std::vector<int32_t> shown;
    } cases[] = {
        {{Active}, {1, 0}},
        {{Active, Active}, {1, 2, 0}},
        {{NextInLine, NextInLine}, {0, 2, 1}},
        {{NextInLine, LastInLine}, {0, 1, 2}},
        {{SwapTo, NextInLine}, {1, 2, 0}},
    };
    for (const auto& each : cases) {
        const Ref<BrackwenStackPanelManager> manager = container->Create<BrackwenStackPanelManager>();
        std::vector<int32_t> order;
        manager->ActivatePanel("GenericMessageBox", "LocalPopupLayer");
        stage.Play(0.3);
        for (const auto position : each.opened)
            manager->ActivatePanel("GenericMessageBox", "LocalPopupLayer", {}, position);
        for (stage.Play(0.6); manager->HasAnyActivePanel(); stage.Play(0.6))
            for (int32_t id = 0; id < 3; ++id)
                if (manager->IsPanelDisplayed(id)) {
                    order.push_back(id);
                    manager->DeactivatePanel("LocalPopupLayer", id);
                    break;
                }
        EXPECT_EQ(order, each.shown);
    }
}

TEST_F(PanelsTest, DialogsClosedInTheFrameTheyOpenNeverAppear) {
    const int32_t first = OpenMessageBox(), second = OpenMessageBox();
    EXPECT_TRUE(dialogs.IsPanelDisplayed(second));
    EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, second));
    EXPECT_TRUE(dialogs.IsPanelDisplayed(first));
    EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, first, true));
    EXPECT_FALSE(dialogs.HasAnyActivePanel());
    stage.Play(0.5);
    EXPECT_TRUE(Layer(UILayerId::LocalPopupLayer).Children().empty());
    EXPECT_EQ(Layer(UILayerId::LocalPopupLayer).Get<UILayer>()->ActiveContentCount, 0);
    EXPECT_TRUE(ui->DataProvidingService->GetActiveBackHandlers().IsEmpty());
    EXPECT_FALSE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, first));

    const LogWatch log(Core::LoggingLevel::Error);
    const int32_t withData =
        dialogs.ActivatePanel("Proof", UILayerId::LocalPopupLayer, {{&TypeOf<TotalDataProvider>(), nullptr}});
    EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, withData));
    stage.Play(0.5);
    EXPECT_THAT(log.Messages(), ElementsAre()) << "its texts no longer look for their data";
}

TEST_F(PanelsTest, DialogsOnAHiddenLayerAppearWithTheLayer) {
    SceneObject& layer = Layer(UILayerId::LocalPopupLayer);
    layer.SetActive(false);
    OpenMessageBox();
    stage.Play(0.5);
    layer.SetActive(true);
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<CanvasGroup>("LocalPopupLayer/GenericMessageBox").Alpha, 1);
}

TEST_F(PanelsTest, ADialogCanBeClosedWhileItLoads) {
    const auto load = [&] {
        return dialogs.ActivatePanel("Proof", UILayerId::LocalPopupLayer, {}, StackInsertPosition::Active, nullptr,
                                     false);
    };
    const int32_t closed = load();
    EXPECT_TRUE(dialogs.IsPanelDisplayed(closed));
    EXPECT_EQ(dialogs.GetPanel(closed), nullptr);
    const int32_t next = OpenMessageBox();
    EXPECT_FALSE(dialogs.IsPanelActive(next)) << "the next dialog must wait until the previous one is loaded";
    EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, closed));
    std::exchange(loader->Waiting, {})[0]();
    EXPECT_NE(dialogs.GetPanel(next), nullptr);
    EXPECT_EQ(dialogs.ActivatePanel("NoSuchDialog", UILayerId::HUDLayer), 2);
    EXPECT_FALSE(dialogs.IsPanelActive(2));
    EXPECT_EQ(dialogs.ActivatePanel("Proof", "NoSuchLayer"), BrackwenStackPanelManager::cNotOpened);
}

TEST_F(PanelsTest, DataProvidersMayOpenAndCloseDialogsInInitialize) {
    const auto open = [&](std::function<void()> onInitialize) {
        const auto intent = New<CallbackIntent>();
        intent->OnInitialize = std::move(onInitialize);
        return dialogs.ActivatePanel("Proof", UILayerId::LocalPopupLayer, {{&TypeOf<CallbackDataProvider>(), intent}});
    };
    open([&] {
        EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, 0))
            << "data providers must be able to close their own dialog";
    });
    EXPECT_FALSE(dialogs.HasAnyActivePanel());
    const int32_t first = open([&] { OpenMessageBox(); });
    EXPECT_NE(dialogs.GetPanel(first), nullptr);
    EXPECT_FALSE(dialogs.IsPanelActive(first + 1)) << "the second dialog must wait for the first";
}

TEST_F(PanelsTest, FailedDialogsAreDestroyedAndThePreviousDialogReturns) {
    const auto fail = [](auto&) { throw InvalidOperationException("There is no offer."); };
    const std::function<void(BrackwenStackedPanel&)> failures[] = {
        fail,                                                         // fails before the dialog is added to its layer
        [&](BrackwenStackedPanel& panel) { panel.OnShow.Add(fail); }, // fails when the dialog is shown
    };
    const int32_t first = OpenMessageBox();
    stage.Play(0.3);
    for (const auto& failure : failures) {
        WeakRef<BrackwenStackedPanel> failed;
        dialogs.ActivatePanel("Proof", UILayerId::LocalPopupLayer, {}, StackInsertPosition::Active,
                              [&](BrackwenStackedPanel& panel) {
                                  failed = WeakTo(&panel);
                                  failure(panel);
                              });
        stage.Play(0.6);
        EXPECT_FALSE(failed.IsAlive());
        EXPECT_TRUE(dialogs.IsPanelDisplayed(first));
        EXPECT_EQ(Layer(UILayerId::LocalPopupLayer).Children().size(), 2u);
    }
}

// A page may open below another page, or below a dialog on the same layer.
TEST_F(PanelsTest, BackButtonClosesTheTopmostDialogOrPage) {
    std::vector<std::string> closed;
    for (const char* action : {"close_low", "close_high"})
        ui->UIActionRegistry->AddActionListener(action,
                                                [&](const std::string& name, const Value&) { closed.push_back(name); });
    const auto back = [&] {
        PressBack();
        stage.Play(0.3);
        return std::exchange(closed, {});
    };
    panels.ActivatePanel({"Pages"});
    SceneObject &low = stage.Find("LocalPopupLayer/Pages/Low"), &high = stage.Find("LocalPopupLayer/Pages/High");
    OpenMessageBox();
    stage.Play(0.3);
    high.SetActive(true), low.SetActive(true);
    EXPECT_THAT(back(), ElementsAre());
    EXPECT_FALSE(dialogs.HasAnyActivePanel());
    EXPECT_THAT(back(), ElementsAre("close_high"));
    high.SetActive(false);
    EXPECT_THAT(back(), ElementsAre("close_low"));
    low.Get<Engine::Button>()->Interactable = false;
    EXPECT_THAT(back(), ElementsAre());
    EXPECT_FALSE(dialogs.HasAnyActivePanel())
        << "Back mustn't offer to leave the game while a page with a disabled close button is open";
}

TEST_F(PanelsTest, LayersHaveOneScrimOfEachType) {
    UILayer& layer = *Layer(UILayerId::HUDLayer).Get<UILayer>();
    const auto countScrims = [&] { return On<BrackwenScrim>(UILayerId::HUDLayer).size(); };
    layer.RegisterForScrim(ScrimTypeId::DarkScrim), layer.RegisterForScrim(ScrimTypeId::DarkScrim);
    layer.RegisterForScrim(ScrimTypeId::Black), layer.RegisterForScrim(ScrimTypeId::None);
    stage.Play(0.3);
    EXPECT_EQ(countScrims(), 2u);
    layer.UnregisterForScrim(ScrimTypeId::Black), layer.UnregisterForScrim(ScrimTypeId::DarkScrim);
    stage.Play(0.3);
    EXPECT_EQ(countScrims(), 1u);
    layer.UnregisterForScrim(ScrimTypeId::DarkScrim);
    stage.Play(0.1);
    layer.RegisterForScrim(ScrimTypeId::DarkScrim); // while the old scrim is still fading out
    stage.Play(0.5);
    ASSERT_EQ(countScrims(), 1u);
    EXPECT_EQ(On<CanvasGroup>(UILayerId::HUDLayer)[0]->Alpha, 1);
}

TEST_F(PanelsTest, TheLastShownGroupDecidesWhereAPanelIsShown) {
    const auto lobby = MakeGroup(1, {{"Hud"}}), shop = MakeGroup(2, {{"Hud", "NavHUDLayer"}}), game = MakeGroup(3, {});
    game->AddSuspendedPanels({"Hud"});
    lobby->AddDataProvider(TypeOf<TotalDataProvider>(), nullptr);
    lobby->Show();
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<Label>("HUDLayer/Hud/Total")._text, "7");
    BrackwenPanel* hud = panels.GetPanel("Hud");

    shop->Show();
    EXPECT_EQ(hud->Owner().Parent(), &Layer(UILayerId::NavHUDLayer));
    shop->Hide();
    EXPECT_EQ(hud->Owner().Parent(), &Layer(UILayerId::HUDLayer));
    EXPECT_EQ(panels.GetPanel("Hud"), hud);

    game->Show();
    stage.Play(0.3);
    EXPECT_FALSE(panels.IsPanelActive("Hud"));
    EXPECT_TRUE(Layer(UILayerId::HUDLayer).Children().empty());
    game->Hide();
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<Label>("HUDLayer/Hud/Total")._text, "7");

    panels.Reset(true); // the panel must be able to reopen afterwards
    EXPECT_FALSE(panels.IsPanelActive("Hud"));
    panels.ActivatePanel({"Hud"});
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<CanvasGroup>("HUDLayer/Hud").Alpha, 1);
    panels.RequestPanelSuspension(3, "Hud"); // doesn't close the panel, because no request opened it
    EXPECT_TRUE(panels.IsPanelActive("Hud"));

    panels.GetPanel("Hud")->Transitions()->HideImmediate(); // the panel is already hidden, so it closes immediately
    panels.DeactivatePanel("Hud");
    EXPECT_TRUE(Layer(UILayerId::HUDLayer).Children().empty());
}

TEST_F(PanelsTest, GroupsAreReadyOnceTheirScenesHaveLoaded) {
    bool isReady = false, isTourReady = false;
    const auto city = MakeGroup(1, {{"Hud"}}, {"City"}), tour = MakeGroup(2, {}, {"City"});
    loader->Missing = "/Scenes/City";
    city->Show([&] { isReady = true; });
    tour->Show([&] { isTourReady = true; });
    stage.Play(1.9);
    loader->Missing.clear();
    EXPECT_FALSE(isReady);
    stage.Play(0.2); // the third attempt to load the scene
    EXPECT_TRUE(isReady && isTourReady);
    EXPECT_NE(stage.Game.Root().Find("City"), nullptr);
    city->AddScenes({"Harbour"}); // takes effect when the group is shown again
    city->Hide();
    stage.Frame();
    EXPECT_EQ(stage.Game.Root().Find("City"), nullptr);
    EXPECT_EQ(loader->Unloads, 1);
    EXPECT_EQ(panels.PopLastNavHistoryId(), "enter_metagame");
}

} // namespace Brackwen::Client
