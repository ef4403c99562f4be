#include "engine/ui/Label.h"
#include "slots/SlotStage.h"
#include "slots/screens/DragSlider.h"
#include "slots/screens/SliderDialog.h"

namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cDialog =
    R"({"name": "Paytable", "place": {"anchorMin": [0, 0], "anchorMax": [1, 1], "size": [0, 0]},
    "components": [{"type": "SliderDialog", "slider": "Body/Cards:ScrollView", "leftButton": "Body/Left:BaseButton",
                    "rightButton": "Body/Right:BaseButton", "pageIndicator": "Body/Dots:CardSliderPageIndicator"}],
    "children": [{"name": "Body", "place": {"size": [600, 800]}, "components": [{"type": "Image"}], "children": [
        {"name": "Cards", "place": {"size": [600, 600]}, "components": [
            {"type": "ScrollView", "_content": "Body/Cards/Content", "_vertical": false, "_snaps": true}, {"type": "Mask"},
            {"type": "Image", "_color": "#ddddff"}],
         "children": [{"name": "Content", "place": {"size": [0, 600]},
                       "components": [{"type": "Row"}, {"type": "SizeFitter", "_width": "Preferred"}]}]},
        {"name": "Left", "place": {"position": [-250, -350], "size": [80, 80]},
         "components": [{"type": "Image", "_color": "#aa4444"}, {"type": "BaseButton"}]},
        {"name": "Right", "place": {"position": [250, -350], "size": [80, 80]},
         "components": [{"type": "Image", "_color": "#44aa44"}, {"type": "BaseButton"}]},
        {"name": "Dots", "place": {"position": [0, -350]},
         "components": [{"type": "CardSliderPageIndicator", "inactiveDot": "Body/Dots/Dot", "activeDot": "Body/Dots/Lit"}],
         "children": [{"name": "Dot", "place": {"size": [20, 20]}, "components": [{"type": "Image", "_color": "#888888"}]},
                      {"name": "Lit", "place": {"size": [24, 24]}, "components": [{"type": "Image", "_color": "#ff8800"}]}]},
        {"name": "NP-closeButton", "place": {"position": [270, 370], "size": [60, 60]}, "components": [{"type": "Image"}]}]}]})";

struct DialogTest : testing::Test {
    DialogTest() {
        stage.Player().Play(0.1);
        stage.Host->Templates.Add("test/Paytable", stage.ReadTemplate(cDialog));
        stage.Api.RegisterEvent(CoreEvents::UNLOCK_UI_CONTROLS, [this](const Value&) { ++unlocked; });
    }
    void Show(const char* path) { stage.Api.StartRoutine(ShowDialog(stage.Game(), "test", path, dialog)); }

    SlotStage stage{"{}"};
    Handle<Dialog> dialog;
    int unlocked = 0;
};

TEST_F(DialogTest, OpensAndClosesOnce) {
    int closings = 0;
    Show("Paytable");
    stage.Play(0.1);
    ASSERT_TRUE(dialog);
    dialog->OnClosing = [&] { ++closings; };
    EXPECT_TRUE(dialog->IsOpening());
    dialog->Close();
    stage.Play(0.6);
    EXPECT_TRUE(dialog); // the dialog finishes opening before it closes
    EXPECT_GT(dialog->Body()->Place.scale.x, 0);
    dialog->Close();
    stage.Play(0.6);
    EXPECT_FALSE(dialog);
    EXPECT_EQ(closings, 1);
    EXPECT_EQ(unlocked, 1);

    Show("Unknown");
    stage.Play(0.1);
    EXPECT_FALSE(dialog);
}

// A dialog's animator may play an opening animation. If it has no animation, the dialog must still close.
TEST_F(DialogTest, IsOpeningUntilItsAnimationEnds) {
    stage.Host->Templates.Add("test/Moving", stage.ReadTemplate(R"({"name": "Moving", "components": [{"type": "Dialog"},
        {"type": "Animator", "_controller": "Slots/Tip"}, {"type": "CanvasGroup"}]})"));
    stage.Host->Templates.Add(
        "test/Still",
        stage.ReadTemplate(R"({"name": "Still", "components": [{"type": "Dialog"}, {"type": "Animator"}]})"));
    Show("Moving");
    stage.Play(2.7);
    EXPECT_TRUE(dialog->IsOpening());
    stage.Play(0.4);
    EXPECT_FALSE(dialog->IsOpening());
    Show("Still");
    stage.Play(0.1);
    dialog->Close();
    stage.Play(0.1);
    EXPECT_FALSE(dialog);
}

TEST_F(DialogTest, ABodyThatFitsTheScreenOpensToItsScale) {
    stage.Host->Templates.Add("test/Fitted", stage.ReadTemplate(R"({"name": "Fitted", "place": {"size": [600, 800]},
        "components": [{"type": "Dialog"}], "children": [{"name": "Body", "components": [
            {"type": "Image"}, {"type": "DialogContentFitter", "ContentSize": [1200, 800]}]}]})"));
    Show("Fitted");
    stage.Play(0.1);
    EXPECT_LT(dialog->Body()->Place.scale.x, 0.4f);
    stage.Play(0.6);
    EXPECT_FLOAT_EQ(dialog->Body()->Place.scale.x, 0.5f);
}

TEST_F(DialogTest, ArrowsAndSwipesChangeTheCard) {
    Show("Paytable");
    stage.Play(0.6);
    auto& cards = dynamic_cast<SliderDialog&>(*dialog);
    for (const char* text : {"One", "Two", "Three"})
        cards.AddCard(*stage
                           .ReadTemplate(Format(R"({{"name": "{0}", "place": {{"size": [600, 600]}}, "components": [
            {{"type": "LayoutElement", "_preferred": [600, 600]}}, {{"type": "Label", "_text": "{0}", "_color": "#000000"}}]}})",
                                                text))
                           ->Instantiate(nullptr));
    stage.Play(0.3);
    const std::string body = "Panel/GameRoot/Paytable/Body/";
    EXPECT_FALSE(stage.Player().Find(body + "Left").IsActive());
    stage.Player().Tap(body + "Right");
    stage.Play(1);
    EXPECT_EQ(cards.CardIndex(), 1);
    stage.Player().Press(body + "Cards");
    stage.Player().Drag({-300, 0});
    stage.Player().Release();
    stage.Play(1);
    EXPECT_EQ(cards.CardIndex(), 2);
    EXPECT_FALSE(stage.Player().Find(body + "Right").IsActive());
    EXPECT_NEAR(stage.Player().Find(body + "Cards/Content/Three").WorldPosition().x, 0, 2);

    stage.Player().Tap(body + "NP-closeButton");
    stage.Play(0.6);
    EXPECT_FALSE(dialog);
}

TEST(DragSliderTest, StretchesGlidesAndSpringsBack) {
    SlotStage stage("{}");
    const auto built =
        stage
            .ReadTemplate(R"({"name": "Slider", "place": {"size": [400, 400]}, "components": [{"type": "Image"},
        {"type": "DragSlider", "uiTransform": "Ui", "least": [-500, 0], "verticalEnabled": false}],
        "children": [{"name": "Ui"}]})")
            ->Instantiate(&stage.Api.Owner());
    auto& slider = *built->Get<DragSlider>();
    stage.Player().Press("Panel/Slider");
    stage.Player().Drag({150, 80});
    EXPECT_NEAR(slider.GetUIPos().x, 150 * 0.33f, 1);
    EXPECT_EQ(slider.GetUIPos().y, 0);
    stage.Player().Release();
    stage.Play(2);
    EXPECT_EQ(slider.GetUIPos().x, 0);

    stage.Player().Press("Panel/Slider");
    stage.Player().Drag({-100, 0}, 0.1);
    stage.Player().Release();
    const float atRelease = slider.GetUIPos().x;
    stage.world.GameTime.TimeScale = 0; // the slider doesn't move while the game time is paused
    stage.Play(0.1);
    EXPECT_EQ(slider.GetUIPos().x, atRelease);
    stage.world.GameTime.TimeScale = 1;
    stage.Play(0.1);
    EXPECT_LT(slider.GetUIPos().x, atRelease - 20);
    slider.SetSlideable(false);
    const float held = slider.GetUIPos().x;
    stage.Play(0.1);
    EXPECT_EQ(slider.GetUIPos().x, held);
}

} // namespace
} // namespace ZodaDerira2::Testing
