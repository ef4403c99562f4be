// Tests gestures in a view of the world, overlays that pass input on, the mouse, and the arrow keys.
#include "client/fixtures/UIFixture.h"
#include "engine/render/Collider.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selectable.h"
#include "screens/ui/input/EventPassThrough.h"
#include "screens/ui/input/FingerInputAnimationDriver.h"
#include "screens/ui/input/QzInputModule.h"

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

Log sGestures;
Log TakeGestures() { return std::exchange(sGestures, {}); }

// Logs the gestures that it receives. `takesTaps` and `takesDrags` determine whether it handles taps and drags.
class Probe : public Component,
              public IFingersTapHandler,
              public IFingersTapAndHoldHandler,
              public IFingersDragHandler {
public:
    bool takesTaps = true, takesDrags = false;
    bool OnFingersTap(const Finger*) override { return LogGesture("tap") && takesTaps; }
    bool OnFingersTapAndHold(const Finger&) override { return LogGesture("hold"); }
    bool OnFingersStartDrag(const Finger&) override { return takesDrags; }
    bool OnFingersDrag(const FingerData& before, const FingerData& now) override {
        const Vec2 movement = now.MedianCenter() - before.MedianCenter();
        return LogGesture("drag " + std::to_string(static_cast<int>(movement.x)));
    }
    bool OnFingersEndDrag(const Finger&) override { return LogGesture("end"); }
    bool OnFingersOffDrag(const Finger&) override { return LogGesture("off"); }

protected:
    bool LogGesture(const std::string& gesture) const {
        sGestures.push_back(Owner().Name + " " + gesture);
        return true;
    }
};
class DoubleProbe final : public Probe, public IFingersDoubleTapHandler {
    bool OnFingersDoubleTap(const Finger&) override { return LogGesture("double"); }
};

struct FingerInputTest : UIFixture {
    FingerInputPanel* panel = nullptr;
    Pointer& finger = stage.Device->Input;
    static constexpr Vec2 cHouse{360, 640}, cTower{560, 640}, cGround{100, 100};

    FingerInputTest() {
        sGestures.clear();
        finger.DragThreshold = 10;
        SceneObject& eye = Add("Eye", stage.Game.Root(), {0, 0, -10});
        auto& camera = eye.Add<Camera>();
        camera._isOrthographic = true, camera._height = 1280; // one unit is one pixel
        SceneObject& cover = Add("Touch", Layer(UILayerId::HUDLayer), {});
        cover.Place.size = {720, 1280};
        cover.Add<Image>();
        panel = &cover.Add<FingerInputPanel>();
        panel->Camera = &camera;
        stage.Frame();
    }
    static SceneObject& Add(const char* name, SceneObject& parent, Vec3 at) {
        const Ref<SceneObject> made = New<SceneObject>();
        made->Name = name;
        made->Place.position = {at.x, at.y}, made->Place.depth = at.z;
        made->SetParent(&parent);
        return *made;
    }
    template<class T = Probe> T& AddBuilding(const char* name, Vec3 at) {
        SceneObject& building = Add(name, stage.Game.Root(), at);
        building.Add<Collider>()._size = {100, 100, 20};
        return building.Add<T>();
    }
    void Tap(Vec2 at, double seconds = 0.05) {
        finger.Press(0, at), stage.Play(seconds);
        finger.Release(0, at), stage.Frame();
    }
};

} // namespace

TEST_F(FingerInputTest, TapsGoToTheNearestObjectThatHandlesThem) {
    AddBuilding("House", {0, 0, 30});
    Probe& fence = AddBuilding("Fence", {0, 0, 0});
    Tap(cHouse);
    EXPECT_THAT(TakeGestures(), ElementsAre("Fence tap"));
    fence.takesTaps = false;
    Tap(cHouse);
    EXPECT_THAT(TakeGestures(), ElementsAre("Fence tap", "House tap"));
    Tap(cHouse, 0.6);
    EXPECT_THAT(TakeGestures(), ElementsAre("Fence hold"));
    finger.Press(0, cHouse), finger.Release(0, cHouse);
    stage.Frame(1), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("Fence tap", "House tap")) << "a slow frame mustn't turn a tap into a hold";
    panel->RaycastFilter = [](const SceneObject& object) { return object.Name == "House"; };
    EXPECT_TRUE(panel->DoTapAt(cHouse));
    EXPECT_THAT(TakeGestures(), ElementsAre("House tap"));
    panel->RaycastFilter = nullptr;
    panel->Camera = {};
    EXPECT_FALSE(panel->DoTapAt(cHouse));
}

TEST_F(FingerInputTest, ATouchThatIsCancelledOrCoveredIsntATap) {
    AddBuilding("House", {0, 0, 0});
    finger.Press(0, cHouse), stage.Frame();
    finger.SetEnabled(false), stage.Frame();
    finger.SetEnabled(true);
    finger.Press(0, cHouse), stage.Frame();
    SceneObject& dialog = Add("Dialog", Layer(UILayerId::LocalPopupLayer5), {});
    dialog.Place.size = {720, 1280};
    dialog.Add<Image>();
    stage.Frame();
    finger.Release(0, cHouse), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre());
}

TEST_F(FingerInputTest, TapsWaitForAPossibleDoubleTap) {
    AddBuilding<DoubleProbe>("Tower", {200, 0, 0});
    Tap(cTower);
    EXPECT_THAT(TakeGestures(), ElementsAre());
    stage.Play(0.25);
    EXPECT_THAT(TakeGestures(), ElementsAre("Tower tap"));
    Tap(cTower), Tap(cTower + Vec2{5, 0});
    stage.Play(0.3);
    EXPECT_THAT(TakeGestures(), ElementsAre("Tower double"));
    Tap(cTower), Tap(cTower + Vec2{30, 0});
    stage.Play(0.3);
    EXPECT_THAT(TakeGestures(), ElementsAre())
        << "two taps in quick succession must be ignored if they are too far apart for a double tap";
}

TEST_F(FingerInputTest, DragsStayWithTheObjectThatAcceptedThem) {
    SceneObject& map = Add("Map", stage.Game.Root(), {});
    map.Add<Probe>().takesDrags = true;
    panel->SetDefaultInputReciever(&map);
    AddBuilding("House", {0, 0, 0});
    finger.Press(0, cHouse), stage.Frame();
    for (const float x : {8, 15, 40}) finger.Move(0, cHouse + Vec2{x, 0});
    stage.Frame(), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("Map drag 40")) << "all movements in a frame must be reported together";
    finger.Press(1, cGround), stage.Frame();
    finger.Move(1, cGround + Vec2{20, 0}), stage.Frame(), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("Map drag 10"));
    finger.Release(1, cGround + Vec2{20, 0}), stage.Frame();
    panel->SetInputEnabled(false);
    finger.Release(0, cHouse), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("Map end")) << "the end of the drag must be reported, but no tap";
    panel->SetInputEnabled(true);
    Tap(cHouse);
    EXPECT_THAT(TakeGestures(), ElementsAre("Map end", "House tap"));
}

TEST_F(FingerInputTest, ASlowDragBeginsWithoutAJump) {
    AddBuilding("House", {0, 0, 0}).takesDrags = true;
    finger.Press(0, cHouse), stage.Play(0.3);
    for (const float x : {34, 38}) finger.Move(0, cHouse + Vec2{x, 0}), stage.Frame();
    stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("House drag 4"));
    finger.Release(0, cHouse), stage.Frame();
    TakeGestures();
    finger.Press(0, cHouse), stage.Frame();
    finger.Move(0, cHouse + Vec2{40, 0}), finger.Release(0, cHouse + Vec2{40, 0}), stage.Frame();
    EXPECT_THAT(TakeGestures(), ElementsAre("House drag 40", "House end")) << "a quick swipe during a slow frame";
}

TEST_F(FingerInputTest, NothingIsHeldThroughADialog) {
    AddBuilding("House", {0, 0, 0});
    finger.Press(0, cHouse), stage.Frame();
    SceneObject& dialog = Add("Dialog", Layer(UILayerId::GlobalPopupLayer), {});
    dialog.Place.size = {720, 1280};
    dialog.Add<Image>();
    stage.Play(0.6);
    EXPECT_THAT(TakeGestures(), ElementsAre());
    finger.Release(0, cHouse), stage.Frame();
    dialog.SetActive(false);
    finger.Press(0, cHouse), stage.Frame();
    finger.ForgetTaps(panel->Owner());
    stage.Play(0.6);
    EXPECT_THAT(TakeGestures(), ElementsAre()) << "the view has begun to show something else";
}

TEST_F(FingerInputTest, OverlaysPassEventsOnToAllowedObjects) {
    AddBuilding("House", {0, 0, 0}), AddBuilding("Tower", {200, 0, 0});
    SceneObject& overlay = Add("Overlay", Layer(UILayerId::FTUELayer), {});
    overlay.Place.size = {720, 1280};
    overlay.Add<Image>();
    stage.Frame();
    PointerEvent click{.position = cHouse};
    Handle<SceneObject> dragged;
    std::vector<Handle<SceneObject>> allowed{stage.Game.Root().Find("Tower")};
    const auto pass = [&] {
        return ExecuteNextEventHandler(click, overlay, allowed, &IPointerClickHandler::OnPointerClick, dragged);
    };
    EXPECT_FALSE(pass());
    click.position = cTower;
    EXPECT_TRUE(pass());
    EXPECT_THAT(TakeGestures(), ElementsAre("Tower tap"));

    SceneObject& touch = panel->Owner();
    allowed = {&touch};
    EXPECT_TRUE(ExecuteNextEventHandler(click, overlay, allowed, &IBeginDragHandler::OnBeginDrag, dragged));
    EXPECT_EQ(dragged.Get(), &touch);
    EXPECT_TRUE(ExecuteNextEventHandler(click, overlay, allowed, &IEndDragHandler::OnEndDrag, dragged));
    EXPECT_FALSE(ExecuteNextEventHandler(click, overlay, allowed, &IDragHandler::OnDrag, dragged));

    ExecuteNextEventHandler(click, overlay, allowed, &IPointerDownHandler::OnPointerDown, dragged);
    touch.SetActive(false);
    ExecuteNextEventHandler(click, overlay, allowed, &IPointerUpHandler::OnPointerUp, dragged);
    touch.SetActive(true), overlay.SetActive(false);
    Tap(cTower);
    EXPECT_THAT(TakeGestures(), ElementsAre("Tower tap")) << "the finger was lifted while the view was hidden";
}

TEST_F(FingerInputTest, TheMouseOnlyPressesAllowedObjects) {
    struct Telemetry final : Object, IUITelemetry {
        void ActivePanelScreenTransition(const std::string&, const std::string&) override {}
        void ButtonTap(const std::string&, const std::string&, const std::vector<std::string>&) override {}
        void TouchCoord(float x, float y) override { last = {x, y}; }
        Vec2 last;
    };
    const auto telemetry = New<Telemetry>();
    container->AddInstance<IUITelemetry>(telemetry);
    auto& module = Layer(UILayerId::HUDLayer).Add<QzInputModule>();
    SceneObject& button = Add("Button", Layer(UILayerId::GlobalPopupLayer), {});
    button.Add<Image>();
    const auto& shown = button.Add<Button>();
    stage.Frame();
    const auto isPressedBy = [&](int32_t number) {
        finger.Press(number, cHouse), stage.Frame();
        const bool isPressed = shown.IsPressed();
        finger.Release(number, cHouse), stage.Frame();
        return isPressed;
    };
    module.AddAllowedObject(panel->Owner());
    EXPECT_FALSE(isPressedBy(Pointer::cMouse));
    EXPECT_EQ(module.GetCurrentFocusedSceneObject(), &button);
    EXPECT_TRUE(isPressedBy(0));
    EXPECT_EQ(telemetry->last, (Vec2{0.5f, 0.5f}));
    module.AddAllowedObject(button);
    EXPECT_TRUE(isPressedBy(Pointer::cMouse));
    module.ClearAllowedObjects();
    EXPECT_TRUE(isPressedBy(Pointer::cMouse));
    finger.Press(0, cHouse), stage.Frame();
    stage.Device->HasFocus = false;
    stage.Frame();
    EXPECT_FALSE(shown.IsPressed());
}

TEST_F(FingerInputTest, ArrowKeysSelectButtons) {
    SceneObject& layer = Layer(UILayerId::GlobalPopupLayer);
    struct Shop final : Object {
        void OnBuy() { ++bought; }
        int bought = 0;
    };
    const auto shop = New<Shop>();
    std::vector<SceneObject*> row;
    for (const float x : {-200.0f, 0.0f, 200.0f}) {
        row.push_back(&Add("Button", layer, {x, 0, 0}));
        row.back()->Add<Image>();
        row.back()->Add<Button>().Clicked.Add({shop.Get(), &Shop::OnBuy});
    }
    stage.Frame();
    finger.Press(Key::Right), stage.Frame();
    EXPECT_EQ(finger.SelectedByKeys(), row[0])
        << "the first press of the right arrow key must select the leftmost button";
    finger.Release(Key::Right), stage.Play(0.2);
    finger.Press(Key::Right), stage.Play(0.4); // the key stays down
    EXPECT_EQ(finger.Selected(), row[1]);
    stage.Play(0.2);
    EXPECT_EQ(finger.Selected(), row[2]) << "holding an arrow key down must select the next button after a while";
    finger.Release(Key::Right), stage.Frame();
    finger.Press(Key::Enter), finger.Release(Key::Enter), stage.Play(1);
    EXPECT_EQ(shop->bought, 1);
    row[1]->Get<Button>()->Interactable = false;
    finger.Press(Key::Left), stage.Frame();
    EXPECT_EQ(finger.Selected(), row[0]) << "the arrow keys must skip disabled buttons";
    Add("Cover", layer, {}).Add<Image>(), layer.Find("Cover")->Place.size = {720, 1280};
    finger.Release(Key::Left), stage.Frame();
    finger.Press(Key::Enter), finger.Release(Key::Enter), stage.Play(1);
    EXPECT_EQ(shop->bought, 1) << "the Enter key mustn't press a covered button";
}

TEST_F(FingerInputTest, AnAnimationFollowsTheFinger) {
    FieldReader fields;
    SceneObject& wheel = Add("Wheel", stage.Game.Root(), {});
    wheel.Add<TimelinePlayer>().SetAsset(Timeline::Read(
        JsonValue::Parse(
            R"({"tracks": [{"name": "W", "fields": [{"field": "place.turn.z", "keys": [[0, 0], [2, 200]]}]}]})"),
        fields));
    const Ref<FingerInputAnimationDriver> driver = New<FingerInputAnimationDriver>();
    driver->Horizontal.DrivenAnimation = wheel.Get<TimelinePlayer>();
    wheel.Add(driver);
    driver->SetFingerInputPanel(*panel);
    EXPECT_EQ(wheel.Place.turn.z, 50);

    const auto dragBy = [&](float pixels, int steps) {
        finger.Press(0, cHouse), stage.Frame();
        finger.Move(0, cHouse + Vec2{20, 0}), stage.Frame(), stage.Frame(); // the first movement only starts the drag
        for (int i = 1; i <= steps; ++i)
            finger.Move(0, cHouse + Vec2{20 + pixels * static_cast<float>(i) / static_cast<float>(steps), 0}),
                stage.Frame();
        stage.Frame();
        finger.Release(0, cHouse + Vec2{20 + pixels, 0}), stage.Frame();
    };
    dragBy(180, 10); // a quarter of the screen's width, and therefore an eighth of the animation
    EXPECT_GE(driver->AnimationTime().x, 0.75f);
    stage.Play(1);
    EXPECT_GT(driver->AnimationTime().x, 0.8f) << "the animation must glide on after the release";
    dragBy(-600, 5);
    EXPECT_LT(driver->AnimationTime().x, 0.2f);
    stage.Play(0.3);
    EXPECT_NEAR(driver->AnimationTime().x, 0.2f, 1e-5f);
    int arrived = 0;
    driver->SpringTo({1, 0}, 0.5f, [&] { ++arrived; });
    Tap(cHouse);
    stage.Play(0.5);
    EXPECT_EQ(driver->AnimationTime().x, 1) << "a tap mustn't interrupt SpringTo()";
    EXPECT_EQ(arrived, 1);
    driver->Horizontal.ScreensToTraverse = -2;
    dragBy(180, 10);
    EXPECT_LT(driver->AnimationTime().x, 0.8f)
        << "a negative ScreensToTraverse must reverse the direction of the animation";
}

} // namespace Brackwen::Client
