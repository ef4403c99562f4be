#include "slots/config/StageCompletion.h"
#include "slots/config/JsonReader.h"

namespace ZodaDerira2::Testing {
namespace {

GameConfiguration Complete(const char* stages) {
    GameConfiguration configuration;
    JsonReader().Read(Place::Of(configuration), {{"Stages", JsonValue::Parse(stages)}});
    CompleteStages(configuration);
    return configuration;
}

TEST(StageCompletionTest, InheritsStrategiesAndTheSoundsOfLaterStages) {
    const auto stages = Complete(R"({
        "A": {"Strategies": {"x": {"Type": "A"}}, "MetaData": {"SoundList": {"a": ["1"]}}},
        "B": {"InheritStages": ["A", "Nobody", "C"], "Strategies": {"own": {"Type": "B"}}},
        "D": {"InheritStages": ["C"]},
        "C": {"InheritStages": ["B"], "Strategies": {"x": {"Type": "C"}, "own": {"Type": "C"}, "y": {"Type": "C"}},
              "MetaData": {"SoundList": {"c": ["2"]}}}})")
                            .Stages;
    const StageConfig& b = stages.At("B");
    EXPECT_EQ(b.Strategies.At("x").Type, "A");
    EXPECT_EQ(b.Strategies.At("own").Type, "B");
    EXPECT_EQ(b.Strategies.At("y").Type, "C");
    EXPECT_FALSE(b.MetaData->SoundList.Contains("a"));
    for (const char* stage : {"B", "D"}) EXPECT_TRUE(stages.At(stage).MetaData->SoundList.Contains("c")) << stage;
}

TEST(StageCompletionTest, RunCommandsAreExpandedToTheirLines) {
    const auto stages = Complete(R"({
        "B": {"States": {"Spin": {"EnterSequence": ["RUN A", "b 1", "run A Intro", "run A Nothing", "run A b c", "run X"],
                                  "LeaveSequence": ["run A"]}}},
        "A": {"States": {"Spin": {"EnterSequence": ["a 1", "a 2"]}}, "ExternalSequences": {"Intro": ["i 1"]}}})")
                            .Stages;
    const StateConfig& spin = stages.At("B").States.At("Spin");
    EXPECT_EQ(spin.EnterSequence, (Words{"RUN A 2", "a 1", "a 2", "b 1", "run A Intro 1", "i 1", "run A Nothing 2",
                                         "a 1", "a 2", "run A b c", "run X"}));
    EXPECT_EQ(spin.LeaveSequence, (Words{"run A 2", "a 1", "a 2"}));
}

TEST(StageCompletionTest, StagesMayRunEachOther) {
    const auto stages = Complete(R"({"A": {"States": {"S": {"EnterSequence": ["run B", "a 1"]}}},
                                     "B": {"States": {"S": {"EnterSequence": ["run A x", "b 1"]}}}})")
                            .Stages;
    EXPECT_EQ(stages.At("B").States.At("S").EnterSequence, (Words{"run A x 2", "run B", "a 1", "b 1"}));
    EXPECT_EQ(stages.At("A").States.At("S").EnterSequence,
              (Words{"run B 4", "run A x 2", "run B", "a 1", "b 1", "a 1"}));
}

// Stage A runs a sequence of stage B. That sequence runs another sequence of A that hasn't been expanded yet.
TEST(StageCompletionTest, NoLineIsLostBetweenStagesThatUseEachOther) {
    const auto stages = Complete(R"({
        "A": {"States": {"S": {"EnterSequence": ["run B x"]}}, "ExternalSequences": {"y": ["run C z", "a 1"]}},
        "B": {"ExternalSequences": {"x": ["run A y", "b 1"]}}, "C": {"ExternalSequences": {"z": ["c 1"]}}})")
                            .Stages;
    EXPECT_EQ(stages.At("A").States.At("S").EnterSequence,
              (Words{"run B x 5", "run A y 3", "run C z 1", "c 1", "a 1", "b 1"}));
}

TEST(StageCompletionTest, AStageMayRunItsExternalSequences) {
    const auto stages = Complete(R"({"A": {"States": {"S": {"EnterSequence": ["run A x", "a 1"]}},
        "ExternalSequences": {"x": ["run A y", "x 1"], "y": ["y 1", "run A x"]}}})")
                            .Stages;
    EXPECT_EQ(stages.At("A").States.At("S").EnterSequence,
              (Words{"run A x 6", "run A y 4", "y 1", "run A x 2", "run A y", "x 1", "x 1", "a 1"}));
}

} // namespace
} // namespace ZodaDerira2::Testing
