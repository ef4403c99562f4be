#include "engine/scene/MethodCall.h"
#include "engine/ui/Screen.h"
#include "runtime/types/Types.h"
#include "slots/SlotStage.h"
#include "slots/events/AnalyticsEventData.h"
#include "slots/strategies/CallStrategyFromAnimationEvent.h"
#include "slots/strategies/EventDispatcherStrategy.h"
#include "slots/strategies/MetaEventPollStrategy.h"

namespace ZodaDerira2 {

namespace Strategies {

// Has `Count` events. Processing an event takes 0.2 seconds.
class WaitingEvents final : public AMetaEventPollSubStrategy {
public:
    static void Describe(DescriptionOf<WaitingEvents>& type);
    bool HasEvent() override { return Count > 0; }
    Routine ProcessEvent() override {
        --Count;
        co_await TimeSpan::FromSeconds(0.2);
    }
    int32_t Count = 0;
};
QZ_STRATEGY(WaitingEvents, AMetaEventPollSubStrategy, (Count), ())

} // namespace Strategies

namespace Testing {
namespace {

// Creates slot machines whose stage has the given strategies, and records the machines' events.
struct StrategiesTest : testing::Test {
    StrategiesTest() { Types::Register({&TypeOf<Strategies::WaitingEvents>()}); }

    static std::string MachineWith(const std::string& strategies) {
        return R"({"Models": {"ModelStrategies": ["ReelColumnLockModelStrategy", "RevealOutcomesModelStrategy",
                                                  "OverlayModelStrategy"]},
                   "Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {)" +
               strategies + "}}}}";
    }
    static void RecordEvents(SlotStage& stage, std::string& heard, EventName event) {
        stage.Api.RegisterEvent(event, [&heard](const Value& data) {
            heard += (data.Is<Words>() ? Join(data.As<Words>(), "+") : data.ToString()) + "; ";
        });
    }
    static SceneObject& AddTaggedObject(SlotStage& stage, const std::string& tag, const std::string& children = "") {
        const auto object = New<SceneObject>();
        object->Name = tag;
        object->Add<TagComponent>().Tag = tag;
        for (const char name : children) {
            const auto child = New<SceneObject>();
            child->Name = name;
            child->SetParent(object.Get());
        }
        object->SetParent(stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
        return *object;
    }
};

TEST_F(StrategiesTest, EvaluationsChangeTheStateIfTheirConditionIsMet) {
    SlotStage stage(MachineWith(
        R"("Free": {"Type": "FreeSpinStateEvaluation"}, "Lock": {"Type": "PossibleColumnLockStateEvaluation"},
                            "Reveal": {"Type": "RevealOutcomeStateEvaluation"}, "Over": {"Type": "OverlayStateEvaluation"})"));
    stage.Play(0.1);
    std::string heard;
    RecordEvents(stage, heard, CoreEvents::CHANGE_STATE);
    const auto evaluateAll = [&](const char* reply) {
        stage.Game().Models.Receive(JsonValue::Parse(reply).As<JsonObject>(), "spin", DateTime());
        for (const char* line : {"Free Evaluate free", "Lock Evaluate lock", "Reveal Evaluate none",
                                 "Reveal Evaluate wild W", "Over Evaluate sticky StickySymbolOverlay",
                                 "Over CheckState maybe StickySymbolOverlay", "Over Evaluate unknown X"})
            stage.Call(line);
        return std::exchange(heard, {});
    };
    EXPECT_EQ(evaluateAll(R"({"PossibleColumnLocks": [[], []], "CenterReelHorseLockRows": [],
                          "PossibleWildFeature": [{"Aux": ["V"]}, {"Aux": ["W"]}]})"),
              "maybe; ");
    stage.Game().Values.Set("FreeSpinsRemaining", 1);
    // "Reveal Evaluate none" still uses the name W from the previous call.
    EXPECT_EQ(evaluateAll(R"({"PossibleColumnLocks": [[], [2]], "CenterReelHorseLockRows": [1],
                          "PossibleWildFeature": [{"Aux": ["V", "W"]}]})"),
              "free; lock; none; wild; sticky; maybe; ");
}

TEST_F(StrategiesTest, ATouchSendsOneEvent) {
    SlotStage stage(MachineWith(R"("Skip": {"Type": "PostEventOnTouchStrategy", "MetaData": {"PostEvent": "Skipped"}},
                            "Sleep": {"Type": "ScreenSleepTimeoutStrategy"})"));
    std::string heard;
    RecordEvents(stage, heard, "Skipped");
    RecordEvents(stage, heard, "Other");
    VirtualPlayer& player = stage.Player();
    stage.Play(0.1);
    const auto tap = [&] {
        player.Tap("Panel");
        return std::exchange(heard, {});
    };
    EXPECT_EQ(tap(), "");
    player.Press("Panel");
    stage.Play(0.05);
    stage.Call("Skip Enable TRUE");
    EXPECT_EQ(std::exchange(heard, {}), ""); // the finger was already down when Skip was enabled
    player.Release();
    stage.Play(0.05);
    EXPECT_EQ(tap(), "; ");
    EXPECT_EQ(tap(), "");

    const Screen& screen = Screen::Of(stage.Api);
    for (const auto& [word, isAwake] : {std::pair("False", true), {"", true}, {"yes", false}, {"false", true}}) {
        stage.Call("Sleep WillSleepTimeOut" + (*word ? " " + std::string(word) : ""));
        EXPECT_EQ(screen.StaysAwake, isAwake) << word;
    }
    stage.Api.DestroyGame();
    stage.Start();
    EXPECT_FALSE(screen.StaysAwake);
}

TEST_F(StrategiesTest, SequencesSendEventsAndFollowTransitions) {
    SlotStage stage(
        MachineWith(R"("Events": {"Type": "EventDispatcherStrategy"}, "Follow": {"Type": "TransitionEventListener",
        "MetaData": {"TransitionStateEventOnEnterComplete": "entered", "TransitionStateEventOnStateLeave": "left"}},
        "Start": {"Type": "TransitionHelperStrategy"})"));
    stage.Play(0.1);
    std::string heard;
    RecordEvents(stage, heard, "Lamps");
    RecordEvents(stage, heard, CoreEvents::CHANGE_STATE);
    stage.Call("Events DispatchEvent Lamps Left Right");
    for (const char* line : {"Follow Init", "Follow Init", "Start Init"}) stage.Call(line);
    stage.Api.DispatchEvent(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE);
    stage.Api.DispatchEvent(CoreEvents::TRANSITION_STATE_LEAVE_COMPLETE);
    EXPECT_EQ(heard, "Left+Right; entered; left; ");
    EXPECT_GT(stage.Call("Start WaitForInitializationCompleteEvent", 0.5), 0.45);
    stage.Api.DispatchEvent(CoreEvents::INIT_COMPLETE);
    EXPECT_LT(stage.Call("Start WaitForInitializationCompleteEvent", 0.5), 0.1);
    heard.clear();
    stage.Api.DispatchEvent(CoreEvents::ON_DESTROY);
    stage.Api.DispatchEvent(CoreEvents::TRANSITION_STATE_ENTER_COMPLETE);
    EXPECT_EQ(heard, "");
}

// Records the analytics that a slot machine logs.
class RecordingLogger final : public Object, public IZodaDerira2BILogger {
public:
    void LogSpinResult() override { Seen += "spin "; }
    void LogBonusCompleted(BIGameBonusType type, Decimal payout) override {
        Seen += "bonus" + std::to_string(static_cast<int32_t>(type)) + ":" + TextOf(payout) + " ";
    }
    std::string Seen;
};

TEST_F(StrategiesTest, LogsSpinsAndBonusesForAnalytics) {
    SlotStage stage(MachineWith(R"("Log": {"Type": "AnalyticsAdapterStrategy"})"));
    stage.Play(0.1);
    const auto logger = New<RecordingLogger>();
    stage.Game().BILogger = logger;
    stage.Game().Values.Set("TotalPayout", int64_t{70});
    std::vector<int64_t> jackpot;
    stage.Api.RegisterEvent("NTierJackpotWin", [&](const Value& data) { jackpot = data.As<std::vector<int64_t>>(); });
    for (const char* line : {"Log Init", "Log LogSpinResult", "Log LogBonusCompleted PICKER 2.5",
                             "Log LogBonusCompleted", "Log LogFreeSpin", "Log LogProgressiveResult 3"})
        stage.Call(line);
    for (const auto handler : {AnalyticsEventHandler::LogSpinResult, AnalyticsEventHandler::LogBetMax})
        stage.Api.DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{handler});
    EXPECT_EQ(logger->Seen, "spin bonus1:2.5 bonus3:70 spin ");
    EXPECT_EQ(jackpot, (std::vector<int64_t>{3, 0}));
}

TEST_F(StrategiesTest, ACamerasImageIsShownUntilTheStageEnds) {
    SlotStage stage(MachineWith(
        R"("Mirror": {"Type": "RenderTextureHandlerStrategy", "Tags": {"RenderTargetObjects": ["Camera", "View"]}})"));
    const Ref<SceneObject> art = stage.ReadTemplate(R"({"name": "Art", "components": [{"type": "Canvas"}], "children": [
        {"name": "Camera", "components": [{"type": "Camera"}, {"type": "TagComponent", "Tag": "Camera"}]},
        {"name": "Ball", "place": {"depth": 5, "scale": [3, 3]}, "components": [{"type": "Solid", "_mesh": "Ball"}]},
        {"name": "View", "place": {"size": [200, 200]},
         "components": [{"type": "CameraView"}, {"type": "TagComponent", "Tag": "View"}]}]})");
    art->SetParent(stage.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get());
    stage.Player().Play(0.1);
    const Bitmap empty = stage.Picture();
    stage.Call("Mirror Init 64 64 24");
    EXPECT_NE(stage.Picture().pixels, empty.pixels);
    stage.View().RemoveStrategy("Mirror");
    stage.Play(0.05);
    EXPECT_EQ(stage.Picture().pixels, empty.pixels);
}

TEST_F(StrategiesTest, AnimationsCallStrategies) {
    SlotStage stage(MachineWith(R"("Events": {"Type": "EventDispatcherStrategy"})"));
    stage.Play(0.1);
    std::string heard;
    RecordEvents(stage, heard, "Lamps");
    SceneObject& art = stage.Add("Art", &stage.Api.Owner());
    art.Add<CallStrategyFromAnimationEvent>();
    const auto made = stage.Game().Service<StrategyController>().Make(TypeOf<Strategies::EventDispatcherStrategy>());
    stage.View().AddStrategy("Made", *made);
    for (const char* line : {"Events|DispatchEvent|Lamps|Left", "Made|DispatchEvent|Lamps|Right",
                             "Nobody|DispatchEvent|Lamps", "Events|Unknown", "Events"})
        EXPECT_TRUE(CallMethod(art, "StrategyFromAnimationEvent", {Value(line)}));
    EXPECT_EQ(heard, "Left; Right; ");
}

TEST_F(StrategiesTest, AddValueInfersTheTypeFromTheText) {
    SlotStage stage(MachineWith(R"("Model": {"Type": "WritableModelUtilityStrategy"})"));
    stage.Play(0.1);
    std::string heard;
    RecordEvents(stage, heard, CoreEvents::CHANGE_STATE);
    const std::pair<const char*, Value> cForms[] = {{"-12", -12},
                                                    {"0.5", 0.5f},
                                                    {"TRUE", true},
                                                    {"word", std::string("word")},
                                                    {"(1,x,3)", std::vector{1, 3}},
                                                    {"(0.5,x,3)", std::vector{0.5f, 3.0f}},
                                                    {"(a,1)", Words{"a", "1"}},
                                                    {"<1,2>", Vec3{1, 2, 0}}};
    for (const auto& [form, value] : cForms) {
        stage.Call("Model AddValue Key " + std::string(form));
        EXPECT_EQ(*stage.Game().Values.Find("Key"), value) << form;
    }
    stage.Call("Model AddLongValue Long 12");
    EXPECT_EQ(stage.Game().Values.Get<int64_t>("Long"), 12);
    for (const char* line : {"ValueExists Key", "ClearValue Key", "ValueExists Key", "AddValue Key ()", "AddValue Key",
                             "AddLongValue Key 1.5", "ValueExists Key"})
        stage.Call("Model " + std::string(line));
    EXPECT_EQ(heard, "KeyExists; ");
}

TEST_F(StrategiesTest, PopStageReturnsToThePreviousStage) {
    std::string stages =
        R"("Entry": {"States": {"InitState": {}}, "Strategies": {"Back": {"Type": "StageStackStrategy"}}})";
    for (const char* name : {"A", "B", "C"})
        stages += R"(, ")" + std::string(name) + R"(": {"InheritStages": ["Entry"], "States": {"InitState": {}}})";
    SlotStage stage(R"({"Stages": {)" + stages + "}}");
    std::string heard;
    RecordEvents(stage, heard, CoreEvents::CHANGE_STAGE);
    for (const char* line : {"PopStage", "PushStage A", "PushStage B", "PushStage C", "PushStage", "PopStage",
                             "SendStageTransition", "SendStageTransition NoTransition",
                             "SendStageTransition NoTransition true", "PopStage", "PushStage A", "Clear", "PopStage"}) {
        stage.Play(0.1);
        stage.Call("Back " + std::string(line));
    }
    EXPECT_EQ(heard, "C; B+NoTransition+; A+NoTransition+true; ");
}

TEST_F(StrategiesTest, EventsCarrySymbolsAndDependOnTriggers) {
    SlotStage stage(R"({"Models": {"Triggers": ["Won", "Lost"]}, "Stages": {"Entry": {"States": {"InitState": {}},
                        "Strategies": {"Any": {"Type": "BaseViewStrategy"}}}}})");
    stage.Play(0.1);
    stage.Game().Models.Receive(JsonValue::Parse(R"({"Won": 1})").As<JsonObject>(), "spin", DateTime());
    std::string heard;
    RecordEvents(stage, heard, "Say");
    RecordEvents(stage, heard, CoreEvents::CHANGE_STATE);
    stage.Api.RegisterEvent("Land", [&](const Value& data) {
        for (const int32_t symbol : data.As<std::vector<int32_t>>()) heard += std::to_string(symbol) + ",";
        heard += " ";
    });
    for (const char* line :
         {"DispatchSymbolEvent Land 2", "DispatchSymbolEvent Land 1,x,3,4", "DispatchSymbolEvent Land null Won",
          "DispatchSymbolEvent Land 1 Lost", "DispatchSymbolEvent Land", "DispatchEvent Say null",
          "DispatchEvent Say a Won", "DispatchEvent Say b Lost", "EvaluateTrigger c Won", "EvaluateTrigger d Lost",
          "EvaluateTrigger e", "EvaluateTriggerList f Won Won", "EvaluateTriggerList g Won Lost",
          "EvaluateTriggerList h"})
        stage.Call("Any " + std::string(line));
    EXPECT_EQ(heard, "2,-1,-1, 1,-1,3,4, -1,-1,  ; a; c; f; h; ");
}

TEST_F(StrategiesTest, PollingEndsAfterAStateChangeAndTheLastEvent) {
    SlotStage stage(MachineWith(R"("A": {"Type": "WaitingEvents", "MetaData": {"Count": 2}},
                            "B": {"Type": "WaitingEvents", "MetaData": {"Count": 1}},
                            "Poll": {"Type": "MetaEventPollStrategy", "Strategies": {"SubStrategies": ["A", "B"]}})"));
    stage.Play(0.1);
    stage.Call("Poll Init");
    stage.Api.GetWorld().Animations.CallLater(
        &stage.Api, 0.1f, [&] { stage.Api.DispatchEvent(CoreEvents::CHANGE_STATE, std::string("Go")); });
    EXPECT_NEAR(stage.Call("Poll Poll"), 0.6, 0.1);
    stage.View().RemoveStrategy("B");
    stage.Play(0.01);
    EXPECT_GT(stage.Call("Poll Poll", 0.5), 0.45);
}

TEST_F(StrategiesTest, ObjectsFollowTheStateAndModelValues) {
    const std::string digits = "0123456789";
    SlotStage stage(MachineWith(R"("Looks": {"Type": "TaggedFSStateObjectStrategy",
                                      "MetaData": {"NormalStateTags": ["Day", "Sky"], "FreeSpinStateTags": ["Night", "Sky"]}},
                            "Clock": {"Type": "ModelValueToObjectToggleStrategy", "MetaData": {"ModelDataName": "Time"},
                                      "Tags": {"SceneObjects": ["H0", "H1", "H2", "H3"]}})"),
                    [&](SlotStage& s) {
                        for (const char* tag : {"Day", "Night", "Sky"}) AddTaggedObject(s, tag);
                        for (const char* tag : {"H0", "H1", "H2", "H3"}) AddTaggedObject(s, tag, digits);
                    });
    stage.Play(0.1);
    const auto shown = [&](const char* tag) { return stage.Game().Tags.Get(tag)->IsActive(); };
    for (const auto& [word, isFree] : {std::pair("freespin", true), {"Base", false}}) {
        stage.Call("Looks OnState " + std::string(word));
        EXPECT_EQ(shown("Day"), !isFree);
        EXPECT_EQ(shown("Night"), isFree);
        EXPECT_EQ(shown("Sky"), isFree);
    }

    const auto clock = [&] {
        std::string seen;
        for (const char* tag : {"H0", "H1", "H2", "H3"})
            for (const auto& digit : stage.Game().Tags.Get(tag)->Children())
                if (digit->IsActive()) seen += digit->Name;
        return seen;
    };
    stage.Game().Values.Set("Time", std::string("7 12"));
    stage.Call("Clock Init");
    EXPECT_EQ(clock(), "0712");
}

} // namespace
} // namespace Testing
} // namespace ZodaDerira2
