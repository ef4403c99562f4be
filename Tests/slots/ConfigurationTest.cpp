#include "slots/SlotStage.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(ConfigurationTest, MergesExternalAndInheritedConfigurations) {
    SlotStage stage(
        R"({
        "ExternalConfigurations": {"CommonConfigs": ["Controls"], "GameConfigs": ["missing", "broken"]}, "InheritedJson": ["Config/Old"],
        "Models": {"Triggers": ["A"]}, "LuaShared": {"Scripts": ["own"]},
        "Transitions": {"Fade": {"InheritStages": ["mine"]}},
        "Stages": {"Entry": {"Strategies": {"Bar": {"Type": "Own", "MetaData": {"a": 1}}}, "MetaData": {"BundleToLoad": "x"},
                             "States": {"InitState": {}}}}})",
        [](SlotStage& s) {
            s.Host->Files.Add("_common/zodaderira2/config/controls.json", R"({
            "Models": {"Triggers": ["A", "B"]}, "LuaShared": {"Scripts": ["own", "common"]}, "GameData": {"SideWager": 7},
            "Transitions": {"Fade": {"InheritStages": ["theirs"]}},
            "Stages": {"Entry": {"Strategies": {"Bar": {"Type": "Other", "MetaData": {"b": 1}, "Tags": {"t": "u"}},
                                                "Foo": {"Type": "Foo"}},
                                 "MetaData": {"EntryState": "Theirs", "TemplateToLoad": "y"}}}})");
            s.Host->Files.Add("test/config/broken.json", R"({"Stages": {"Entry": {"States": 5}, "New": {}}})");
            s.Host->Files.Add("test/config/old.json", R"({"ExternalConfigurations": {"CommonConfigs": ["Far"]},
                                                          "InheritedJson": ["Config/Test"], "Stages": {"Old": {}}})");
            s.Host->Files.Add("_common/zodaderira2/config/far.json", R"({"LuaShared": {"Scripts": ["far"]}})");
        });
    stage.Play(0.3);
    const GameConfiguration& config = stage.Game().Configuration;
    const StageConfig& entry = config.Stages.At("Entry");
    const StrategyConfig& bar = entry.Strategies.At("Bar");
    EXPECT_EQ(bar.Type, "Own");
    EXPECT_EQ(bar.MetaData, (JsonObject{{"a", 1}}));
    EXPECT_EQ(bar.Tags, (JsonObject{{"t", "u"}}));
    EXPECT_TRUE(entry.Strategies.Contains("Foo"));
    EXPECT_EQ(entry.MetaData->EntryState, "");
    EXPECT_EQ(entry.MetaData->GetTemplatesToLoad().At("x"), Words{"y"});
    EXPECT_TRUE(config.Stages.Contains("Old"));
    EXPECT_FALSE(config.Stages.Contains("New"));
    EXPECT_EQ(config.Models.Triggers, (Words{"A", "B"}));
    EXPECT_EQ(config.Transitions.At("Fade").InheritStages, Words{"theirs"});
    for (const char* script : {"common", "far"})
        EXPECT_EQ(config.LuaShared->ExternalLuaScriptsAndBundle.At(script), "_common/zodaderira2");
    EXPECT_FALSE(config.LuaShared->ExternalLuaScriptsAndBundle.Contains("own"));
    EXPECT_EQ(config.GameData.SideWager, 0);
}

} // namespace
} // namespace ZodaDerira2::Testing
