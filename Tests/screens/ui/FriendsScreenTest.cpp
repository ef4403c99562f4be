// Tests a dialog with tabs and a long list of models, and the toasts that appear in front of the dialog.
#include "client/fixtures/UIFixture.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Selectable.h"
#include "game/MetaSimulation.h"
#include "screens/ui/panels/PanelServices.h"
#include "screens/ui/scroll/KestruneBinders.h"
#include "screens/ui/tabs/TabGroup.h"
#include "screens/ui/toasts/Toaster.h"
#include "simulation/time/ITimeProvider.h"
#include "simulation/time/WallClockSimTimePolicy.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class FriendModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<FriendModel>& type);
    FriendModel(const char* name, const char* chips, int32_t level) : Name(name), Chips(chips), Level(level) {}
    Own<StringModel> Name, Chips;
    Own<IntModel> Level;
};
QZ_SCREEN_DATA(FriendModel, NamedModelCollection, Name, Chips, Level)

class FriendsDataProvider final : public BrackwenDataProviderBase {
public:
    static void Describe(DescriptionOf<FriendsDataProvider>& type) {
        type.Base<BrackwenDataProviderBase>();
        type.Constructor<>();
        type.Field("Friends", &FriendsDataProvider::Friends);
    }
    void Initialize(const Ref<IIntent>&) override {
        static constexpr const char* cNames[] = {"Amelia", "Bruno", "Chiara", "Dmitri", "Elif",  "Farid",
                                                 "Grace",  "Hiro",  "Ingrid", "Jonas",  "Kemal", "Luz"};
        for (int32_t i = 0; i < 120; ++i) Friends->Add(New<FriendModel>(cNames[i % 12], "12,500 chips", 12 + i));
    }
    Own<ArrayModel> Friends;
};

struct FriendsScreenTest : UIFixture {
    struct Tutorial final : Object, ITutorialState {
        bool IsBusy() const override { return isBusy; }
        bool isBusy = false;
    };
    Ref<SimpleSimulationProvider<MetaSimulation>> player = New<SimpleSimulationProvider<MetaSimulation>>();
    Ref<Tutorial> tutorial = New<Tutorial>();
    Ref<ToasterManager> toasts;

    // The ToasterManager must be injected again, because it was created before these services were registered.
    FriendsScreenTest() {
        const auto content = CompileContent(R"({"misc": {"show_toasters": "Sim.DailyCard == 1"}})");
        toasts = container->Resolve<ToasterManager>();
        container->Remove<IProtoResolver>();
        container->AddInstance<IProtoResolver>(content);
        container->AddInstance<ISimulationProvider<MetaSimulation>>(player);
        container->AddInstance<ITutorialState>(tutorial);
        container->Inject(*toasts);
        const auto sim = New<MetaSimulation>(New<DirectEventDispatcher>(), content,
                                             New<WallClockSimTimePolicy>(New<SystemTimeProvider>(stage.Clock)));
        sim->DailyCard = 1;
        player->SetSim(sim);
    }
    // Returns the title and the vertical position of each visible toast, from top to bottom.
    std::vector<std::string> VisibleToasts() {
        std::vector<std::string> shown;
        for (const Toaster* toast : stage.Find("Toasts").GetAllBelow<Toaster>())
            shown.push_back(toast->_titleLabel->_text + " " +
                            std::to_string(std::lround(toast->Owner().Place.position.y)));
        return shown;
    }
    void OpenDialog() {
        ui->StackPanelManager->ActivatePanel("Friends", UILayerId::LocalPopupLayer,
                                             {{&TypeOf<FriendsDataProvider>(), nullptr}});
        stage.Play(0.5);
    }
    static constexpr const char* cPage = "LocalPopupLayer/Friends/Card/Pages/all";
};

} // namespace

TEST_F(FriendsScreenTest, MatchesItsReferencePicture) {
    OpenDialog();
    toasts->QueueToaster({.title = "Level 12!", .message = "You have won 500 chips."});
    stage.Play(0.6);
    EXPECT_TRUE(stage.LooksLike("friends"));
}

TEST_F(FriendsScreenTest, LongListsFollowTheirModelWithFewObjects) {
    OpenDialog();
    auto& list = stage.Get<Kestrune>(cPage);
    stage.Press(cPage);
    stage.Drag({0, 400});
    stage.Release();
    stage.Play(4);
    const float position = list.ScrollPosition();
    EXPECT_GT(position, 400);
    EXPECT_LT(stage.Find(cPage + std::string("/Container")).Children().size(), 10u);
    const auto firstName = [&] { return list.GetActiveCellViews()[0]->Owner().Find("Name")->Get<Label>()->_text; };
    const std::string before = firstName();

    const auto friends = container->Resolve<IDataProvidingService>()->TryGetModel(DataKey{"Friends"}).As<ArrayModel>();
    friends->Add(New<FriendModel>("Zoe", "1 chip", 1));
    stage.Frame();
    EXPECT_EQ(list.NumberOfCells(), 121);
    EXPECT_EQ(list.ScrollPosition(), position);
    EXPECT_EQ(firstName(), before);
    friends->InsertAtBeginning(New<FriendModel>("Ann", "1 chip", 1));
    stage.Frame();
    EXPECT_NE(firstName(), before);
}

TEST_F(FriendsScreenTest, DraggingAlongTheTabsOpensThem) {
    OpenDialog();
    auto& group = stage.Get<TabGroup>("LocalPopupLayer/Friends");
    const auto isOpen = [&](const char* id) {
        return group.CurrentTab()->TabGroupEntry->TabID() == id && group.CurrentTab()->Content()->IsActive();
    };
    stage.Tap("LocalPopupLayer/Friends/Tabs/club");
    EXPECT_TRUE(isOpen("club"));
    EXPECT_FALSE(stage.Find(cPage).IsActive());
    stage.Press("LocalPopupLayer/Friends/Tabs/near");
    stage.Drag({-200, 0}, 0.1);
    EXPECT_TRUE(isOpen("club"));
    stage.Drag({-200, 0}, 0.1);
    EXPECT_TRUE(isOpen("all"));
    stage.Release();

    const auto hasId = [](std::string id) {
        return [id](const TabGroup::Tab& tab) { return tab.TabGroupEntry->TabID() == id; };
    };
    EXPECT_FALSE(group.SwitchToFirstTabWhere(hasId("all")))
        << "SwitchToFirstTabWhere() must return false if the tab is already open";
    group.SetTabsVisibleWhere(hasId("club"));
    EXPECT_FALSE(group.SwitchToFirstTabWhere(hasId("near"))) << "SwitchToFirstTabWhere() mustn't open a hidden tab";
    EXPECT_TRUE(group.SwitchToFirstTabWhere(hasId("club")));

    int chosen = 0;
    group._mode = TabGroup::Mode::FixedWidth, group._fixedWidth = 100, group._alignment = TabGroup::Align::Center;
    TabGroup::Entries entries;
    for (const char* id : {"a", "b", "c"})
        entries.push_back(New<TabGroupEntry>(id, id, [&](TabGroupEntry&) { ++chosen; }));
    group.CreateTabs(entries);
    EXPECT_EQ(chosen, 1);
    const Placement& last = group.Tabs()[2]->ClickableTab->Place;
    EXPECT_EQ(last.anchorMax.x, 0.5f);
    EXPECT_EQ(OffsetsOf(last).low.x, 50);
    EXPECT_EQ(OffsetsOf(last).high.x, 150);
}

TEST_F(FriendsScreenTest, ShowsQueuedToastsUpToTheDisplayLimit) {
    stage.Get<ToasterStack>("Toasts")._displayLimit = 2;
    for (const char* title : {"One", "Two", "Three"}) toasts->QueueToaster({.title = title});
    const Ref<Object> key = tutorial;
    toasts->QueueToaster({.title = "Quest 1", .key = key});
    toasts->QueueToaster({.title = "Quest 2", .key = key});
    EXPECT_EQ(toasts->GetQueuedData(key)->title, "Quest 2");
    stage.Play(1);
    EXPECT_THAT(VisibleToasts(), ElementsAre("One -98", "Two -226"));
    stage.Play(5.2);
    EXPECT_THAT(VisibleToasts(), ElementsAre("Three -98", "Quest 2 -226"));
}

TEST_F(FriendsScreenTest, ToastsLeaveWhileTheyWouldCoverButtonsOrText) {
    for (const bool isTitle : {false, true}) {
        const Ref<SceneObject> obstacle = New<SceneObject>();
        obstacle->Place = {.anchorMin = {0.5f, 1}, .anchorMax = {0.5f, 1}, .position = {200, -150}, .size = {130, 130}};
        if (isTitle)
            obstacle->Add<Label>()._text = "Golden pass";
        else
            obstacle->Add<Image>(), obstacle->Add<Button>();
        obstacle->SetParent(&stage.Find("HUDLayer"));
        stage.Play(0.1);
        toasts->QueueToaster({.title = "One"}), toasts->QueueToaster({.title = "Two"});
        stage.Play(0.5);
        EXPECT_THAT(VisibleToasts(), ElementsAre());
        obstacle->SetActive(false);
        stage.Play(0.4);
        EXPECT_THAT(VisibleToasts(), ElementsAre()) << "toasts must wait, because another page may be about to open";
        stage.Play(0.6);
        EXPECT_THAT(VisibleToasts(), ElementsAre("One -98"));
        obstacle->SetActive(true);
        stage.Play(0.5);
        EXPECT_THAT(VisibleToasts(), ElementsAre());
        for (const char* next : {"One -98", "Two -98"}) { // "One" returns, because the player had no time to read it
            obstacle->SetActive(false);
            stage.Play(2.5);
            EXPECT_THAT(VisibleToasts(), ElementsAre(next));
            obstacle->SetActive(true);
            stage.Play(0.5);
        }
        toasts->Clear();
        obstacle->SetActive(false);
    }
}

TEST_F(FriendsScreenTest, ToastsWaitForTheEndOfLoading) {
    auto& loading = stage.Get<UILayer>("LoadingScreenLayer");
    loading.RegisterActiveContent();
    toasts->QueueToaster({.title = "One"});
    stage.Play(3);
    EXPECT_THAT(VisibleToasts(), ElementsAre());
    loading.UnregisterActiveContent();
    stage.Play(1);
    EXPECT_THAT(VisibleToasts(), ElementsAre("One -98"));
}

TEST_F(FriendsScreenTest, TappingAToastCallsOnClickUnlessATutorialIsBusy) {
    int opened = 0;
    const auto tapToast = [&] {
        toasts->QueueToaster({.title = "Mail", .onClick = [&] { ++opened; }});
        stage.Play(0.1);
        stage.Tap("Toasts/Toast/Card/Title");
        stage.Play(0.6);
        EXPECT_THAT(VisibleToasts(), ElementsAre());
    };
    tapToast();
    EXPECT_EQ(opened, 1);
    tutorial->isBusy = true;
    tapToast();
    EXPECT_EQ(opened, 1);
}

TEST_F(FriendsScreenTest, ToastsWaitWhileTheyArePaused) {
    toasts->QueueToaster({.title = "One"}), toasts->QueueToaster({.title = "Two"});
    stage.Frame();
    Ref<Object> round = New<ToasterManager>();
    toasts->PauseToasters(round), toasts->PauseToasters(tutorial), toasts->ResumeToasters(tutorial);
    stage.Play(0.1);
    EXPECT_THAT(VisibleToasts(), ElementsAre()) << "the toasts must stay paused as long as `round` exists";
    round = nullptr;
    stage.Play(0.6);
    EXPECT_THAT(VisibleToasts(), ElementsAre("One -98")) << "a toast must return if the player had no time to read it";
    toasts->QueueToaster({.title = "Three", .key = tutorial});
    toasts->Drop(tutorial);
    EXPECT_FALSE(toasts->IsToasterQueued(tutorial));
    player->Sim()->DailyCard = 0;
    toasts->QueueToaster({.title = "Three", .key = tutorial});
    EXPECT_FALSE(toasts->IsToasterQueued(tutorial))
        << "toasts mustn't be queued while the content's condition `show_toasters` is false";
}

} // namespace Brackwen::Client
