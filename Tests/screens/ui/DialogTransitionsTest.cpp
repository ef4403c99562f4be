// Tests the transitions of a dialog that opens, is covered by another dialog, reappears, and closes.
#include "engine/TestWorld.h"
#include "screens/ui/transitions/DialogTransitionFade.h"
#include "screens/ui/transitions/DialogTransitionModal.h"
#include "screens/ui/transitions/DialogTransitionPop.h"
#include "screens/ui/transitions/DialogTransitionRectTransform.h"
#include "screens/ui/transitions/DialogTransitionSlide.h"
#include "screens/ui/transitions/TimelineTransitions.h"
#include "screens/ui/transitions/TransitionManager.h"

#include <gmock/gmock.h>

namespace Brackwen::Client {

namespace {

struct DialogTransitionsTest : testing::Test {
    Engine::Testing::TestWorld game;
    SceneObject& dialog = game.Add("Dialog");
    CanvasGroup& group = dialog.Add<CanvasGroup>();
    TransitionManager& transitions = dialog.Add<TransitionManager>();

    template<class T> T& Add(const std::function<void(T&)>& set = {}) {
        const Ref<T> made = New<T>();
        if (set) set(*made);
        dialog.Add(made);
        return *made;
    }
    using Request = bool (TransitionManager::*)(TransitionManager::Done);
    // Returns the duration of the request in hundredths of a second, or -1 if it never ends.
    int TimeOf(Request request) {
        bool isOver = false;
        (transitions.*request)([&] { isOver = true; });
        for (int frames = 0; frames < 200; ++frames) {
            if (isOver) return frames;
            game.Frame();
        }
        return -1;
    }
    std::vector<int> PlayAll() {
        return {TimeOf(&TransitionManager::Reveal), TimeOf(&TransitionManager::StackHide),
                TimeOf(&TransitionManager::Reveal), TimeOf(&TransitionManager::Close)};
    }
};
using Times = std::vector<int>;

} // namespace

TEST_F(DialogTransitionsTest, FadesCanBeInverted) {
    Add<DialogTransitionFade>([](auto& fade) { fade.Inverted = true; });
    transitions.RevealImmediate();
    EXPECT_EQ(group.Alpha, 0);
    transitions.HideImmediate();
    EXPECT_EQ(group.Alpha, 1);
    EXPECT_EQ(PlayAll(), (Times{25, 25, 25, 25}));
    EXPECT_EQ(group.Alpha, 1);
}

TEST_F(DialogTransitionsTest, PopAnimatesScaleAndAlpha) {
    dialog.Place.scale = {2, 2};
    Add<DialogTransitionPop>();
    bool hasOpened = false;
    transitions.Reveal([&] { hasOpened = true; });
    EXPECT_EQ(dialog.Place.scale.x, 1.25f);
    game.Play(0.12);
    transitions.RevealImmediate(); // interrupts the request, so `hasOpened` is never set
    EXPECT_EQ(dialog.Place.scale.x, 2);
    game.Play(1);
    EXPECT_FALSE(hasOpened);
    EXPECT_EQ(TimeOf(&TransitionManager::StackHide), 25);
    EXPECT_NEAR(dialog.Place.scale.x, 0.75f, 1e-5f);
    EXPECT_EQ(group.Alpha, 0);
}

TEST_F(DialogTransitionsTest, SlidesInFromTheNearestEdge) {
    struct Case {
        DialogTransitionSlide::ESlideMode mode;
        Vec2 anchorMin, anchorMax, closed;
    };
    using enum DialogTransitionSlide::ESlideMode;
    for (const Case& each : {Case{Edge, {0.6f, 0}, {1, 1}, {400, 0}}, Case{Edge, {0, 0}, {0.4f, 1}, {-400, 0}},
                             Case{EdgeVertical, {0, 0}, {1, 0}, {0, -400}}, Case{Dialog, {0, 0}, {1, 1}, {400, 0}}}) {
        const Ref<SceneObject> bar = New<SceneObject>();
        bar->Place.anchorMin = each.anchorMin, bar->Place.anchorMax = each.anchorMax, bar->Place.position = {7, 0};
        const Ref<DialogTransitionSlide> slide = New<DialogTransitionSlide>();
        slide->SlideMode = each.mode;
        bar->Add(slide);
        bar->SetParent(&dialog);
        transitions.HideImmediate();
        EXPECT_EQ(bar->Place.position, each.closed + (Vec2{7, 0}));
        EXPECT_EQ(TimeOf(&TransitionManager::Reveal), 50);
        EXPECT_EQ(bar->Place.position, (Vec2{7, 0}));
        game.world.DestroyNow(*bar);
    }
    auto& slide = Add<DialogTransitionSlideConfigurable>();
    slide.SetValues(-1, 0, -2, 0, static_cast<Ease>(99));
    EXPECT_EQ((std::vector<float>{slide._fadeDelay, slide._fadeDuration, slide._slideDelay, slide._slideDuration}),
              (std::vector<float>{0, 0.05f, 0, 0.5f}));
    EXPECT_EQ(slide._easing, Ease::QuadraticInOut);
}

TEST_F(DialogTransitionsTest, ModalsRevealTheirCardBeforeItsContent) {
    SceneObject& card = game.Add("Card", &dialog);
    SceneObject& prize = game.Add("Prize", &card);
    card.Place.turn = {0, 0, 10};
    auto& modal = Add<DialogTransitionModal>([&](auto& m) {
        m.SlideBackground = &card.Add<CanvasGroup>();
        m.TransitionChildren = {&prize.Add<CanvasGroup>()};
    });
    transitions.Initialize();
    EXPECT_EQ(card.Place.turn.z, 13);
    EXPECT_EQ(prize.Place.scale.x, 1.1f);
    EXPECT_EQ(PlayAll(), (Times{70, 50, 25, 50}));
    modal.DarkBG = &group;
    transitions.HideImmediate();
    EXPECT_EQ(TimeOf(&TransitionManager::Reveal), 95);
    EXPECT_EQ(card.Place.position, Vec2());
    EXPECT_EQ(card.Place.turn.z, 10);
    EXPECT_EQ(prize.Place.scale.x, 1);
}

TEST_F(DialogTransitionsTest, HalfOpenDrawersCloseAsFastAsTheyOpened) {
    SceneObject& closed = game.Add("Closed", &dialog);
    SceneObject& open = game.Add("Open", &dialog);
    closed.Place.size = {100, 0}, open.Place.size = {100, 300};
    SceneObject& sheet = game.Add("Sheet", &dialog);
    auto& drawer = sheet.Add<DialogTransitionRectTransform>();
    drawer._close = &closed, drawer._open = &open, drawer._transitionTime = 1;
    drawer.HideImmediate();
    EXPECT_FALSE(sheet.IsActive());

    int timesOpened = 0, timesClosed = 0;
    for (int i = 0; i < 2; ++i) drawer.TransitionOpen([&](auto&) { ++timesOpened; });
    game.Play(0.4);
    EXPECT_GT(sheet.Place.size.y, 100);
    EXPECT_EQ(drawer.CurrentState(), DialogTransitionRectTransform::State::Opening);
    drawer.TransitionClose([&](auto&) { ++timesClosed; });
    game.Play(0.39);
    EXPECT_EQ(timesClosed, 0);
    game.Play(0.02);
    EXPECT_EQ(timesClosed, 1);
    EXPECT_EQ(timesOpened, 0) << "an interrupted TransitionOpen() mustn't call back";
    EXPECT_FALSE(sheet.IsActive());

    for (int i = 0; i < 2; ++i) drawer.TransitionOpen([&](auto&) { ++timesOpened; });
    game.Play(1.01);
    EXPECT_EQ(timesOpened, 2);
    EXPECT_NEAR(sheet.Place.size.y, 300, 0.01);
    drawer.TransitionReshow([&](auto&) { ++timesOpened; });
    EXPECT_EQ(timesOpened, 3) << "a drawer that is already open must call back immediately";
}

TEST_F(DialogTransitionsTest, TimelineSignalsCanEndATransitionEarly) {
    FieldReader fields;
    const auto player = [&](const char* timeline) {
        auto& made = dialog.Add<TimelinePlayer>();
        made.SetAsset(Timeline::Read(JsonValue::Parse(timeline), fields));
        return Handle(&made);
    };
    const auto open =
        player(R"({"length": 1, "tracks": [{"name": "Signal", "calls": [[0.5, "Signal_TransitionFinished"]]}]})");
    const auto hide = player(R"({"length": 0.3, "tracks": []})");
    Add<DialogTransitionTimeline>([&](auto& t) { t.OpenDirector = open, t.HideDirector = hide; });
    EXPECT_EQ(TimeOf(&TransitionManager::Reveal), 50);
    game.Play(1);
    EXPECT_EQ(transitions.CurrentTransitionState(), TransitionState::revealed);
    EXPECT_EQ(TimeOf(&TransitionManager::StackHide), 30);
    EXPECT_EQ(TimeOf(&TransitionManager::Reveal), 0) << "a transition without a timeline must end immediately";
}

} // namespace Brackwen::Client
