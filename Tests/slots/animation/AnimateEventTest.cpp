#include "engine/scene/MethodCall.h"
#include "engine/ui/Image.h"
#include "slots/animation/AnimationSendsEvent.h"
#include "slots/animation/Choreography.h"
#include "slots/reels/ReelMachine.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Testing {
namespace {

// A slot machine with reels. The tests add objects that react to the machine's events.
struct AnimateEventTest : testing::Test {
    AnimateEventTest() { stage.Play(0.5); }

    SceneObject& AddArt(const std::string& json, SceneObject* parent = nullptr) {
        const Ref<SceneObject> model = stage.ReadTemplate(json);
        return *Build(stage.Game(), *model, {.parent = parent});
    }
    void Dispatch(EventName event, const Value& data = {}) { stage.Game().Events->DispatchEvent(event, data); }
    static float Height(SceneObject& art, const char* name) { return art.Find(name)->Place.position.y; }

    ReelMachine stage;
};

TEST_F(AnimateEventTest, ArtReactsOnlyToEventsOfItsReelOrSymbol) {
    SceneObject& art = AddArt(R"({"name": "Art", "children": [{"name": "Lamp", "active": false}], "components": [
        {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_REEL_STOPPED", "currentReel": 1,
         "SceneObjects": [{"go": "Lamp", "goOptions": "DURATION", "goDuration": 0.5}]}]})");
    SceneObject* cell = stage.Reels().SlotReelStrategies[2]->GetSlotSymbol(1)->SlotSymbolObject.Get();
    SceneObject& onSymbol = AddArt(R"({"name": "Glow", "children": [{"name": "Lamp", "active": false}], "components": [
        {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_SYMBOL_PAYLINE_ACTIVE", "SceneObjects": [{"go": "Lamp"}]},
        {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_END_WIN_CELEBRATION", "winEventLevel": "HUGE",
         "SceneObjects": [{"go": "Lamp", "goOptions": "OFF"}]}]})",
                                   cell);
    const auto isLit = [](SceneObject& lit) { return lit.Find("Lamp")->IsActiveSelf(); };

    Dispatch(ArtEvent::REEL_STOPPED, 2);
    EXPECT_FALSE(isLit(art));
    Dispatch(ArtEvent::REEL_STOPPED, RefTo(stage.Reels().SlotReelStrategies[1].Get()));
    EXPECT_TRUE(isLit(art));
    stage.Play(0.6);
    EXPECT_FALSE(isLit(art));

    Dispatch(ArtEvent::SYMBOL_PAYLINE_ACTIVE, std::vector<int32_t>{2, 0});
    EXPECT_FALSE(isLit(onSymbol));
    Dispatch(ArtEvent::SYMBOL_PAYLINE_ACTIVE, std::vector<int32_t>{2, 1});
    EXPECT_TRUE(isLit(onSymbol));
    Dispatch(ArtEvent::END_WIN_CELEBRATION, std::string("SMALL"));
    EXPECT_TRUE(isLit(onSymbol));
    Dispatch(ArtEvent::END_WIN_CELEBRATION, std::string("HUGE"));
    EXPECT_FALSE(isLit(onSymbol));
}

TEST_F(AnimateEventTest, AnEventMovesObjectsInTurnAndChangesAValue) {
    SceneObject& art = AddArt(R"({"name": "Art", "children": [
            {"name": "A", "components": [{"type": "Image"}]}, {"name": "B"}], "components": [
        {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_CUSTOM", "customEventName": "Up", "StaggerDelay": 0.5,
         "usingDevUtils": true, "WritableModelConditon": "Lives", "writableModelConditionType": "BETWEEN",
         "writableModelConditionInt": 1, "writableModelConditionInt2": 2,
         "WritableModelSave": "Lives", "writableModelSaveInt": -1, "EventName": "Gone", "SceneObjects": [
            {"go": "A", "sprite": "A:Image", "ColorTo": "#ff0000", "foldoutTransform": true, "transformData":
             {"shouldTransformPos": true, "tPosition": [0, 100, 0], "TransformToTimeOrSpeed": {"time": 1}}},
            {"go": "B", "foldoutTransform": true, "transformData": {"shouldTransformPos": true,
             "tPosition": [0, 100, 0], "TransformToTimeOrSpeed": {"timeSelected": false, "speed": 200}}}]}]})");
    int goneEvents = 0;
    stage.Api.RegisterEvent("Gone", [&](const Value&) { ++goneEvents; });
    stage.Game().Values.Set("Lives", 1);
    Dispatch("Up");
    EXPECT_EQ(art.Find("A")->Get<Image>()->_color, Color::FromHex("#ff0000"));
    stage.Play(0.5);
    EXPECT_NEAR(Height(art, "A"), 50, 2);
    EXPECT_NEAR(Height(art, "B"), 0, 4);
    stage.Play(0.6);
    EXPECT_FLOAT_EQ(Height(art, "A"), 100);
    EXPECT_FLOAT_EQ(Height(art, "B"), 100);
    EXPECT_EQ(stage.Game().Values.Get<int32_t>("Lives"), 0);
    Dispatch("Up"); // ignored, because no lives are left
    EXPECT_EQ(goneEvents, 1);
}

TEST_F(AnimateEventTest, DelayedMovesStartFromTheCurrentPosition) {
    SceneObject& art = AddArt(R"({"name": "Art", "children": [{"name": "A"}], "components": [
        {"type": "DA2AnimateEvent", "currentEvent": "ArtEvent_CUSTOM", "customEventName": "Out", "SceneObjects": [
            {"go": "A", "foldoutTransform": true, "transformData": {"shouldTransformPos": true, "tPosition": [0, 100, 0],
             "shouldTransformScale": true, "tScale": [1, 1, 0], "TransformToTimeOrSpeed": {"time": 0.4}}},
            {"go": "A", "foldoutTransform": true, "transformData": {"shouldTransformPos": true, "TransformToWaitTime": 0.4,
             "shouldTransformScale": true, "tScale": [-1, -1, 0], "TransformToTimeOrSpeed": {"time": 0.4}}}]}]})");
    Dispatch("Out");
    stage.Play(0.6);
    EXPECT_NEAR(Height(art, "A"), 50, 5);
    stage.Play(0.3);
    EXPECT_NEAR(Height(art, "A"), 0, 0.01);
    EXPECT_NEAR(art.Find("A")->Place.scale.x, 1, 0.01);
}

// At its end, a clip calls AnimationComplete, so that code can wait for the animation with a callback.
TEST_F(AnimateEventTest, ClipsSendEventsAndCallBackAtTheirEnd) {
    SceneObject& art = AddArt(R"({"name": "Door", "components": [{"type": "AnimationSendsEvent",
        "_onAnimationEvents": ["Creak", "Open"], "_eventData": ["loud"]}]})");
    std::string events;
    for (const char* event : {"Creak", "Open"})
        stage.Api.RegisterEvent(
            event, [&events, event](const Value& data) { events += event + data.As<std::string>() + " "; });
    auto& door = *art.Get<AnimationSendsEvent>();
    door.TriggerCodeAnimationEvents();
    door.TriggerCodeAnimationEvent(0);
    door.TriggerCodeAnimationEvent(2); // there is no third event
    CallMethod(art, "DispatchEvent", {true, std::string("Open"), std::string("wide")});
    EXPECT_EQ(events, "Creakloud Open Creakloud Openwide ");
    int ends = 0;
    door.OnAnimationComplete.emplace_back([&] { ++ends; });
    door.AnimationComplete();
    door.AnimationComplete();
    EXPECT_EQ(ends, 1);
}

} // namespace
} // namespace ZodaDerira2::Testing
