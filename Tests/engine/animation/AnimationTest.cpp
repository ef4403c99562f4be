#include "engine/TestWorld.h"
#include "engine/animation/AnimationFiles.h"
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/templates/Pieces.h"
#include "engine/templates/Templates.h"

namespace Qz::Engine::Testing {
namespace {

class AnimationTest : public testing::Test, protected TestWorld {
protected:
    AnimationTest() { RegisterTestComponents(); }

    // Creates an object with a Lamp and the component that is given as JSON. Its child "Bulb" has another Lamp.
    Ref<SceneObject> Make(const std::string& component) {
        folder.Write("Hall.json", R"({"name": "Hall", "components": [{"type": "Lamp"}, )" + component +
                                      R"(], "children": [{"name": "Bulb", "components": [{"type": "Lamp"}]}]})");
        return templates.Get("Hall").Instantiate(&world.Root());
    }

    TestFolder folder;
    Templates templates{folder.path};
    AnimationFiles animations{folder.path, templates.Fields};
};

class TimelineTest : public AnimationTest {
protected:
    TimelineTest() {
        folder.Write("Intro.json", R"({"length": 0.2, "tracks": [
            {"name": "Rise", "fields": [
                {"target": "Bulb", "field": "place.position.y", "keys": [[0, 0], [0.1, 50], [0.2, 60, "BounceOut"]]},
                {"target": "Bulb:Lamp", "field": "_color", "keys": [[0, "#000000"], [0.2, "#ffffff"]]},
                {"target": "Bulb", "field": "active", "keys": [[0, true], [0.15, false]]},
                {"target": "Bulb:Lamp", "field": "_text", "keys": [[0, "low"], [0.1, "high"]]}]},
            {"name": "gifts", "isGroup": true, "tracks": [
                {"name": "Gift", "target": "Bulb", "calls": [[0.05, "Switch", [true, 5]]]}]},
            {"name": "Signals", "calls": [[0, "Blink"], [0.1, "Switch", [false, 1]], [0.2, "Blink"]]}]})");
        hall = Make(R"({"type": "TimelinePlayer", "_timeline": "Intro"})");
        player = hall->Get<TimelinePlayer>();
        player->Stopped.Add(
            {hall->Get<Lamp>(), [](Lamp& self, const Ref<TimelinePlayer>&) { self.log += "stopped "; }});
    }
    std::string TakeLog(const char* path = nullptr) {
        return std::exchange((path ? hall->Find(path) : hall.Get())->Get<Lamp>()->log, {});
    }

    Ref<SceneObject> hall;
    TimelinePlayer* player = nullptr;
};

TEST_F(TimelineTest, AnimatesFieldsAndCallsMethods) {
    SceneObject& bulb = *hall->Find("Bulb");
    const Lamp& lamp = *bulb.Get<Lamp>();
    player->Play();
    Play(0.05);
    EXPECT_NEAR(bulb.Place.position.y, 25, 0.01f);
    EXPECT_NEAR(lamp._color.g, 0.25f, 0.01f);
    EXPECT_EQ(lamp._text, "low");
    EXPECT_GT(lamp.changes, 0);
    EXPECT_EQ(TakeLog(), "blink ");
    EXPECT_EQ(TakeLog("Bulb"), "on5 ");
    Play(0.11);
    EXPECT_FALSE(bulb.IsActive());
    EXPECT_EQ(lamp._text, "high");
    Play(0.04);
    EXPECT_EQ(bulb.Place.position.y, 60);
    EXPECT_EQ(TakeLog(), "off1 blink stopped ");
    EXPECT_FALSE(player->IsPlaying());
}

TEST_F(TimelineTest, LoopsOrHoldsAtItsEnd) {
    player->Wrap = TimelineWrap::Loop;
    player->Play();
    Play(0.45);
    EXPECT_NEAR(player->Time(), 0.05f, 0.001f);
    EXPECT_EQ(TakeLog(), "blink off1 blink blink off1 blink blink ");
    player->Stop();
    player->Wrap = TimelineWrap::Hold;
    player->Speed = 4;
    player->Play();
    Play(0.1);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_EQ(player->Time(), player->Duration());
    hall->SetActive(false);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(TakeLog(), "stopped blink off1 blink stopped ");
}

TEST_F(TimelineTest, SetTimeSkipsEarlierCalls) {
    player->Play();
    player->SetTime(player->Duration());
    player->Evaluate();
    EXPECT_EQ(hall->Find("Bulb")->Place.position.y, 60);
    EXPECT_EQ(TakeLog(), "");
    Frame();
    EXPECT_EQ(TakeLog(), "blink stopped ");
}

TEST_F(TimelineTest, BindingsAndMutesTakeEffectAtTheNextPlay) {
    SceneObject& other = Add("Other");
    Lamp& lamp = other.Add<Lamp>();
    player->Bind("Gift", &lamp); // binds the track to the lamp's object
    player->Bind("Rise", nullptr);
    player->Play();
    player->Asset()->Tracks[1].isMuted = true;
    Play(0.2);
    EXPECT_EQ(lamp.log, "on5 ");
    EXPECT_EQ(hall->Find("Bulb")->Place.position.y, 0);
    player->Play();
    Play(0.2);
    EXPECT_EQ(lamp.log, "on5 ");
    EXPECT_EQ(player->Asset()->OutputTracks()[1]->name, "Gift");
}

TEST_F(TimelineTest, TracksMayStopTheirTimeline) {
    player->Stopped.Add({player, [](TimelinePlayer& self, const Ref<TimelinePlayer>&) { self.SetAsset(nullptr); }});
    const char* const endings[] = {
        R"({"length": 0.1, "tracks": [{"calls": [[0.02, "Stop"], [0.02, "Blink"]]}, {"calls": [[0.02, "Blink"]]}]})",
        R"({"tracks": [{"fields": [{"field": "active", "keys": [[0, true], [0.02, false]]}],
                        "calls": [[0, "Blink"], [0.02, "Blink"]]}]})"};
    for (const char* ending : endings) {
        player->Play(Timeline::Read(JsonValue::Parse(ending), templates.Fields));
        Play(0.2);
        EXPECT_EQ(player->Asset(), nullptr);
    }
    EXPECT_EQ(TakeLog(), "stopped blink stopped ");
}

TEST_F(AnimationTest, ParametersChangeTheAnimatorsState) {
    folder.Write("Idle.json", R"({"isLooping": true, "length": 0.1, "calls": [[0, "Blink"]]})");
    folder.Write("Glow.json", R"({"fields": [{"target": ":Lamp", "field": "_watts", "keys": [[0, 0], [0.1, 100]]}]})");
    folder.Write("Cell.json", R"({
        "parameters": {"Highlight_On": "Trigger", "IsOn": "Bool", "Power": "Float", "Count": "Int"},
        "states": {"Idle": {"clip": "Idle"}, "Glow": {"clip": "Glow", "speed": 2, "next": "Idle"}, "On": {}},
        "transitions": [{"to": "Glow", "when": ["Highlight_On"]}, {"to": "On", "when": ["IsOn", "Power > 0.5"]},
                        {"from": "On", "to": "Idle", "when": ["!IsOn"]}]})");
    const Ref<SceneObject> hall = Make(R"({"type": "Animator", "_controller": "Cell"})");
    Animator& animator = *hall->Get<Animator>();
    Lamp& lamp = *hall->Get<Lamp>();
    Play(0.25);
    EXPECT_EQ(animator.State(), "Idle");
    EXPECT_EQ(lamp.log, "blink blink blink ");

    animator.SetTrigger("Highlight_On");
    Play(0.02);
    EXPECT_EQ(animator.State(), "Glow");
    EXPECT_EQ(lamp._watts, 40);
    animator.SetTrigger("Highlight_On"); // starts the clip again
    Frame();
    EXPECT_EQ(lamp._watts, 20);
    Play(0.05);
    EXPECT_EQ(animator.State(), "Idle");
    EXPECT_EQ(lamp._watts, 100);

    animator.SetBool("IsOn", true);
    Frame();
    EXPECT_EQ(animator.State(), "Idle");
    animator.SetFloat("Power", 0.6f);
    animator.SetFloat("Missing", 1);
    Frame();
    EXPECT_EQ(animator.State(), "On");
    animator.SetInteger("Count", INT32_MAX);
    EXPECT_EQ(animator.GetInteger("Count"), INT32_MAX);
    hall->SetActive(false);
    animator.SetBool("IsOn", false);
    hall->SetActive(true);
    EXPECT_EQ(animator.State(), "Idle");
}

TEST_F(AnimationTest, CrossFadesStartFromTheShownValues) {
    folder.Write("Dark.json", R"({"length": 1, "fields": [
        {"target": ":Lamp", "field": "_watts", "keys": [[0, 0]]},
        {"target": ":Lamp", "field": "_text", "keys": [[0, "dark"]]}]})");
    folder.Write("Glow.json", R"({"length": 0.4, "isLooping": true, "fields": [
        {"target": ":Lamp", "field": "_watts", "keys": [[0, 100]]},
        {"target": ":Lamp", "field": "_text", "keys": [[0, "glow"]]}]})");
    folder.Write("Cell.json", R"({"states": {"Dark": {"clip": "Dark"}, "Glow": {"clip": "Glow"}, "Off": {}}})");
    const Ref<SceneObject> hall = Make(R"({"type": "Animator", "_controller": "Cell"})");
    Animator& animator = *hall->Get<Animator>();
    const Lamp& lamp = *hall->Get<Lamp>();
    EXPECT_TRUE(animator.HasState("Glow") && !animator.HasState("Gleam"));
    Play(0.25);
    EXPECT_NEAR(animator.Progress(), 0.25f, 0.001f);

    animator.CrossFade("Glow", 0.5f);
    Play(0.1);
    EXPECT_NEAR(lamp._watts, 50, 1);
    EXPECT_EQ(lamp._text, "glow"); // strings can't be blended, so they change at the start of the fade
    Play(0.1);
    EXPECT_EQ(lamp._watts, 100);
    Play(0.25); // the looping clip has restarted
    EXPECT_EQ(lamp._watts, 100);
    EXPECT_NEAR(animator.Progress(), 0.125f, 0.001f);
    animator.Play("Off");
    EXPECT_EQ(animator.Progress(), 1);
}

TEST_F(AnimationTest, ErrorsNameTheFileAndThePlaceInIt) {
    const auto message = [&](const char* text, const auto& read) -> std::string {
        folder.Write("Bad.json", text);
        try {
            read();
        } catch (const FormatException& e) {
            return e.Message();
        }
        return "";
    };
    const auto timeline = [&] { animations.Get<Timeline>("Bad"); };
    EXPECT_EQ(message(R"({"tracks": [{"name": "A", "fields": [{"field": "place.x", "keys": [[0, 1]]}]}]})", timeline),
              "Bad.json: /A/place.x: Qz.Engine.Placement has no field x.");
    EXPECT_EQ(message(R"({"tracks": [{"name": "A", "fields": [
                          {"target": ":Lamp", "field": "_color", "keys": [[0, "#ffffff"], [1, "red"]]}]}]})",
                      timeline),
              "Bad.json: /A/_color[1]: A colour is written #rrggbb or #rrggbbaa, not red.");
    EXPECT_EQ(message(R"({"tracks": [{"name": "A", "fields": [
                          {"target": ":Lamp", "field": "_next", "keys": [[0, "Bulb"]]}]}]})",
                      timeline),
              "Bad.json: /A/_next[0]: \"Bulb\" isn't a Qz.Engine.Testing.Lamp.");
    EXPECT_EQ(message(R"({"states": {"A": {"next": "B"}}})", [&] { animations.Get<AnimatorController>("Bad"); }),
              "Bad.json: states.A: There is no state B.");
    EXPECT_EQ(message(R"({"parameters": {"Level": "Int"}, "states": {"A": {}},
                          "transitions": [{"to": "A", "when": ["Level >= 3"]}]})",
                      [&] { animations.Get<AnimatorController>("Bad"); }),
              "Bad.json: transitions: \"Level >= 3\" isn't a name, one of < > = and a number.");
}

} // namespace
} // namespace Qz::Engine::Testing
