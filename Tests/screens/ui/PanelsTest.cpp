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

struct BeginIntent final : Object, IIntent {
    std::function<void()> Begin;
};
class BusyDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<BusyDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
    }
    void Initialize(const Ref<IIntent>& intent) override { intent.Cast<BeginIntent>()->Begin(); }
};

struct PanelsTest : UIFixture {
    BrackwenStackPanelManager& dialogs = *ui->StackPanelManager;
    BrackwenPanelManager& panels = *ui->PanelManager;

    int32_t Open(StackInsertPosition position = StackInsertPosition::Active) {
        return dialogs.ActivatePanel("GenericMessageBox", UILayerId::LocalPopupLayer, {}, position);
    }
    Ref<BrackwenPanelGroup> Group(int32_t id, std::vector<PanelPlacement> placements,
                                  std::vector<std::string> scenes = {}) {
        const auto group = New<BrackwenPanelGroup>(id, std::move(placements), std::move(scenes));
        container->Inject(*group);
        return group;
    }
};

} // namespace

TEST_F(PanelsTest, DialogsWaitTheirTurn) {
    using enum StackInsertPosition;
    const struct {
        std::vector<StackInsertPosition> opened; // positions of the dialogs after the first
        std::vector<int32_t> shown;
    } cases[] = {
        {{Active}, {1, 0}},
        {{Active, Active}, {1, 2, 0}},
        {{NextInLine, NextInLine}, {0, 2, 1}},
        {{NextInLine, LastInLine}, {0, 1, 2}},
        {{SwapTo, NextInLine}, {1, 2, 0}},
    };
    for (const auto& each : cases) {
        const Ref<BrackwenStackPanelManager> fresh = container->Create<BrackwenStackPanelManager>();
        std::vector<int32_t> order;
        fresh->ActivatePanel("GenericMessageBox", "LocalPopupLayer");
        stage.Play(0.3);
        for (const auto position : each.opened)
            fresh->ActivatePanel("GenericMessageBox", "LocalPopupLayer", {}, position);
        for (stage.Play(0.6); fresh->HasAnyActivePanel(); stage.Play(0.6))
            for (int32_t id = 0; id < 3; ++id)
                if (fresh->IsPanelDisplayed(id)) {
                    order.push_back(id);
                    fresh->DeactivatePanel("LocalPopupLayer", id);
                    break;
                }
        EXPECT_EQ(order, each.shown);
    }
}

TEST_F(PanelsTest, WhatOpensAndClosesInOneFrameIsNeverSeen) {
    const int32_t first = Open(), second = Open();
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
}

TEST_F(PanelsTest, ADialogOnAHiddenLayerAppearsWithIt) {
    SceneObject& layer = Layer(UILayerId::LocalPopupLayer);
    layer.SetActive(false);
    Open();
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
    const int32_t next = Open();
    EXPECT_FALSE(dialogs.IsPanelActive(next)) << "it waits";
    EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, closed));
    std::exchange(loader->Waiting, {})[0]();
    EXPECT_NE(dialogs.GetPanel(next), nullptr);
    EXPECT_EQ(dialogs.ActivatePanel("NoSuchDialog", UILayerId::HUDLayer), 2);
    EXPECT_FALSE(dialogs.IsPanelActive(2));
    EXPECT_EQ(dialogs.ActivatePanel("Proof", "NoSuchLayer"), BrackwenStackPanelManager::cNotOpened);
}

TEST_F(PanelsTest, ADataProviderMayOpenAndCloseDialogsWhenItBegins) {
    const auto open = [&](std::function<void()> begin) {
        const auto intent = New<BeginIntent>();
        intent->Begin = std::move(begin);
        return dialogs.ActivatePanel("Proof", UILayerId::LocalPopupLayer, {{&TypeOf<BusyDataProvider>(), intent}});
    };
    open([&] { EXPECT_TRUE(dialogs.DeactivatePanel(UILayerId::LocalPopupLayer, 0)) << "its own"; });
    EXPECT_FALSE(dialogs.HasAnyActivePanel());
    const int32_t first = open([&] { Open(); });
    EXPECT_NE(dialogs.GetPanel(first), nullptr);
    EXPECT_FALSE(dialogs.IsPanelActive(first + 1)) << "it waits";
}

TEST_F(PanelsTest, ADialogThatFailsIsDestroyedAndMakesWayForTheNext) {
    const auto fail = [](auto&) { throw InvalidOperationException("There is no offer."); };
    const std::function<void(BrackwenStackedPanel&)> failures[] = {
        fail,                                                         // before the dialog is on its layer
        [&](BrackwenStackedPanel& panel) { panel.OnShow.Add(fail); }, // when the dialog is shown
    };
    const int32_t first = Open();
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

// Pages may open below others, and below a dialog on their layer.
TEST_F(PanelsTest, BackClosesWhatIsOnTop) {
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
    Open();
    stage.Play(0.3);
    high.SetActive(true), low.SetActive(true);
    EXPECT_THAT(back(), ElementsAre());
    EXPECT_FALSE(dialogs.HasAnyActivePanel());
    EXPECT_THAT(back(), ElementsAre("close_high"));
    high.SetActive(false);
    EXPECT_THAT(back(), ElementsAre("close_low"));
    low.Get<Engine::Button>()->Interactable = false;
    EXPECT_THAT(back(), ElementsAre());
    EXPECT_FALSE(dialogs.HasAnyActivePanel()) << "a page that can't be left yet doesn't let the player leave the game";
}

TEST_F(PanelsTest, ALayerHasOneShadeForAllThatWantIt) {
    UILayer& layer = *Layer(UILayerId::HUDLayer).Get<UILayer>();
    const auto shades = [&] { return On<BrackwenScrim>(UILayerId::HUDLayer).size(); };
    layer.RegisterForScrim(ScrimTypeId::DarkScrim), layer.RegisterForScrim(ScrimTypeId::DarkScrim);
    layer.RegisterForScrim(ScrimTypeId::Black), layer.RegisterForScrim(ScrimTypeId::None);
    stage.Play(0.3);
    EXPECT_EQ(shades(), 2u);
    layer.UnregisterForScrim(ScrimTypeId::Black), layer.UnregisterForScrim(ScrimTypeId::DarkScrim);
    stage.Play(0.3);
    EXPECT_EQ(shades(), 1u);
    layer.UnregisterForScrim(ScrimTypeId::DarkScrim);
    stage.Play(0.1);
    layer.RegisterForScrim(ScrimTypeId::DarkScrim); // while the old one fades
    stage.Play(0.5);
    ASSERT_EQ(shades(), 1u);
    EXPECT_EQ(On<CanvasGroup>(UILayerId::HUDLayer)[0]->Alpha, 1);
}

TEST_F(PanelsTest, TheLastRequestForAScreenDecides) {
    const auto lobby = Group(1, {{"Hud"}}), shop = Group(2, {{"Hud", "NavHUDLayer"}}), game = Group(3, {});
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

    panels.Reset(true); // the panel can be opened again afterwards
    EXPECT_FALSE(panels.IsPanelActive("Hud"));
    panels.ActivatePanel({"Hud"});
    stage.Play(0.3);
    EXPECT_EQ(stage.Get<CanvasGroup>("HUDLayer/Hud").Alpha, 1);
    panels.RequestPanelSuspension(3, "Hud"); // doesn't close the panel, which was opened without a request
    EXPECT_TRUE(panels.IsPanelActive("Hud"));

    panels.GetPanel("Hud")->Transitions()->HideImmediate(); // the panel is hidden already, so it closes immediately
    panels.DeactivatePanel("Hud");
    EXPECT_TRUE(Layer(UILayerId::HUDLayer).Children().empty());
}

TEST_F(PanelsTest, AScreenIsReadyWhenItsScenesAre) {
    bool isReady = false, isTourReady = false;
    const auto city = Group(1, {{"Hud"}}, {"City"}), tour = Group(2, {}, {"City"});
    loader->Missing = "/Scenes/City";
    city->Show([&] { isReady = true; });
    tour->Show([&] { isTourReady = true; });
    stage.Play(1.9);
    loader->Missing.clear();
    EXPECT_FALSE(isReady);
    stage.Play(0.2); // the third try
    EXPECT_TRUE(isReady && isTourReady);
    EXPECT_NE(stage.Game.Root().Find("City"), nullptr);
    city->AddScenes({"Harbour"}); // only loaded the next time
    city->Hide();
    stage.Frame();
    EXPECT_EQ(stage.Game.Root().Find("City"), nullptr);
    EXPECT_EQ(loader->Unloads, 1);
    EXPECT_EQ(panels.PopLastNavHistoryId(), "enter_metagame");
}

} // namespace Brackwen::Client
