#include "engine/ui/Label.h"
#include "engine/ui/Screen.h"
#include "slots/SlotStage.h"
#include "slots/controls/elements/SidebarCollectionOverrideComponent.h"
#include "slots/controls/elements/UIElementHideableStrategy.h"
#include "slots/controls/meters/CurrencyMeterController.h"
#include "slots/controls/meters/ProgressBarController.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

// Starts stages with three objects, which are tagged A, B and C. The only state of a stage runs `init`.
struct ElementsTest : testing::Test {
    std::unique_ptr<SlotStage> Start(const std::string& strategies, const std::string& init) {
        return std::make_unique<SlotStage>(
            R"({"Stages": {"Entry": {"Strategies": )" + strategies + R"(, "States": {"InitState": {"EnterSequence": )" +
                init + "}}}}}",
            [](SlotStage& stage) {
                int32_t x = 0;
                for (const char* name : {"A", "B", "C"}) {
                    const std::string text =
                        Format(R"({{"name": "{0}", "place": {{"position": [{1}, 20], "size": [90, 90]}},
                        "components": [{{"type": "TagComponent", "Tag": "{0}"}}, {{"type": "Image"}}],
                        "children": [{{"name": "Text", "components": [{{"type": "Label"}}]}}]}})",
                               name, x += 100);
                    stage.ReadTemplate(text)->Instantiate(nullptr)->SetParent(
                        stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
                }
            });
    }
    static Vec2 PlaceOf(const SlotStage& stage, const char* name) {
        return stage.View().Owner().Find(name)->Place.position;
    }
};

TEST_F(ElementsTest, ADrawerSlidesWhenItsToggleButtonIsTapped) {
    const auto stage =
        Start(R"({"Drawer": {"Type": "UIElementHideableStrategy", "Tags": {"UIElement": "A", "UIToggleButton": "B"},
        "MetaData": {"StartPosition": "-200,0", "EndPosition": "0,300"}}})",
              R"(["wait Drawer Init"])");
    stage->Player().Play(0.1);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{-200, 0}));
    stage->Player().Tap("Panel/GameRoot/B");
    stage->Play(0.05);
    stage->Player().Tap("Panel/GameRoot/B"); // reverses the drawer halfway
    stage->Play(0.2);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{-200, 0}));
    stage->Player().Tap("Panel/GameRoot/B");
    stage->Play(0.2);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{0, 300}));
    auto& drawer = stage->Get<UIElementHideableStrategy>("Drawer");
    stage->Api.StartRoutine(drawer.Lock());
    stage->Player().Tap("Panel/GameRoot/B");
    stage->Play(0.2);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{0, 300}));
}

TEST_F(ElementsTest, APanelOfControlsIsDraggedOpenAndClosed) {
    const std::string path = "Panel/GameRoot/StrategyNode/P/PopsicleUI/Slider";
    for (const auto& [tag, button] : {std::pair<std::string, std::string>("C", "Panel/GameRoot/C"), {"S", path}}) {
        const auto stage = Start(R"({
            "Bottom": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter"}},
            "Panel": {"Type": "UIElementSliderStrategy", "Tags": {"UIToggleButton": ")" +
                                     tag +
                                     R"("}, "Strategies": {"AttachToAnchor": "Bottom"},
                      "MetaData": {"BundleName": "test", "AssetPath": "Panel", "StartPosition": "0,50", "EndPosition": "0,250"}}})",
                                 R"(["wait Panel Init"])");
        stage->Host->Templates.Add(
            "test/Panel", stage->ReadTemplate(R"({"name": "P", "children": [{"name": "PopsicleUI", "children": [
            {"name": "Slider", "place": {"size": [300, 100]}, "components": [{"type": "Image"}, {"type": "TagComponent", "Tag": "S"}],
             "children": [{"name": "anchor", "children": [{"name": "ui"}]}]}]}]})"));
        std::string events;
        stage->Player().Play(0.2);
        stage->Api.RegisterEvent(CoreEvents::HIDDEN_UI_CONTROLS, [&](const Value&) { events += "hidden "; });
        const auto height = [&] { return stage->Player().Find(path).Place.position.y; };
        const auto drag = [&](float by) {
            stage->Player().Press(path);
            stage->Player().Drag({0, by});
            stage->Player().Release();
            stage->Play(0.3);
        };
        drag(50);
        EXPECT_EQ(height(), 50) << tag;
        drag(90);
        EXPECT_EQ(height(), 250) << tag;
        drag(-90);
        EXPECT_EQ(height(), 50) << tag;
        EXPECT_EQ(events, "hidden ") << tag;
        stage->Player().Tap(button);
        stage->Play(0.3);
        EXPECT_EQ(height(), 250) << tag;
        stage->Api.DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);
        stage->Player().Tap(button);
        drag(-90);
        EXPECT_EQ(height(), 250) << tag;
    }
}

TEST_F(ElementsTest, SidebarsSlideOffScreen) {
    const auto stage =
        Start(R"({"Bars": {"Type": "SidebarCollectionStrategy", "Tags": {"TopBar": "A", "BottomBar": ["B", "C"]},
        "MetaData": {"Magnitude": 1000}}})",
              R"(["wait Bars Init", "wait Bars AddTag A upperRIGHT", "call Bars LockItems C"])");
    stage->Play(0.1);
    const auto send = [&](CoreEvents event, double seconds) {
        stage->Api.DispatchEvent(event);
        stage->Play(seconds);
    };
    send(CoreEvents::HIDE_SIDEBAR, 0.04);
    EXPECT_GT(PlaceOf(*stage, "A").y, 20);
    EXPECT_EQ(PlaceOf(*stage, "B").y, 20); // the bars start to move one after another
    stage->Play(0.4);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{1100, 1020}));
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, -980}));
    EXPECT_EQ(PlaceOf(*stage, "C"), (Vec2{300, 20}));
    send(CoreEvents::SHOW_SIDEBAR, 0.3);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{100, 20}));
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, 20}));
    send(CoreEvents::HIDE_SIDEBAR, 0.02);
    send(CoreEvents::SHOW_SIDEBAR, 0.5); // before B has started to move
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, 20}));

    send(CoreEvents::HIDE_SIDEBAR, 0.4);
    stage->Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Entry", "", "false"}); // keeps the art
    stage->Play(0.5);
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, -980}));
    send(CoreEvents::SHOW_SIDEBAR, 0.3);
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, 20}));

    bool isOverrideCalled = false;
    stage->View().Owner().Find("B")->Add<SidebarCollectionOverrideComponent>().Hide = [&] { isOverrideCalled = true; };
    send(CoreEvents::LEAVE_GAME, 0.4);
    EXPECT_TRUE(isOverrideCalled);
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, 20}));
}

TEST_F(ElementsTest, BarsReturnToTheirPlacesAfterStageChanges) {
    const auto stage =
        Start(R"({"Bars": {"Type": "SidebarCollectionStrategy", "Tags": {"TopBar": "A", "BottomBar": "B"}}})",
              R"(["wait Bars Init"])");
    stage->Play(0.1);
    SceneObject* b = stage->View().Owner().Find("B");
    b->Add<SidebarCollectionOverrideComponent>().Hide = [&] { b->Place.position.y = -320; };
    const auto send = [&](CoreEvents event, double seconds) {
        stage->Api.DispatchEvent(event, Words{"Entry", "", "false"}); // keeps the art
        stage->Play(seconds);
    };
    send(CoreEvents::HIDE_SIDEBAR, 0.5);
    send(CoreEvents::SHOW_SIDEBAR, 0.05);
    send(CoreEvents::CHANGE_STAGE, 0.5); // while the bars are sliding back
    send(CoreEvents::HIDE_SIDEBAR, 0.5);
    send(CoreEvents::CHANGE_STAGE, 0.5);
    send(CoreEvents::SHOW_SIDEBAR, 0.5);
    EXPECT_EQ(PlaceOf(*stage, "A"), (Vec2{100, 20}));
    EXPECT_EQ(PlaceOf(*stage, "B"), (Vec2{200, 20}));
}

TEST_F(ElementsTest, TheRotationHintIsShownOnceUntilThePhoneIsTurned) {
    const struct {
        std::function<void(Screen& screen, SceneObject& hint)> during; // called after the hint's first second
        double seconds;                                                // how long the hint is shown
    } cCases[] = {
        {[](Screen&, SceneObject&) {}, 4},
        {[](Screen& screen, SceneObject&) { screen.Orientation = Engine::ScreenOrientation::Portrait; }, 1},
        {[](Screen&, SceneObject& hint) { hint.GetWorld()->Destroy(hint); }, 1},
    };
    for (const auto& [during, seconds] : cCases) {
        const auto stage = Start(R"({"Turn": {"Type": "DeviceRotationHelpStrategy", "MetaData": {"BundleName": "test",
            "AssetPath": "Hint", "RepeatCount": 2, "AnimationDuration": 1.5, "AnimationRepeatDelay": 0.5}}})",
                                 "[]");
        stage->Player().Play(0.1);
        stage->Host->Templates.Add("test/Hint", stage->ReadTemplate(R"({"name": "Hint"})"));
        stage->Call("Turn Init");
        const Handle<SceneObject> hint = stage->View().Owner().Find("StrategyNode/Hint");
        Screen& screen = Screen::Of(*hint);
        screen.Orientation = Engine::ScreenOrientation::LandscapeLeft;
        double shown = 0;
        for (int32_t i = 0; i < 600; ++i) {
            if (i == 0 || i == 500) stage->Call("Turn Play");
            if (i == 100) during(screen, *hint);
            shown += hint && hint->IsActive() ? 0.01 : 0;
            stage->Play(0.01);
        }
        EXPECT_NEAR(shown, seconds, 0.05);
    }
}

TEST_F(ElementsTest, SequencesAndEventsChangeTexts) {
    const auto stage = Start(R"({"Title": {"Type": "TextStrategy", "Tags": {"TextSceneObject": "A"},
        "MetaData": {"ShowEventsList": ["Open"], "HideEventsList": "Close"}}})",
                             R"(["wait Title Show", "wait Title SetText  Free Spins"])");
    stage->Play(0.1);
    const auto& text = *stage->View().Owner().Find("A/Text");
    EXPECT_EQ(text.Get<Label>()->_text, "Free Spins");
    EXPECT_FALSE(text.IsActive());
    stage->Api.DispatchEvent("Open");
    EXPECT_TRUE(text.IsActive());
    stage->Api.DispatchEvent("Close");
    EXPECT_FALSE(text.IsActive());
}

TEST_F(ElementsTest, AmountsCountUpToTheirTarget) {
    const auto stage = Start("{}", "[]");
    stage->Play(0.1);
    const auto meter = stage
                           ->ReadTemplate(R"({"name": "Meter", "active": false,
        "components": [{"type": "CurrencyMeterController", "currencyRollUp": "Amount:RollUpTextField"}],
        "children": [{"name": "Amount", "components": [{"type": "Label"}, {"type": "RollUpTextField"}]}]})")
                           ->Instantiate(&stage->View().Owner());
    auto& field = *meter->GetBelow<RollUpTextField>();
    const auto text = [&] { return meter->GetBelow<Label>()->_text; };
    meter->SetActive(true);
    stage->Play(2);
    EXPECT_EQ(text(), "1,000");
    field.SetRollUpTarget(Decimal::Parse("2000.5"), false);
    stage->Play(0.9);
    EXPECT_EQ(text(), "1,500");
    stage->Play(0.9);
    EXPECT_EQ(text(), "2,000");
    EXPECT_TRUE(field.IsRollUpTargetComplete());

    auto& claims = stage->Game().Service<CurrencyClaimer>();
    const int32_t claim = claims.AddCurrencyClaim(70);
    field.AddClaim(1000, 30);
    stage->Play(2);
    EXPECT_EQ(text(), "2,000");
    for (int times = 0; times < 2; ++times) claims.ClaimCurrency(claim); // the second call does nothing
    field.RedeemRollup(0);
    stage->Play(2);
    EXPECT_EQ(text(), "2,100");
    field.RedeemRollup(field.AddClaim(-50)); // jumps to the lower value
    stage->Play(0.1);
    EXPECT_EQ(text(), "2,050");
    field.SetRollUpTarget(300, false);
    EXPECT_EQ(text(), "300");
    const int32_t pending = claims.AddCurrencyClaim(70);
    meter->SetActive(false);
    stage->Host->Balance = 5000;
    meter->SetActive(true);
    stage->Play(0.1);
    EXPECT_EQ(text(), "5,000");
    claims.ClaimCurrency(pending);
    stage->Play(2);
    EXPECT_EQ(text(), "5,070");

    auto& label = *meter->GetBelow<Label>();
    bool isDone = false;
    label.StartRoutine(RollUpTo(label, 0, 3000, 2000, stage->world.GameTime.Elapsed() + TimeSpan::FromSeconds(1),
                                [&] { isDone = true; }));
    for (const auto& [seconds, shown] : {std::pair(0.9, "5,070"), std::pair(0.62, "1.0K"), std::pair(1.5, "3.0K")}) {
        EXPECT_FALSE(isDone);
        stage->Play(seconds);
        EXPECT_EQ(text(), shown);
    }
    EXPECT_TRUE(isDone);
}

TEST_F(ElementsTest, ATextFollowsACurve) {
    const auto stage = Start("{}", "[]");
    const auto built = stage
                           ->ReadTemplate(R"({"name": "Arc", "place": {"size": [600, 60]}, "components": [
        {"type": "Label", "_text": "BIG WIN!", "_size": 80, "_color": "#ffd34a"},
        {"type": "CurvedTextCmpt", "VertexCurve": [[0, 0], [0.5, 0.01], [1, 0]]}]})")
                           ->Instantiate(&stage->Api.Owner());
    stage->Player().Play(0.1);
    ASSERT_EQ(built->Children().size(), 7u);
    EXPECT_GT(built->Children()[3]->Place.position.y, built->Children()[0]->Place.position.y + 20);
    EXPECT_GT(built->Children()[0]->Place.turn.z, 5);
    EXPECT_LT(built->Children()[6]->Place.turn.z, -5);
    built->Get<Label>()->_text = "A\n<b>B</b>";
    stage->Player().Play(0.1);
    ASSERT_EQ(built->Children().size(), 2u);
    EXPECT_EQ(built->Children()[1]->Get<Label>()->_text, "B");
    EXPECT_GT(built->Children()[0]->Place.position.y, built->Children()[1]->Place.position.y + 80); // A is above B
}

TEST_F(ElementsTest, ABarIsNeverNarrowerThanItsPicture) {
    const auto stage = Start("{}", "[]");
    stage->Player(); // creates the screen, which pictures need
    const auto built =
        stage
            ->ReadTemplate(R"({"name": "Bar", "components": [{"type": "ProgressBarController"}], "children": [
        {"name": "ProgressBarBG", "place": {"size": [200, 20]}, "components": [{"type": "Image", "_picture": "slots/lock"}]},
        {"name": "ProgressFill", "children": [{"name": "MainFill", "components": [{"type": "Image"}]}]}]})")
            ->Instantiate(&stage->world.Root());
    stage->Player().Play(0.02);
    auto& bar = *built->Get<ProgressBarController>();
    const auto& fill = *built->Find("ProgressFill/MainFill");
    bar.SetMeterWidth(360); // ten times as wide as the picture
    for (const auto& [progress, width] : {std::pair(0.5f, 198.0f), std::pair(1.0f, 361.0f), std::pair(0.06f, 39.6f)}) {
        bar.SetProgressMeter(progress);
        EXPECT_NEAR(fill.Place.size.x, width, 0.1f) << progress;
    }
    bar.SetProgressMeter(0.05f);
    EXPECT_FALSE(fill.Get<Image>()->IsEnabled());
}

} // namespace
} // namespace ZodaDerira2::Testing
