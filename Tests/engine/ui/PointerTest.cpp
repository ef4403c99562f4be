#include "engine/testing/Stage.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Mask.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Selectable.h"

using namespace Qz;
using namespace Qz::Engine;

namespace {

// Logs its pointer events: "+" enter, "-" exit, "v" down, "^" up, "!" click. DragLogger logs "(" at the start of a
// drag, "~" for each move, ")" at the end, and "*" for a drop.
struct PointerLogger : Component,
                       IPointerEnterHandler,
                       IPointerExitHandler,
                       IPointerDownHandler,
                       IPointerUpHandler,
                       IPointerClickHandler {
    static void Describe(DescriptionOf<PointerLogger>& type);
    std::string* log = nullptr;
    std::function<void()> onDown, onClick;
    void Log(const char* what) { *log += Owner().Name + what + " "; }
    void OnPointerEnter(PointerEvent&) override { Log("+"); }
    void OnPointerExit(PointerEvent&) override { Log("-"); }
    void OnPointerDown(PointerEvent&) override {
        Log("v");
        if (onDown) onDown();
    }
    void OnPointerUp(PointerEvent&) override { Log("^"); }
    void OnPointerClick(PointerEvent&) override {
        Log("!");
        if (onClick) onClick();
    }
};
QZ_COMPONENT(PointerLogger, Component)

struct DragLogger : Component, IBeginDragHandler, IDragHandler, IEndDragHandler, IDropHandler {
    static void Describe(DescriptionOf<DragLogger>& type);
    std::string* log = nullptr;
    void Log(const char* what) { *log += Owner().Name + what + " "; }
    void OnBeginDrag(PointerEvent&) override { Log("("); }
    void OnDrag(PointerEvent&) override { Log("~"); }
    void OnEndDrag(PointerEvent&) override { Log(")"); }
    void OnDrop(PointerEvent& event) override { Log(("*" + event.dragged->Name).c_str()); }
};
QZ_COMPONENT(DragLogger, Component)

// Boxes on a canvas of 720 x 1280 units. Each unit is one pixel.
struct Pointers : testing::Test {
    Stage stage;
    Ref<SceneObject> canvas = Make("Canvas", nullptr);
    std::string log;

    Pointers() {
        canvas->Add(New<Canvas>());
        canvas->SetParent(&stage.Game.Root());
        stage.Shown = canvas;
    }
    static Ref<SceneObject> Make(const char* name, SceneObject* parent, Vec2 position = {}, Vec2 size = {100, 100}) {
        Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->Place.position = position;
        made->Place.size = size;
        if (parent) made->Add(New<Image>());
        if (parent) made->SetParent(parent);
        return made;
    }
    template<class T> Ref<T> AddLogger(SceneObject& object) {
        Ref<T> logger = New<T>();
        logger->log = &log;
        object.Add(logger);
        stage.Frame();
        return logger;
    }
    std::string TakeLog() { return std::exchange(log, ""); }
};

} // namespace

TEST_F(Pointers, TapsBubbleFromTheTopmostObjectToAHandler) {
    const auto outer = Make("a", canvas.Get(), {}, {300, 300}), inner = Make("b", outer.Get()),
               leaf = Make("c", inner.Get());
    AddLogger<PointerLogger>(*outer), AddLogger<PointerLogger>(*inner);
    stage.Tap("a/b/c");
    EXPECT_EQ(TakeLog(), "b+ a+ bv b^ b! b- a- ");

    // An object in front of the others receives the tap, unless it lets taps through.
    const auto above = Make("d", canvas.Get(), {}, {50, 50});
    stage.Tap("a/b/c");
    EXPECT_EQ(TakeLog(), "");
    const Ref<CanvasGroup> group = New<CanvasGroup>();
    group->BlocksTaps = false;
    above->Add(group);
    stage.Tap("a/b/c");
    EXPECT_EQ(TakeLog(), "b+ a+ bv b^ b! b- a- ");
}

TEST_F(Pointers, TextsPassTapsToTheButtonBelow) {
    const auto row = Make("row", canvas.Get(), {}, {300, 300}), button = Make("button", row.Get()),
               text = Make("text", nullptr);
    text->Add(New<Label>());
    text->SetParent(row.Get());
    AddLogger<PointerLogger>(*button);
    stage.Tap("row/text");
    EXPECT_EQ(TakeLog(), "button+ buttonv button^ button! button- ");

    const auto card = Make("card", row.Get());
    card->SetParent(row.Get(), 1); // between the button and the text
    stage.Tap("row/text");
    EXPECT_EQ(TakeLog(), "");
    card->SetActive(false);

    AddLogger<PointerLogger>(*text); // now the text itself is a button
    stage.Play(0.5);
    stage.Tap("row/text");
    EXPECT_EQ(TakeLog(), "text+ textv text^ text! text- ");
}

TEST_F(Pointers, PressAndReleaseInOnePollAreReportedInTwoFrames) {
    AddLogger<PointerLogger>(*Make("a", canvas.Get()));
    Pointer& input = stage.Device->Input;
    for (int i = 0; i < 2; ++i) input.Press(0, {360, 640}), input.Release(0, {360, 640});
    stage.Frame();
    EXPECT_EQ(TakeLog(), "a+ av ");
    stage.Frame();
    EXPECT_EQ(TakeLog(), "a^ a! a- a+ av ");
    EXPECT_EQ(input.Fingers()[0].clicks, 2);
    stage.Frame();
    EXPECT_EQ(TakeLog(), "a^ a! a- ");
}

TEST_F(Pointers, DisablingPreventsTheClickButNotTheRelease) {
    const auto a = Make("a", canvas.Get());
    AddLogger<PointerLogger>(*a);
    AddLogger<DragLogger>(*a);
    stage.Press("a");
    stage.Drag({40, 0}, 0.02);
    a->SetActive(false);
    stage.Frame();
    a->SetActive(true); // too late: the release no longer causes a click
    stage.Release();
    EXPECT_EQ(TakeLog(), "a+ av a( a~ a~ a- a+ a^ a*a a) a- ");

    stage.Press("a");
    stage.Drag({40, 0}, 0.02);
    stage.Device->Input.SetEnabled(false);
    stage.Frame();
    EXPECT_EQ(TakeLog(), "a+ av a( a~ a~ a^ a) a- ");
    stage.Release();
    stage.Tap("a");
    stage.Device->Input.SetEnabled(true);
    stage.Frame();
    EXPECT_EQ(TakeLog(), "");
}

TEST_F(Pointers, HandlersMayDestroyThePressedObject) {
    const auto a = Make("a", canvas.Get());
    AddLogger<PointerLogger>(*a)->onDown = [&] { stage.Game.Destroy(*a); };
    stage.Press("a");
    stage.Release();
    EXPECT_EQ(TakeLog(), "a+ av ");
}

TEST_F(Pointers, SecondTapIsIgnoredIfAnotherObjectHasAppeared) {
    const auto below = Make("b", canvas.Get(), {}, {300, 300}), cross = Make("a", canvas.Get());
    AddLogger<PointerLogger>(*below);
    AddLogger<PointerLogger>(*cross)->onClick = [&] { cross->SetActive(false); };
    Pointer& input = stage.Device->Input;
    for (const int32_t finger : {0, Pointer::cMouse}) {
        SCOPED_TRACE(finger);
        const auto tap = [&](Vec2 at) {
            input.Press(finger, at), stage.Play(0.05);
            input.Release(finger, at), stage.Play(0.05);
            const std::string logged = TakeLog();
            return logged.substr(0, logged.find('!') + 1);
        };
        cross->SetActive(true);
        stage.Play(0.6);
        tap({360, 640});
        EXPECT_FALSE(cross->IsActive());
        for (int again = 0; again < 3; ++again)
            EXPECT_EQ(tap({365, 640}), "") << "taps that were meant for the cross must not reach the box below";
        EXPECT_THAT(tap({460, 640}), testing::EndsWith("b!")) << "taps beside the cross must reach the box";
        tap({360, 640});
        EXPECT_THAT(tap({360, 640}), testing::EndsWith("b!"))
            << "the tap must reach the box, because nothing has appeared since the previous tap";

        cross->SetActive(true);
        stage.Play(0.6);
        tap({360, 640});
        stage.Frame(0.5); // the phone hangs, and the player taps again before seeing the box
        EXPECT_EQ(tap({360, 640}), "");

        cross->SetActive(true);
        stage.Play(0.6);
        TakeLog();
        for (int again = 0; again < 8; ++again) // the phone hangs, and the player taps until something happens
            input.Press(finger, {360, 640}), input.Release(finger, {360, 640});
        for (int frame = 0; frame < 10; ++frame) stage.Frame(0.1);
        EXPECT_THAT(TakeLog(), testing::Not(testing::HasSubstr("b!")));

        cross->SetActive(true);
        stage.Play(0.6);
        tap({360, 640});
        for (int frame = 0; frame < 2; ++frame) stage.Frame(0.5); // a slow phone that shows the box for two frames
        EXPECT_THAT(tap({360, 640}), testing::EndsWith("b!"))
            << "the tap must reach the box, because the player has seen it for long enough";
    }
}

TEST_F(Pointers, TapsDuringALongFrameMissWhatHasAppearedInIt) {
    const auto page = Make("a", canvas.Get(), {}, {720, 1280}), row = Make("b", page.Get(), {}, {720, 1280});
    AddLogger<DragLogger>(*page), AddLogger<PointerLogger>(*row);
    Pointer& input = stage.Device->Input;
    const auto hide = [&] { row->SetActive(false); };
    const auto show = [&] { row->SetActive(true); };
    const auto tap = [&](Vec2 at) { input.Press(0, at), input.Release(0, at); };
    const auto hitsDuring = [&](const std::function<void()>& change) {
        stage.Play(0.6);
        TakeLog();
        change();
        tap({100, 100}), tap({100, 200});
        for (const double seconds : {1.0, 0.03, 0.03}) stage.Frame(seconds);
        tap({100, 200}); // the second of two quick taps
        for (int frame = 0; frame < 2; ++frame) stage.Frame();
        return std::ranges::count(TakeLog(), '!');
    };
    hide();
    EXPECT_EQ(hitsDuring(show), 0);
    EXPECT_EQ(hitsDuring([&] { hide(), show(); }), 3) << "the player has seen the row all the time";
    EXPECT_EQ(hitsDuring([&] { input.ForgetTaps(*page); }), 0) << "the page shows something else";
    auto& group = page->Add<CanvasGroup>();
    for (const int32_t frames : {0, 1}) {
        group.Alpha = 0;
        EXPECT_EQ(hitsDuring([&] { group.Alpha = 1, stage.Play(frames * 0.01); }), 0) << "the page has faded in";
    }

    hide();
    stage.Frame();
    show();
    input.Press(0, {100, 100});
    stage.Frame(1);
    input.Move(0, {100, 200});
    stage.Frame();
    EXPECT_THAT(TakeLog(), testing::HasSubstr("a(")) << "the player can drag the page by its new row";
}

TEST_F(Pointers, ADragBeginsBeyondItsThresholdAndEndsInADrop) {
    const auto a = Make("a", canvas.Get()), b = Make("b", canvas.Get(), {200, 0});
    AddLogger<DragLogger>(*a), AddLogger<DragLogger>(*b);
    stage.Press("a");
    stage.Drag({6, 0}, 0.01);
    EXPECT_EQ(TakeLog(), "");
    stage.Drag({200, 0}, 0.01);
    stage.Release();
    EXPECT_EQ(TakeLog(), "a( a~ b*a a) ");
}

TEST_F(Pointers, AFingerMaySlideDuringATap) {
    const auto page = Make("a", canvas.Get(), {}, {720, 1280}), button = Make("b", page.Get());
    AddLogger<DragLogger>(*page), AddLogger<PointerLogger>(*button);
    Pointer& input = stage.Device->Input;
    const auto taps = [&](int32_t finger, float slide, double seconds) {
        const Vec2 from{400, 640}, to = from + Vec2{slide, 0};
        input.Press(finger, from), stage.Play(seconds / 2);
        input.Move(finger, to), stage.Play(seconds / 2);
        input.Release(finger, to), stage.Play(1);
        return TakeLog().find('!') != std::string::npos;
    };
    EXPECT_TRUE(taps(0, 28, 0.4)) << "the finger has slid off the button, but only just";
    EXPECT_FALSE(taps(0, 40, 0.4));
    EXPECT_FALSE(taps(0, 28, 0.06)) << "a quick movement drags immediately";
    EXPECT_FALSE(taps(Pointer::cMouse, 28, 0.4));
}

TEST_F(Pointers, AButtonTakesTapsUpToItsEdge) {
    const auto button = Make("a", canvas.Get(), {}, {400, 100});
    button->Add(New<Button>());
    AddLogger<PointerLogger>(*button);
    for (const int32_t finger : {0, Pointer::cMouse}) {
        stage.Device->Input.Press(finger, {163, 640}), stage.Play(0.1); // the button shrinks
        stage.Device->Input.Release(finger, {163, 640}), stage.Play(1);
        EXPECT_NE(TakeLog().find('!'), std::string::npos) << finger;
    }
    stage.Press("a");
    button->Place.position.y = 200;
    stage.Frame();
    stage.Release();
    EXPECT_EQ(TakeLog().find('!'), std::string::npos) << "another finger has scrolled the button away";
}

TEST_F(Pointers, FingersPressAndReleaseIndependently) {
    AddLogger<PointerLogger>(*Make("a", canvas.Get())), AddLogger<PointerLogger>(*Make("b", canvas.Get(), {200, 0}));
    stage.Press("a", 0);
    stage.Press("b", 1);
    stage.Release(0);
    stage.Release(1);
    EXPECT_EQ(TakeLog(), "a+ av b+ bv a^ a! a- b^ b! b- ");

    stage.Device->Input.TakesSeveralFingers = false;
    stage.Press("a", 0);
    stage.Press("b", 1);
    stage.Release(0);
    stage.Release(1);
    EXPECT_EQ(TakeLog(), "a+ av a^ a! a- ");
}

TEST_F(Pointers, ButtonsCoveredWhilePressedArentClicked) {
    const auto a = Make("a", canvas.Get()), b = Make("b", canvas.Get(), {200, 0}),
               dialog = Make("dialog", canvas.Get(), {}, {720, 1280});
    dialog->SetActive(false);
    AddLogger<PointerLogger>(*a)->onClick = [&] { dialog->SetActive(true); };
    AddLogger<PointerLogger>(*b);
    Pointer& input = stage.Device->Input;
    input.Press(0, {360, 640}), input.Press(1, {560, 640}), stage.Frame();
    input.Release(0, {360, 640}), input.Release(1, {560, 640}), stage.Play(0.1);
    EXPECT_EQ(TakeLog(), "a+ av b+ bv a^ a! a- b- b^ ");
}

TEST_F(Pointers, OnlyAllowedObjectsArePressed) {
    const auto a = Make("a", canvas.Get()), b = Make("b", canvas.Get(), {200, 0});
    AddLogger<PointerLogger>(*a), AddLogger<PointerLogger>(*b);
    stage.Device->Input.IsAllowed = [&](const SceneObject& object, int32_t) { return &object == b.Get(); };
    stage.Tap("a");
    stage.Tap("b");
    EXPECT_EQ(TakeLog(), "a+ a- b+ bv b^ b! b- ");

    AddLogger<DragLogger>(*b);
    const auto button = Make("button", b.Get());
    AddLogger<PointerLogger>(*button); // the button isn't allowed, though its parent is
    stage.Press("b/button");
    stage.Drag({20, 0}, 0.02);
    stage.Release();
    EXPECT_EQ(TakeLog(), "button+ b+ button- b- ");
}

TEST_F(Pointers, MaskedAndTurnedObjectsAreHitWhereTheyAreVisible) {
    const auto window = Make("window", canvas.Get()), far = Make("far", window.Get(), {120, 0});
    const auto turned = Make("turned", canvas.Get(), {0, 300}, {200, 20});
    turned->Place.turn.z = 90;
    stage.Frame();
    const auto at = [&](float x, float y) {
        const SceneObject* hit = stage.Device->Input.FindAt({360 + x, 640 + y});
        return hit ? hit->Name : "";
    };
    EXPECT_EQ(at(120, 0), "far");
    EXPECT_EQ(at(0, 380), "turned");
    EXPECT_EQ(at(80, 300), "");
    window->Add(New<Mask>());
    EXPECT_EQ(at(120, 0), "");
    EXPECT_EQ(at(0, 0), "window");
}

TEST_F(Pointers, AnInnerCanvasWithAHigherOrderTakesTheTap) {
    const auto low = Make("low", canvas.Get()), high = Make("high", canvas.Get());
    const Ref<Canvas> raised = New<Canvas>();
    raised->_overridesSorting = true;
    raised->_sortingOrder = 1;
    low->Add(raised);
    stage.Frame();
    const auto hits = stage.Device->Input.FindAll({360, 640});
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0], low.Get());
    EXPECT_EQ(hits[1], high.Get());
}
