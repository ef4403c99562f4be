#include "runtime/tasks/UnseenFailures.h"
#include "runtime/types/Types.h"
#include "slots/FaultLog.h"
#include "slots/SlotStage.h"
#include "slots/game/StoredValues.h"
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/StrategyController.h"

namespace ZodaDerira2 {

namespace Strategies {

// Logs its creation and finalization, the calls from the machine's configuration, and the start of each reel.
class ProbeStrategy final : public AViewStrategy {
public:
    static void Describe(DescriptionOf<ProbeStrategy>& type);
    static std::string TakeLog() { return std::exchange(sLog, {}); }

    void Created() override {
        Note("created with " + std::to_string(Others.size()));
        On(ArtEvent::REEL_STARTED, &ProbeStrategy::Handle_REEL_STARTED);
    }
    void FinalizeStrategy() override { Note("finalized"); }

    std::string Mood;
    Vec3 Where;
    Color Tint;
    std::vector<int32_t> Rows;
    Dictionary<std::string, float> Speeds;
    Handle<SceneObject> Lamp;
    std::vector<Handle<SceneObject>> Lamps;
    std::vector<Handle<ProbeStrategy>> Others;

private:
    void Note(const std::string& what) { sLog += Owner().Name + " " + what + "; "; }
    void Say(const Words& words) { Note(Join(words, "+")); }
    Routine Count(Words words) {
        for (int32_t left = Word(words, 0, 1); left > 0; --left) co_await NextFrame();
        Note("counted " + Word(words, 0));
    }
    void Fail() { throw InvalidOperationException("as the test wants"); }
    void Handle_REEL_STARTED(const Value& reel) { Note("hears reel " + reel.ToString()); }

    static inline std::string sLog;
};

QZ_STRATEGY(ProbeStrategy, AViewStrategy, (Mood, Where, Tint, Rows, Speeds, Lamp, Lamps, Others), (Say, Count, Fail))

} // namespace Strategies

namespace Testing {
namespace {

using Strategies::ProbeStrategy;

struct GameTest : testing::Test {
    GameTest() {
        Types::Register({&TypeOf<ProbeStrategy>()});
        ProbeStrategy::TakeLog();
    }
};

TEST_F(GameTest, RunsTheStagesAndSequencesOfItsConfiguration) {
    SlotStage stage(R"({"Stages": {
        "Entry": {
            "Strategies": {"A": {"Type": "ProbeStrategy", "Strategies": {"Others": ["A", "B"]}},
                           "B": {"Type": "ProbeStrategy"}, "C": {"Type": "Unknown"}},
            "MetaData": {"EntryState": "Idle"},
            "States": {
                "Idle": {"EnterSequence": ["wait A Count 3", "call B Count 5", "A Say now then", "wait A InitializationComplete"],
                         "LeaveSequence": ["call A Say bye"], "Transition": {"OnSpin": "Spin"}},
                "Spin": {"EnterSequence": ["call B Say spins", "wait B SendStageTransition Bonus"]}}},
        "Bonus": {"InheritStages": ["Entry"],
                  "States": {"InitState": {"EnterSequence": ["call A Say bonus"]}}}}})");
    stage.Play(0.5);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A created with 2; B created with 0; A finalized; B finalized; "
                                        "A counted 3; A now+then; B counted 5; ");
    EXPECT_EQ(stage.Game().CurrentState, "Idle");

    stage.Api.DispatchEvent(ArtEvent::REEL_STARTED, 2);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A hears reel 2; B hears reel 2; ");

    stage.Api.DispatchEvent("CHANGE_STATE", std::string("OnTea"));
    stage.Api.DispatchEvent("CHANGE_STATE", std::string("OnSpin"));
    stage.Play(0.2);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A bye; B spins; A created with 2; B created with 0; A finalized; B finalized; "
                                        "A bonus; ");

    stage.Game().CurrencyWon.Invoke(70);
    EXPECT_EQ(stage.Host->Claimed, 70);
    stage.Api.DestroyGame();
    stage.Play(0.1);
    stage.Api.DispatchEvent(ArtEvent::REEL_STARTED, 2);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "");
}

TEST_F(GameTest, EventsKeepTheirNumbers) {
    EXPECT_EQ(static_cast<int32_t>(CoreEvents::CHANGE_STATE), 25);
    EXPECT_EQ(static_cast<int32_t>(CoreEvents::RESPONSE_BEGIN_DESERIALIZE), 87);
    EXPECT_EQ(NameOf(CoreEvents::RESPONSE_BEGIN_DESERIALIZE), "RESPONSE_BEGIN_DESERIALIZE");
    EXPECT_EQ(NameOf(ArtEvent::SYMBOL_DISPLAYED), "ArtEvent_SYMBOL_DISPLAYED");
}

TEST_F(GameTest, StoredValuesKeepTheirTextFormat) {
    SlotStage stage("{}");
    Preferences& stored = *stage.Game().Stored;
    EXPECT_EQ(GetLong(stored, "LastBet", -1), -1);
    SetLong(stored, "LastBet", int64_t{1} << 40);
    EXPECT_EQ(GetLong(stored, "LastBet"), int64_t{1} << 40);
    EXPECT_EQ(stored.GetText("LastBet"), "1099511627776");
    SetBool(stored, "Seen", true);
    EXPECT_EQ(stored.GetText("Seen"), "True");
    EXPECT_TRUE(GetBool(stored, "Seen", false));
    EXPECT_TRUE(GetBool(stored, "Unknown", true));
}

TEST_F(GameTest, StrategiesGetTheirMetaDataAndObjectsByTag) {
    SlotStage stage(R"({"Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {"A": {"Type": "ProbeStrategy",
        "MetaData": {"Mood": 5, "Where": "1.5,-2", "Tint": "255,0,0", "Rows": ["3", 4], "Speeds": {"slow": 0.5},
                     "Lamp": {}, "Others": "A", "Unknown": 1},
        "Tags": {"lamp": ["Left", "Right"], "Lamps": ["Right", "Late", "Left"]}}}}}})");
    stage.Play(0.1);
    const auto& probe = stage.Get<ProbeStrategy>("A");
    EXPECT_EQ(probe.Mood, "5");
    EXPECT_EQ(probe.Where, (Vec3{1.5f, -2, 0}));
    EXPECT_EQ(probe.Tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(probe.Rows, (std::vector{3, 4}));
    EXPECT_EQ(probe.Speeds.At("slow"), 0.5f);
    EXPECT_FALSE(probe.Lamp);

    const auto art = New<SceneObject>();
    for (const char* tag : {"Left", "Late", "Right"}) {
        const auto lamp = New<SceneObject>();
        lamp->Name = tag;
        lamp->Add<TagComponent>().Tag = tag;
        lamp->SetActive(false);
        lamp->SetParent(art.Get());
    }
    const auto built = Build(stage.Game(), *art);
    EXPECT_EQ(stage.Game().Tags.Get("Late"), built->Find("Late"));
    EXPECT_EQ(probe.Lamp->Name, "Right");
    ASSERT_EQ(probe.Lamps.size(), 3u);
    EXPECT_EQ(probe.Lamps[1]->Name, "Late");
}

TEST_F(GameTest, AFailingLineEndsOnlyItsSequence) {
    std::string failures;
    SetUnseenFailureHandler([&](const std::exception_ptr& failure) { failures += MessageOf(failure); });
    SlotStage stage(R"({"Stages": {"Entry": {"Strategies": {"A": {"Type": "ProbeStrategy"}}, "States": {
        "InitState": {"EnterSequence": ["A Unknown", "Nobody Say x", "wait A", "group A Say never", "A Fail", "A Say x"],
                      "Transition": {"Go": "Next"}},
        "Next": {"EnterSequence": ["continue A Count 50", "A Say next"]}}}}})");
    stage.Play(0.1);
    stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("Go"));
    stage.Play(0.1);
    SetUnseenFailureHandler({});
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A created with 0; A finalized; A next; ");
    EXPECT_EQ(failures, "as the test wants");
    EXPECT_EQ(stage.Game().CurrentState, "Next");
}

TEST_F(GameTest, ACurtainCoversTheStartIfTheHostHasNoCover) {
    const char* const machine = R"({"Stages": {"Entry": {"Strategies": {"A": {"Type": "ProbeStrategy"}}, "States": {
        "InitState": {"EnterSequence": ["wait A InitializationComplete"]}}}}})";
    SlotStage stage(machine, [](SlotStage& prepared) { prepared.Host->HasNoCover = true; });
    const auto curtain = [&] { return stage.Api.Owner().Find("Curtain"); };
    stage.Play(0.3);
    ASSERT_TRUE(curtain());
    EXPECT_TRUE(stage.Api.Owner().Find("GameRoot"));
    stage.Play(1.2);
    EXPECT_FALSE(curtain());

    SlotStage closed(machine, [](SlotStage& prepared) { prepared.Host->HasNoCover = true; });
    closed.Play(0.1);
    closed.Api.DestroyGame();
    closed.Play(0.5);
    EXPECT_TRUE(closed.Api.Owner().Children().empty());
}

TEST_F(GameTest, TheTopHudIsCreatedOnlyIfTheHostWantsIt) {
    for (const bool isWanted : {true, false}) {
        SlotStage stage("{}", [&](SlotStage& prepared) {
            prepared.Host->WantsDebugHUD = isWanted;
            prepared.ReadTemplate(R"({"name": "Meters"})");
            prepared.Host->Templates["_common/zodaderira2/Prefabs/GameRoot"] = prepared.ReadTemplate(
                R"({"components": [{"type": "GameViewController", "topHudTemplate": "Test/1"}]})");
        });
        stage.Play(0.1);
        EXPECT_EQ(stage.View().Owner().Find("Meters") != nullptr, isWanted);
    }
}

TEST_F(GameTest, AStageChangeWaitsForTheTransition) {
    SlotStage stage(R"({
        "Stages": {"Entry": {"States": {"InitState": {}}}, "Bonus": {
            "Strategies": {"A": {"Type": "ProbeStrategy"}}, "States": {"InitState": {"EnterSequence": ["A Say bonus"]}}}},
        "Transitions": {"Curtain": {"Strategies": {"T": {"Type": "BaseTransitionViewStrategy"}}, "States": {
            "InitState": {"EnterSequence": ["wait T Wait 0.3", "wait T TransitionEnterComplete", "wait T WaitForAssetLoad",
                                            "wait T TransitionLeaveComplete"]}}}}})");
    stage.Play(0.1);
    bool isTransitionUnloaded = false;
    stage.Api.RegisterEvent(CoreEvents::UNLOAD_TRANSITION_ASSETS_COMPLETE,
                            [&](const Value&) { isTransitionUnloaded = true; });
    stage.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Bonus", "Curtain", "false"});
    stage.Play(0.25);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "");
    stage.Play(0.2);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A created with 0; A finalized; A bonus; ");
    EXPECT_TRUE(isTransitionUnloaded);
    EXPECT_TRUE(stage.Game().Service<StrategyController>().Find("A"));
    EXPECT_FALSE(stage.Game().Service<StrategyController>().Find("T"));
}

// While a stage change is in progress, the test requests the same stage again (like a second tap) or another stage, or
// simulates a failed request to the host.
TEST_F(GameTest, AStageChangeSurvivesOtherChangesAndFailedRequests) {
    SlotStage stage(R"({
        "Stages": {"Entry": {"States": {"InitState": {}}},
            "Base": {"MetaData": {"BundleToLoad": "test", "TemplateToLoad": "Reels"}, "States": {"InitState": {}}},
            "Bonus": {"MetaData": {"BundleToLoad": "test", "TemplateToLoad": "Doors"}, "States": {"InitState": {}}}},
        "Transitions": {"Curtain": {"Strategies": {"T": {"Type": "BaseTransitionViewStrategy"}}, "States": {
            "InitState": {"EnterSequence": ["wait T Wait 0.03", "wait T TransitionEnterComplete", "wait T WaitForAssetLoad",
                                            "wait T Wait 0.03", "wait T TransitionLeaveComplete"]}}}}})",
                    [](SlotStage& s) {
                        s.Host->Templates["test/Reels"] = s.ReadTemplate(R"({"name": "Reels"})");
                        s.Host->Templates["test/Doors"] = s.ReadTemplate(R"({"name": "Doors"})");
                    });
    stage.Play(0.1);
    const auto change = [&](const char* to, const char* transition) {
        stage.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{to, transition});
    };
    const auto childNames = [](const SceneObject& object) {
        Words names;
        for (const auto& child : object.Children()) names.push_back(child->Name);
        std::ranges::sort(names);
        return Join(names, " ");
    };
    const std::pair<const char*, const char*> cTransitions[] = {{"Curtain", "Curtain"},
                                                                {"Curtain", "NoTransition"},
                                                                {"NoTransition", "Curtain"},
                                                                {"NoTransition", "NoTransition"}};
    for (const auto& [first, later] : cTransitions)
        for (const char* second : {"Bonus", "Base", ""})
            for (int frames = 0; frames < 16; ++frames) {
                change("Base", "NoTransition");
                stage.Play(0.1);
                change("Bonus", first);
                for (int frame = 0; frame < frames; ++frame) stage.Frame();
                if (*second)
                    change(second, later);
                else
                    stage.Game().HasRequestFailed = true;
                stage.Play(0.3);
                const SceneObject& view = stage.View().Owner();
                const std::string art = std::string(second) == "Base" ? "Reels" : "Doors";
                EXPECT_EQ(childNames(view) + childNames(*view.Find("TransitionView")),
                          art + " StrategyNode TransitionView")
                    << first << " " << later << " " << second << " at frame " << frames;
            }
}

TEST_F(GameTest, CanBeDestroyedAndRestartedAtAnyFrame) {
    SlotStage stage(R"({"GameData": {"EndpointKey": "test"},
                        "Stages": {"Entry": {"Strategies": {"A": {"Type": "ProbeStrategy"}}, "States": {"InitState": {
                            "EnterSequence": ["wait A InitializationComplete", "A Say shown"]}}}}})",
                    [](SlotStage& s) { s.Host->Replies["state"] = "{}"; });
    for (int frames = 0; frames < 12; ++frames) {
        for (int frame = 0; frame < frames; ++frame) stage.Frame();
        stage.Api.DestroyGame();
        ProbeStrategy::TakeLog();
        stage.Frame();
        EXPECT_EQ(ProbeStrategy::TakeLog(), "");
        stage.Start();
    }
    stage.Play(0.3);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A created with 0; A finalized; A shown; ");
}

TEST_F(GameTest, TheStartRoutineEndsEvenIfTheMachineIsBroken) {
    const auto machineWithLine = [](const char* line) {
        return Format(
            R"({{"Stages": {{"Entry": {{"Strategies": {{"A": {{"Type": "ProbeStrategy", "Tags": {{"Lamp": "Lammp"}}}}}},
                          "States": {{"InitState": {{"EnterSequence": ["{0}", "wait A InitializationComplete"]}}}}}}}}}})",
            line);
    };
    const std::tuple<std::string, double, const char*> cFaults[] = {
        {"{}", 0.2, "test can't be loaded"},
        {R"({"GameData": {}, "Stages": {"Entry": {}}})", 0.2, "test can't be loaded"}, // the state request fails
        {R"({"Stages": {"Entri": {}}})", 6, "test has no stage Entry"},
        {R"({"Stages": {"Entry": {"States": {"InitState": {}}}}})", 6, "nothing has sent INIT_COMPLETE"},
        {machineWithLine("A Fail"), 6,
         "[A Fail] has failed: as the test wants\nA.Lamp: No object has the tag Lammp yet."},
        {machineWithLine("wait A Count 1000000"), 62, "nothing has sent INIT_COMPLETE"}};
    SetUnseenFailureHandler([](const std::exception_ptr&) {});
    for (const auto& [configuration, seconds, logged] : cFaults) {
        const FaultLog faults;
        SlotStage stage(configuration);
        const RoutineId start = stage.Start();
        EXPECT_TRUE(stage.world.Routines.IsRunning(start));
        stage.Play(seconds);
        EXPECT_FALSE(stage.world.Routines.IsRunning(start)) << configuration;
        EXPECT_NE(faults.All().find(logged), std::string::npos) << configuration << "\n" << faults.All();
    }
    SetUnseenFailureHandler({});
}

TEST_F(GameTest, AMissingTransitionIsLoggedAndSkipped) {
    const FaultLog faults;
    SlotStage stage(R"({"Stages": {"Entry": {"States": {"InitState": {}}}, "Bonus": {
        "Strategies": {"A": {"Type": "ProbeStrategy"}}, "States": {"InitState": {"EnterSequence": ["A Say bonus"]}}}}})");
    stage.Play(0.1);
    stage.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Bonus", "Curtan"});
    stage.Play(0.1);
    EXPECT_EQ(ProbeStrategy::TakeLog(), "A created with 0; A finalized; A bonus; ");
    EXPECT_EQ(faults.All(), "test has no transition Curtan.\n");
}

} // namespace
} // namespace Testing
} // namespace ZodaDerira2
