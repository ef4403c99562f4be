#include "slots/model/SpinModels.h"
#include "slots/scripts/ScriptStage.h"

namespace ZodaDerira2::Testing {
namespace {

TEST(ScriptLoadingTest, FilesRunOnceAndAfterTheirIncludes) {
    const auto say = [](const char* name) { return std::string("Order = (Order or '') .. '") + name + "'\n"; };
    ScriptStage stage(
        "-- the next lines include what is needed\ninclude \"util\";\ninclude \"a/_b/c/d\"\n\ninclude \"late\"\n" +
            say("main") + "function GetOrder() return Order end",
        "", R"(, "LuaShared": {"Scripts": ["shared"]})", [&](SlotStage& s) {
            s.Host->Files.Add("test/shared.lua", say("shared"));
            s.Host->Files.Add("test/util.lua", "include \"a/_b/c/d\"\n" + say("util"));
            s.Host->Files.Add("a/_b/c/d.lua", "include \"util\"\n" + say("d"));
            s.Host->Files.Add("test/late.lua", say("late"));
        });
    EXPECT_EQ(stage.Ask("GetOrder"), "sharedd"
                                     "util"
                                     "main");
}

// A missing or broken file is logged, and the stage begins without it.
TEST(ScriptLoadingTest, StagesStartWithoutBrokenFiles) {
    ScriptStage stage("function Good() return 1 end", R"(, "LuaConfig": {"Scripts": ["broken", "missing", "main"]})",
                      "", [](SlotStage& s) { s.Host->Files.Add("test/broken.lua", "function function"); });
    EXPECT_EQ(stage.Game().CurrentState, "InitState");
    EXPECT_EQ(stage.Ask("Good"), "1");
}

TEST(ScriptLoadingTest, AModelScriptRewritesRepliesAndSharesTables) {
    ScriptStage stage(
        R"(
function Lives() return GetModel("servermodelscript").lives end
function Lose() GetModel("servermodelscript").lives = 1 end
function Missing() return ResetModel("servermodelscript") end)",
        "", R"(, "LuaShared": {"Models": ["replies"]}, "Models": {"ModelStrategies": ["SpinModelStrategy Deep/Spin"]})",
        [](SlotStage& s) {
            s.Host->Files.Add("test/replies.lua", R"(
local model = {}
function GetModel() return model end
function DeserializeResponse(endpoint, reply)
  assert(endpoint == "v1_spin_result")
  assert(reply["Deep"]["Old"][1].Value == 5 and reply["Deep"]["Old"]:Value(1) == 5 and reply.Deep.Old.Count == 2)
  assert(reply["Deep"]["Gone"].Value == nil and reply["Deep"]["New"] == nil)
  assert(reply:GetValueAtPath("$.Deep['Old'][1]") == 5 and reply:SelectToken("Deep.New") == nil)
  assert(tostring(reply.Deep.Old) .. tostring(reply.Deep.Value) == "[true,5]3")
  reply["Deep"]["Count"] = reply["Deep"]["Value"]
  assert(reply["Deep"]["Count"].Value == 3 and reply["Value"] == nil)
  assert(#reply["Deep"] == 4 and #reply["Deep"]["Old"] == 2)
  model.lives = reply:ToTable().Deep.Old[2]
  reply["Deep"]["Spin"] = {TotalPayout = 700}
  reply["Deep"][7] = 8
  assert(reply["Deep"]["7"].Value == 8 and reply["Deep"]["Old"]["7"] == nil)
end)");
        });
    stage.Game().Models.Receive(
        JsonValue::Parse(R"({"Deep": {"Old": [true, 5], "Gone": null, "Value": 3}})").As<JsonObject>(),
        "v1/Spin.Result", DateTime());
    EXPECT_EQ(stage.Take(), "");
    ASSERT_TRUE(stage.Game().Models.Get<ModelStrategies::SpinModelStrategy>());
    EXPECT_EQ(stage.Game().Models.Get<ModelStrategies::SpinModelStrategy>()->TotalPayout, 700);
    EXPECT_EQ(stage.Ask("Lives"), "5");
    stage.Ask("Lose");
    EXPECT_EQ(stage.Ask("Lives"), "1");
    EXPECT_NE(stage.Ask("Missing").find("has no function ResetModel"), std::string::npos);
}

} // namespace
} // namespace ZodaDerira2::Testing
