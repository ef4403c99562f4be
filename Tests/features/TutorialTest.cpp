// Tests the tutorial on the screen: what it shows, which taps it blocks, how its steps run, and the first steps of a
// new player.
#include "client/boot/ScriptedGame.h"
#include "client/fixtures/RoundFixture.h"
#include "client/login/LoginInstaller.h"
#include "content/compiler/ProtoIDGen.h"
#include "core/events/Publish.h"
#include "engine/TestWorld.h"
#include "engine/device/Files.h"
#include "engine/render/Collider.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/room/RoomEvents.h"
#include "features/tutorial/FTUEPresentation.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "screens/frame/FrameUpdates.h"
#include "screens/ui/root/EventSystemManager.h"

namespace Brackwen::Client {
namespace {

using Qz::Engine::Testing::TestFolder;
using testing::ElementsAre;
using testing::IsEmpty;

struct CallbackEffect final : ProtoFTUEEffect {
    explicit CallbackEffect(std::function<void(const FTUEContext&)> callback_) : callback(std::move(callback_)) {}
    Task<> Run(Context context) override {
        callback(*context);
        co_return;
    }
    const std::function<void(const FTUEContext&)> callback;
};

struct TapRecorder final : Component, IPointerClickHandler {
    static void Describe(DescriptionOf<TapRecorder>& type) { type.Base<Component>(); }
    void OnPointerClick(PointerEvent&) override { recorded->push_back(Owner().Name); }
    std::vector<std::string>* recorded = nullptr;
};

struct TutorialScreenTest : FeatureFixture {
    const Ref<FrameUpdates> updates = New<FrameUpdates>();
    Ref<FTUEManager> manager;
    std::vector<std::string> recorded;
    SceneObject *door = nullptr, *window = nullptr;

    TutorialScreenTest() {
        container->AddInstance(RefTo(ui));
        container->AddInstance<FrameUpdates, IFrameUpdateRegistry>(updates);
        container->AddInstance(RefTo(&ui->Owner().Add<EventSystemManager>()));
        TutorialFeature().Install(*container);
        manager = container->Resolve<FTUEManager>();
        door = &AddButton("Door", {-100, 0});
        window = &AddButton("Window", {100, 0});
        Play(0.1);
    }
    ~TutorialScreenTest() override { manager->Shutdown(); }

    SceneObject& AddButton(const char* name, Vec2 position) {
        const auto made = New<SceneObject>();
        made->Name = name;
        made->Place.position = position;
        made->SetParent(&Layer(UILayerId::HUDLayer));
        made->Add<Image>();
        made->Add<TapRecorder>().recorded = &recorded;
        made->Add<FTUETarget>().SetFTUEKey(name);
        return *made;
    }
    void Play(double seconds) {
        for (double left = seconds; left > 1e-6; left -= 0.05) {
            stage.Frame(0.05);
            updates->Update(0.05f);
            presentation->ProcessWork();
        }
    }
    std::vector<std::string> Tap(const char* name) {
        stage.Tap(std::string("HUDLayer/") + name);
        return std::exchange(recorded, {});
    }
    Ref<ProtoFTUEEffect> Record(const char* text) {
        return New<CallbackEffect>([this, text](const FTUEContext&) { recorded.emplace_back(text); });
    }
    Ref<ShowFTUEEffect> PointAt(SceneObject& target) const {
        const auto show = New<ShowFTUEEffect>();
        show->Target = Express::CompiledExpression<FTUEContext, Ref<Object>>::FromValue(RefTo<Object>(&target));
        show->InteractRect = New<FTUE::RectInfo>();
        return show;
    }
    Ref<FTUEContext> Context() const { return New<FTUEContext>(nullptr, manager); }
};

TEST_F(TutorialScreenTest, AStepBlocksAllTapsExceptOnItsTarget) {
    const auto show = PointAt(*door);
    const auto line = New<FTUE::TalkingHeadInfo>();
    line->Position = "left";
    show->TalkingHeads = {line};
    show->HighlightRect = New<FTUE::RectInfo>();
    show->InteractArrow = New<FTUE::InteractArrowInfo>();
    show->OnInteract = {Record("done")};
    show->OnClickBlocked = {Record("elsewhere")};
    manager->ShowFTUE(show, Context());
    Play(0.1);
    EXPECT_THAT(Tap("Door"), IsEmpty()) << "taps are blocked while the step appears";
    Play(0.5);
    EXPECT_TRUE(stage.LooksLike("tutorial"));
    EXPECT_THAT(Tap("Door"), ElementsAre("Door", "done"));
    EXPECT_THAT(Tap("Door"), IsEmpty()) << "a second tap right after the first is ignored";
    EXPECT_THAT(Tap("Window"), ElementsAre("elsewhere"));
    EXPECT_FALSE(manager->AllowHardwareBackButton());
    EXPECT_THAT(std::exchange(recorded, {}), ElementsAre("elsewhere"));
    Play(0.5);
    door->Place.position.x = -300;
    Play(0.1);
    EXPECT_THAT(Tap("Door"), ElementsAre("Door", "done")) << "the open area follows its target";

    const auto highlight = New<UpdateFTUEOverlayEffect>();
    highlight->Target = PointAt(*window)->Target;
    highlight->HighlightRect = New<FTUE::RectInfo>();
    manager->UpdateOverlay(highlight, Context());
    for (const char* name : {"Window", "Door"}) {
        Play(0.5);
        EXPECT_THAT(Tap(name), IsEmpty()) << "nothing can be tapped while an object is highlighted";
    }
    manager->UpdateOverlay(New<UpdateFTUEOverlayEffect>(), Context());
    Play(0.5);
    EXPECT_THAT(Tap("Window"), ElementsAre("Window")) << "without a highlight, nothing is blocked";
    EXPECT_TRUE(manager->IsBusy()) << "popups wait for the end of the step";
    manager->BlockInteraction(true);
    EXPECT_THAT(Tap("Door"), IsEmpty());
    highlight->Target = nullptr;
    highlight->HighlightRect->Scale = FixedPointNumber(0.5);
    highlight->HighlightRect->YOffset = New<FTUE::RectYOffset>();
    manager->UpdateOverlay(highlight, Context());
    Play(0.5);
    EXPECT_THAT(Tap("Door"), IsEmpty()) << "the highlight blocks taps again";
    EXPECT_EQ(stage.Find("FTUELayer/Tutorial/Overlay/Shade").Place.anchorMax.y, 0.75f)
        << "the highlight covers half of the screen";
    manager->HideFTUE(nullptr);
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));
    Play(0.5);
    EXPECT_FALSE(manager->GetTarget("", 0)) << "the tutorial's interface is removed once it shows nothing";

    stage.Device->Input.Press(1, LocalToScreen(*window, window->Area.Center()));
    Play(0.05);
    manager->BlockInteraction(true);
    Play(0.1);
    EXPECT_THAT(Tap("Door"), IsEmpty()) << "another finger on the screen doesn't unblock it";
}

TEST_F(TutorialScreenTest, ATapArrivesEvenIfTheStepEndsDuringItUnlessTheStepBlocksIt) {
    const auto show = PointAt(*door);
    show->AllowAllPointerInteractions = true;
    const auto tapWhileStepEnds = [&](const SceneObject& object, double secondsLeft) {
        manager->ShowFTUE(show, Context());
        Play(0.6);
        const Vec2 at = LocalToScreen(object, object.Area.Center());
        stage.Device->Input.Press(0, at);
        Play(0.05);
        manager->HideFTUE(nullptr);
        Play(secondsLeft);
        stage.Device->Input.Release(0, at);
        Play(0.5);
        return std::exchange(recorded, {});
    };
    EXPECT_THAT(tapWhileStepEnds(*door, 0.1), ElementsAre("Door"));
    EXPECT_THAT(tapWhileStepEnds(*door, 0.6), ElementsAre("Door")) << "the finger stays down until the step is hidden";
    EXPECT_THAT(tapWhileStepEnds(*window, 0), IsEmpty());

    show->InteractRect = nullptr; // a hint, which blocks nothing
    show->HighlightRect = New<FTUE::RectInfo>();
    stage.Device->Input.Press(0, LocalToScreen(*window, window->Area.Center()));
    Play(0.05);
    manager->ShowFTUE(show, Context());
    stage.Frame();
    stage.Device->Input.Release(0, LocalToScreen(*window, window->Area.Center()));
    Play(0.05);
    EXPECT_THAT(std::exchange(recorded, {}), ElementsAre("Window")) << "the hint appears during the tap";
    const auto line = New<FTUE::TalkingHeadInfo>();
    line->Position = "left";
    show->TalkingHeads = {line};
    manager->ShowFTUE(show, Context());
    Play(0.8);
    line->Position = "right";
    manager->ShowFTUE(show, Context());
    Play(0.05);
    EXPECT_THAT(Tap("Door"), ElementsAre("Door")) << "one hint replaces another";
}

TEST_F(TutorialScreenTest, HintsMakeWayForDialogs) {
    const auto line = New<FTUE::TalkingHeadInfo>();
    line->Position = "left";
    const auto hint = PointAt(*door);
    hint->InteractRect = nullptr;
    hint->HighlightRect = New<FTUE::RectInfo>();
    hint->AllowAllPointerInteractions = true;
    hint->InteractArrow = New<FTUE::InteractArrowInfo>();
    hint->TalkingHeads = {line};
    const auto isVisible = [&] {
        Play(1);
        return std::ranges::any_of(stage.Find("FTUELayer/Tutorial").Children(), &SceneObject::IsActive);
    };
    BrackwenStackPanelManager& panels = *ui->StackPanelManager;
    const auto open = [&] { return panels.ActivateGenericMessageBox(UILayerId::LocalPopupLayer5, "Leave?", "", true); };
    manager->ShowFTUE(hint, Context());
    EXPECT_TRUE(isVisible());
    int32_t dialog = open();
    EXPECT_FALSE(isVisible());
    EXPECT_TRUE(manager->AllowHardwareBackButton()) << "it closes the dialog";
    manager->ShowFTUE(hint, Context());
    EXPECT_FALSE(isVisible()) << "a hint that begins below a dialog waits until the dialog is closed";
    panels.DeactivatePanel(UILayerId::LocalPopupLayer5, dialog);
    EXPECT_TRUE(isVisible());

    line->TalkingHeadName = LocalizedString::CreateFromRaw("Max");
    manager->ShowFTUE(hint, Context());
    dialog = open();
    EXPECT_FALSE(isVisible()) << "a dialog that opens while one hint replaces another isn't covered";
    panels.DeactivatePanel(UILayerId::LocalPopupLayer5, dialog);
    EXPECT_TRUE(isVisible());
}

TEST_F(TutorialScreenTest, DuringAHintAFingerTapsOnlyWhatItHasPressed) {
    const auto hint = PointAt(*door);
    hint->AllowAllPointerInteractions = true;
    hint->InteractRect = nullptr;
    hint->HighlightRect = New<FTUE::RectInfo>();
    manager->ShowFTUE(hint, Context());
    Play(0.6);
    const Vec2 from = LocalToScreen(*door, door->Area.Center()), to = LocalToScreen(*window, window->Area.Center());
    const auto slide = [&](Vec2 start, Vec2 end) {
        stage.Device->Input.Press(0, start);
        Play(0.05);
        stage.Device->Input.Move(0, end);
        Play(0.05);
        stage.Device->Input.Release(0, end);
        Play(0.05);
        return std::exchange(recorded, {});
    };
    EXPECT_THAT(slide(from, to), IsEmpty()) << "the finger has moved to another button";
    const Vec2 edge = LocalToScreen(*door, {door->Area.size.x / 2 - 1, 0});
    EXPECT_THAT(slide(edge, edge + Vec2{2.5f * stage.Device->Input.DragThreshold, 0}), ElementsAre("Door"))
        << "a quick finger may slide off a button";
    SceneObject& list = AddButton("List", {0, -200});
    list.Add<Engine::ScrollView>();
    Play(0.6);
    EXPECT_THAT(slide(LocalToScreen(list, {0, -45}), LocalToScreen(list, {0, 45})), IsEmpty())
        << "a swipe over a list clicks nothing";
    stage.Device->Input.Press(0, from);
    Play(0.05);
    AddButton("Buy", door->Place.position);
    Play(0.05);
    stage.Device->Input.Release(0, from);
    Play(0.05);
    EXPECT_THAT(recorded, IsEmpty()) << "the button has only just appeared";

    SceneObject& other = AddButton("Other", {0, 200});
    const auto& button = window->Add<Engine::Button>();
    hint->OnInteract = {New<HideFTUEEffect>()};
    manager->ShowFTUE(hint, Context());
    Play(0.6);
    const Vec2 first = LocalToScreen(*window, {window->Area.size.x / 2 - 1, 0}), // at its edge, because it shrinks
        second = LocalToScreen(other, other.Area.Center());
    stage.Device->Input.Press(0, first);
    Play(0.05);
    stage.Device->Input.Press(1, second);
    Play(0.05);
    stage.Device->Input.Release(0, first);
    Play(0.05);
    stage.Device->Input.Release(1, second);
    Play(0.05);
    EXPECT_THAT(std::exchange(recorded, {}), ElementsAre("Window", "Other")) << "each thumb taps its own button";
    EXPECT_FALSE(button.IsPressed());

    manager->ShowFTUE(hint, Context());
    Play(0.6);
    stage.Device->Input.Press(0, first);
    Play(0.05);
    const auto atOnce = New<HideFTUEEffect>();
    atOnce->Immediate = true;
    manager->HideFTUE(atOnce);
    Play(0.05);
    stage.Device->Input.Release(0, first);
    Play(0.05);
    EXPECT_FALSE(button.IsPressed());
    EXPECT_THAT(std::exchange(recorded, {}), ElementsAre("Window")) << "the hint has disappeared during the tap";

    hint->OnClickBlocked = {Record("elsewhere")};
    manager->ShowFTUE(hint, Context());
    Play(0.6);
    stage.Device->Input.Press(1, first);
    Play(0.05);
    EXPECT_TRUE(button.IsPressed());
    manager->BlockInteraction(true);
    Play(0.1);
    EXPECT_FALSE(button.IsPressed()) << "a blocked view of the world must not recognize a tap";
    EXPECT_THAT(Tap("Other"), ElementsAre("elsewhere")) << "a resting thumb doesn't cancel the taps of the other one";
}

TEST_F(TutorialScreenTest, AStepFindsRectanglesThatOnlyTheTutorialsInterfaceNames) {
    const auto model = container->Resolve<IAssetLoader>()->Load<SceneObject>(FTUEManager::TOP_LEVEL_INTERFACE_PATH);
    // The panel's own interface can show every part of the step.
    const auto panel = model->Instantiate(&Layer(UILayerId::HUDLayer));
    model->Get<FTUEInterface>()->_interactRectEntries.push_back({"speaker", model->Find("Left")});
    const auto show = PointAt(*panel);
    show->InteractRect->Target = "speaker";
    manager->ShowFTUE(show, Context());
    Play(0.6);
    EXPECT_THAT(Tap("Window"), IsEmpty());
    manager->HideFTUE(nullptr);
    Play(0.5);
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));
}

TEST_F(TutorialScreenTest, TheScrimStaysIfTheNextStepWantsIt) {
    const auto show = PointAt(*door);
    show->ShowScrim = true;
    manager->ShowFTUE(show, Context());
    Play(0.6);
    manager->HideFTUE(nullptr);
    manager->ShowFTUE(show, Context());
    Play(0.6);
    EXPECT_TRUE(stage.Find("FTUELayer/Tutorial/Scrim").IsActive());

    // A panel's own scrim also ends with the tutorial, even if the last step is shown elsewhere.
    const auto panel = container->Resolve<IAssetLoader>()
                           ->Load<SceneObject>(FTUEManager::TOP_LEVEL_INTERFACE_PATH)
                           ->Instantiate(&Layer(UILayerId::HUDLayer));
    show->Target = PointAt(*panel)->Target;
    manager->ShowFTUE(show, Context());
    Play(0.6);
    EXPECT_TRUE(stage.Find("FTUELayer").Children().empty()) << "two scrims would darken the panel twice";
    manager->ShowFTUE(PointAt(*door), Context());
    Play(0.6);
    manager->HideFTUE(nullptr);
    Play(0.6);
    EXPECT_FALSE(panel->Find("Scrim")->IsActive());
}

TEST_F(TutorialScreenTest, InputIsUnlockedIfAStepLosesItsTargetOrFails) {
    const DeferredClient::Testing::LogWatch log;
    manager->ShowFTUE(PointAt(*window), Context());
    Play(0.5);
    const float before = std::exchange(window->Place.position.x, 2000);
    Play(0.1);
    window->Place.position.x = before;
    Play(0.1);
    EXPECT_THAT(Tap("Door"), ElementsAre("Door"));

    manager->ShowFTUE(PointAt(*door), Context());
    Play(0.5);
    stage.Game.Destroy(*door);
    Play(0.1);
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));
    manager->BlockInteraction(true);
    EXPECT_THAT(Tap("Window"), IsEmpty());
    const auto highlight = New<UpdateFTUEOverlayEffect>();
    highlight->Target = PointAt(*window)->Target;
    highlight->HighlightRect = New<FTUE::RectInfo>();
    window->Add<FTUEInterface>()._interactRectEntries = {{"pane", window}};
    highlight->HighlightRect->Target = "pane";
    manager->UpdateOverlay(highlight, Context());
    Play(0.5);
    EXPECT_LT(stage.Find("FTUELayer/Tutorial/Overlay/Shade").Place.anchorMax.x, 1)
        << "the rest of the screen is dimmed";
    manager->BlockInteraction(false);
    Play(0.5); // otherwise, the next tap would count as a second tap on the shade
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));

    const auto late = New<ShowFTUEEffect>(); // the player has already left the target's screen
    late->Target = Express::CompiledExpression<FTUEContext, Ref<Object>>::FromValue(nullptr);
    late->InteractArrow = New<FTUE::InteractArrowInfo>();
    manager->ShowFTUE(late, Context());
    EXPECT_TRUE(manager->AllowHardwareBackButton());

    const auto lastLine = New<ShowFTUEEffect>();
    lastLine->Narrative = true;
    manager->ShowFTUE(lastLine, Context());
    Play(0.5);
    EXPECT_THAT(Tap("Window"), IsEmpty());
    Play(0.5);
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));

    const auto lock = New<ConstrainInputEffect>();
    lock->DisableAllInput = Express::CompiledExpression<FTUEContext, bool>::FromValue(true);
    const auto fail =
        New<CallbackEffect>([](const FTUEContext&) { throw InvalidOperationException("A fault in the content."); });
    const auto failed = manager->Run({lock, fail}, Context());
    EXPECT_TRUE(failed.HasSucceeded() && !manager->IsExecutingEffect());
    EXPECT_THAT(Tap("Window"), ElementsAre("Window"));
}

TEST_F(TutorialScreenTest, AnObjectThatAStepHidesCanBeShownAgain) {
    const auto show = [&](bool isVisible) {
        const auto effect = New<SetVisibleEffect>();
        effect->Target = PointAt(*door)->Target;
        effect->VisibleExp = Express::CompiledExpression<FTUEContext, bool>::FromValue(isVisible);
        manager->SetVisible(effect, Context());
        return door->IsActive();
    };
    EXPECT_FALSE(show(false));
    EXPECT_TRUE(manager->GetTarget("Door", 0));
    Ref<Object> found;
    EXPECT_FALSE(manager->TryGetObject(Context(), PointAt(*door)->Target, "", found, true))
        << "steps wait until the object is shown";
    EXPECT_TRUE(show(true));
    door->SetActive(false); // hidden by its screen, not by the tutorial
    EXPECT_FALSE(manager->GetTarget("Door", 0)) << "only objects that the tutorial has hidden are found";

    door->Add<TransitionManager>();
    door->Add<DialogTransitionFade>();
    show(true), Play(0.5);
    show(false), show(true);
    Play(1);
    EXPECT_TRUE(door->IsActive()) << "an object that is shown again while it fades out must stay";
}

TEST_F(TutorialScreenTest, SpeakersFollowOneAnother) {
    const auto show = New<ShowFTUEEffect>();
    const auto line = New<FTUE::TalkingHeadInfo>();
    line->Position = "left";
    line->Icon = "chest";
    show->TalkingHeads = {line};
    show->ShowScrim = true;
    manager->ShowFTUE(show, Context());
    Play(0.5);
    auto& head = *stage.Find("FTUELayer/Tutorial/Left").Get<FTUETalkingHead>();
    EXPECT_EQ(head.CurrentState(), FTUETalkingHead::State::Visible);
    EXPECT_EQ(head.CurrentName(), "Ada");
    EXPECT_EQ(head._speechLabel->_text, "Shall we go on?");
    const SceneObject& scrim = stage.Find("FTUELayer/Tutorial/Scrim");
    EXPECT_GT(scrim.Get<CanvasGroup>()->Alpha, 0.9f);
    line->TalkingHeadName = LocalizedString::CreateFromRaw("Max");
    manager->ShowFTUE(show, Context());
    Play(0.1);
    EXPECT_EQ(head.CurrentName(), "Ada") << "the next speaker appears once Ada has left";
    Play(0.6);
    EXPECT_EQ(head.CurrentName(), "Max");
    EXPECT_THAT(Tap("Door"), ElementsAre("Door")) << "a speaker alone doesn't block taps";
    show->ShowScrim = false, show->HideScrim = true;
    manager->ShowFTUE(show, Context());
    Play(0.6);
    EXPECT_FALSE(scrim.IsActive());
    head.SetTalkingHead({.Icon = "chest", .Name = "Eve"});
    for (const auto& load : std::exchange(loader->Waiting, {})) load();
    EXPECT_TRUE(head._character->IsActive()) << "a picture replaces the animation of the previous speaker";
}

TEST_F(TutorialScreenTest, StepsRunWhenTheirEventComes) {
    const auto steps = New<FTUEPresentation>(container, manager);
    steps->Initialize();
    const auto Step = [&](const char* event) {
        const auto step = New<ProtoFTUEStep>();
        step->Event = event;
        step->Effects = {New<CallbackEffect>([this](const FTUEContext& context) {
            recorded.push_back(context.ActiveStep->Event + " " + std::to_string(context.CalledBall));
        })};
        return step;
    };
    const auto waiting = Step("on_zidor_ball_called"), blocking = Step("on_zidor_ball_called");
    blocking->Block = true;
    EXPECT_TRUE(steps->AddListener(Step("auto")));
    EXPECT_TRUE(steps->AddListener(waiting) && steps->AddListener(blocking));
    EXPECT_FALSE(steps->AddListener(waiting) || steps->AddListener(Step("On_zidor_ball_called")));
    const auto call = [&](int32_t ball) {
        PublishGlobal(Sim::ClientEventDomains::Presentation(), BallCalledEvent{.Number = ball});
        Play(0.5);
        return std::exchange(recorded, {});
    };
    EXPECT_THAT(call(7), ElementsAre("auto 0", "on_zidor_ball_called 7", "on_zidor_ball_called 7"));
    EXPECT_FALSE(presentation->HasOutstandingWork()) << "other presentations don't wait for steps that show nothing";

    blocking->Effects = {PointAt(*door)};
    EXPECT_TRUE(steps->RemoveListener(waiting));
    EXPECT_THAT(call(8), IsEmpty());
    EXPECT_TRUE(presentation->HasOutstandingWork());
    PublishGlobal(Sim::ClientEventDomains::Presentation(), ZidorRoundEndEvent{});
    Play(0.1);
    EXPECT_FALSE(manager->IsShowing()) << "hints end with the round";
    EXPECT_FALSE(presentation->HasOutstandingWork());
    steps->Shutdown();
}

TEST_F(TutorialScreenTest, TheTimeoutOfAHintDoesntHideTheNextHint) {
    const Ref<MetaSimulation> player = AddPlayer();
    AddButton("powerup_button", {-100, 100});
    AddButton("card_swap_button", {100, 100});
    const auto show = [this](const char* sequence) {
        const auto context = Context();
        context->ActiveStep = GameContent()->GetByID<ProtoFTUESequence>(ProtoIDGen::FromPath(sequence))->Start();
        DeferredClient::ForgetTask(manager->Run(context->ActiveStep->Effects, context));
    };
    show("ftue_sequence.powerup");
    Play(3);
    show("ftue_sequence.hidden_cards");
    Play(4);
    EXPECT_TRUE(manager->IsShowing());
    Play(4);
    EXPECT_FALSE(manager->IsShowing());
}

TEST_F(TutorialScreenTest, HintsReturnUntilThePlayerHasUsedTheirButtons) {
    const Ref<MetaSimulation> player = AddPlayer();
    const auto sequence = [](const char* name) {
        return GameContent()->GetByID<ProtoFTUESequence>(ProtoIDGen::FromPath(name));
    };
    player->StartFTUEStep(sequence("ftue_sequence.first_round"), 0);
    player->EndFTUEStep(sequence("ftue_sequence.first_round"), 0);
    player->StartFTUEStep(sequence("ftue_sequence.powerup"), 0);
    player->StartFTUEStep(sequence("ftue_sequence.hidden_cards"), 0);
    AddButton("powerup_button", {-100, 100});
    AddButton("card_swap_button", {-100, 200});
    const auto steps = New<FTUEPresentation>(container, manager);
    steps->Initialize();
    const auto& events = Sim::ClientEventDomains::Presentation();
    PublishGlobal(events, DeferredClient::SimulationHostedEvent{player});
    const auto isHintShown = [&](const auto& event) {
        PublishGlobal(events, event);
        Play(0.5);
        const bool isShown = manager->IsShowing();
        Tap("Door"); // hides the hint, as a daub does
        Play(0.5);
        EXPECT_FALSE(manager->IsShowing());
        return isShown;
    };
    EXPECT_TRUE(isHintShown(PowerupReadyEvent{}));
    EXPECT_TRUE(isHintShown(PowerupReadyEvent{}));
    PublishGlobal(events, Vintrel::Sim::ZidorSim::PowerupActivatedEvent{});
    Play(0.1);
    EXPECT_FALSE(isHintShown(PowerupReadyEvent{}));

    const CalledBallFoundOnSpaceEvent hidden{.CardIndex = 2, .BallNumber = 7, .IsOffScreen = true};
    for (int32_t round = 0; round < 2; ++round) {
        EXPECT_TRUE(isHintShown(hidden));
        EXPECT_FALSE(isHintShown(hidden)) << "one hint about hidden cards is enough for a round";
        PublishGlobal(events, PreZidorDialogShown{});
        Play(0.1);
    }
    PublishGlobal(events, SwappedCardsEvent{});
    Play(0.1);
    EXPECT_FALSE(isHintShown(hidden));
    steps->Shutdown();
}

TEST_F(TutorialScreenTest, ACasinoWhoseColliderHasNoSizeIsLocatedByItsRectangle) {
    const auto add = [&](float depth) -> SceneObject& {
        const auto made = New<SceneObject>();
        made->Place.depth = depth;
        made->SetParent(&stage.Game.Root());
        return *made;
    };
    auto& camera = add(-10).Add<Camera>();
    camera._isOrthographic = true, camera._height = stage.Device->Size.y; // one unit per pixel
    SceneObject& casino = add(0);
    casino.Place.size = stage.Device->Size * 0.5f;
    casino.Add<Collider>();
    stage.Frame();
    const auto seen = FindOnScreen(casino, &camera);
    ASSERT_TRUE(seen);
    EXPECT_NEAR(seen->min.x, 0.25f, 1e-3);
    EXPECT_NEAR(seen->size.y, 0.5f, 1e-3);
}

TEST(ScreenRectsTest, OffsetsAndScalesMoveTheSidesOfARectangle) {
    using Offsets = std::function<void(FTUE::RectInfo&)>;
    const auto part = [](double scale, double toEdge, int32_t pixels) {
        const auto offset = New<FTUE::RectOffset>();
        if (scale != 0) offset->Scale = FixedPointNumber(scale);
        if (toEdge != 0) offset->ScaleToEdge = FixedPointNumber(toEdge);
        if (pixels != 0) offset->PixelOffset = pixels;
        return offset;
    };
    const std::tuple<const char*, Offsets, float, float> cases[] = {
        {"nothing said", [](FTUE::RectInfo& info) { info.Scale = FixedPointNumber(3); }, 0.4f, 0.6f},
        {"one side", [&](FTUE::RectInfo& info) { info.XOffset->Left = part(2, 0, 0); }, 0.3f, 0.6f},
        {"half way out", [&](FTUE::RectInfo& info) { info.XOffset->Right = part(0, 0.5, 0); }, 0.4f, 0.8f},
        {"both grow", [&](FTUE::RectInfo& info) { info.XOffset->PixelOffset = 20; }, 0.3f, 0.7f},
        {"the rectangle's own scale", [&](FTUE::RectInfo& info) { info.Scale = FixedPointNumber(2); }, 0.3f, 0.7f},
    };
    for (const auto& [name, offsets, left, right] : cases) {
        FTUE::RectInfo info;
        if (std::string_view(name) != "nothing said") info.XOffset = New<FTUE::RectXOffset>();
        offsets(info);
        const Rect moved = Adjust(&info, {{0.4f, 0.4f}, {0.2f, 0.2f}}, {200, 400});
        EXPECT_NEAR(moved.min.x, left, 1e-5) << name;
        EXPECT_NEAR(moved.min.x + moved.size.x, right, 1e-5) << name;
        EXPECT_NEAR(moved.size.y, 0.2f, 1e-5) << name;
    }
}

// The tutorial leads new players to their first bingo and shows them how to daub. It never blocks other actions.
TEST(FirstStepsTest, LeadANewPlayerToTheFirstBingo) {
    const TestFolder folder;
    const auto start = [&] {
        return std::make_unique<ScriptedGame>(GameSettings{.data = Engine::InProject("Data"),
                                                           .installed = "installed",
                                                           .player = folder.path + "/player",
                                                           .install = InstallLogin});
    };
    const auto manager = [](ScriptedGame& game) { return game.Played.Services().Resolve<FTUEManager>(); };
    const auto steps = [](ScriptedGame& game) {
        std::string names;
        const auto sim = game.Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
        for (const auto& step : sim->ActiveFTUESteps())
            if (step->Sequence->ProtoName() == "first_round") names += step->Name + ' ';
        return names;
    };
    auto game = start();
    game->Play(3);
    EXPECT_TRUE(manager(*game)->IsOverlayActive());
    const auto sim = game->Played.Services().Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    Subscriber player;
    player.SubscribeGlobal(sim->EventDispatcher(), [&](const Sim::SimCommandCompleteEvent&) {
        EXPECT_NE(steps(*game), "") << "a step is active after each command, in case the player closes the game there";
    });
    game->Tap("UI/FullScreenOverlayLayer/Territory/City/First/Sign/Play");
    game->Play(4.5);
    EXPECT_FALSE(manager(*game)->IsShowing());
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(1.5);
    EXPECT_TRUE(manager(*game)->IsShowing());
    game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Cards/CardOption");
    EXPECT_EQ(steps(*game), "first_ball first_daub ");

    for (int32_t seconds = 0; seconds < 60 && !manager(*game)->IsShowing(); ++seconds) game->Play(1);
    game->Play(1);
    const auto& bubble = game->Get<Label>("UI/FTUELayer/Tutorial/Bottom/Speech/Text");
    const auto daub = [&](const std::string& number) {
        const Handle<SceneObject> space =
            manager(*game)->GetTarget("card_0_space_" + number, 0).As<SceneObject>().Get();
        ASSERT_TRUE(space) << number;
        const Vec2 at = LocalToScreen(*space, space->Area.Center());
        game->Played.Device().Input.Press(0, at);
        game->Played.Device().Input.Release(0, at);
        game->Play(1);
    };
    daub(bubble._text.substr(0, bubble._text.find(' ')));
    EXPECT_EQ(steps(*game), "first_bingo ");
    EXPECT_TRUE(bubble._text.starts_with("Well done!")) << bubble._text;
    game->Play(6);
    EXPECT_FALSE(manager(*game)->IsShowing());
    const auto actions = game->Played.Services().Resolve<UIActionRegistry>();
    actions->TriggerAction("exit_zidor");
    game->Play(0.5);
    EXPECT_EQ(game->Get<Label>("UI/LocalPopupLayer5/GenericMessageBox/Card/Message")._text,
              "Leave the game early?<br>Your bet is lost.")
        << "this round pays nothing before its bingo";
    actions->TriggerAction("GENERIC_MESSAGEBOX_BUTTON_2");
    // The called numbers are in the middle row.
    for (int32_t tries = 0; tries < 20 && steps(*game) == "first_bingo "; ++tries)
        for (const char* number : {"3", "18", "50", "63"}) daub(number);
    game->Play(2);
    EXPECT_EQ(steps(*game), "first_sticker ");
    EXPECT_EQ(sim->Resources()->At(ProtoIDGen::FromPath("resources.sticker_tower"))->Current(), 1);
    EXPECT_GT(sim->Player()->XPProgression(), 0) << "each daub gives experience";

    player.UnsubscribeAll();
    game = nullptr;
    game = start();
    game->Play(3);
    EXPECT_FALSE(manager(*game)->IsShowing()) << "the first steps aren't shown again";

    game->Tap("UI/FullScreenOverlayLayer/Territory/City/First");
    game->Play(4.5);
    game->Tap("UI/LocalPopupLayer3/PreZidorRoomSelectDialog/Rooms");
    game->Play(2.5);
    EXPECT_TRUE(manager(*game)->IsShowing()) << "the tutorial shows what the player has won";
    game->Tap("UI/LocalPopupLayer2/PreZidorDialog/Body/Room/Paytable");
    game->Play(0.5);
    EXPECT_FALSE(manager(*game)->IsShowing()) << "the hint doesn't cover the page that the player opens";

    const auto content = game->Played.Services().Resolve<IProtoResolver>();
    const auto ftue = content->GetOrDefaultByID<ProtoFTUE>(HardCodedProtoIDs::FTUE);
    const Ref<ProtoFTUEStep> step = ftue->AutoStartSequences[0]->Start();
    step->Event = "auto", step->EventRequirements = nullptr;
    step->Effects = {New<EndFTUEStepEffect>()};
    manager(*game)->StartFTUEStep(step);
    game->Play(0.5);
    EXPECT_EQ(steps(*game), "") << "the step starts and ends immediately";
}

} // namespace
} // namespace Brackwen::Client
