#include "engine/ui/Label.h"
#include "slots/SlotStage.h"
#include "slots/controls/meters/RollUpTextField.h"
#include "slots/reels/ReelMachine.h"

// Tests the messages about free spins, and the meter that accumulates chips for a bonus.
namespace ZodaDerira2::Testing {
namespace {

TEST(BonusMessagesTest, MessagesShowNumbersFromTheReply) {
    SlotStage stage(
        R"({
        "GameData": {"EndpointKey": "Test"},
        "Models": {"ModelStrategies": ["BoostedFreeSpinStateModelStrategy F", "FreeSpinStateModelStrategy F", "TotalWonSoFarModelStrategy"],
                   "Triggers": ["FreeSpinState F"]},
        "Stages": {"Entry": {"States": {"InitState": {}}, "Strategies": {
            "More": {"Type": "RetriggerMessageStrategy", "Tags": {"MessageObject": "Text"},
                     "MetaData": {"MessageText": "<total> more, yes, <total>!", "SingleRetriggerMessageText": "One more!"}},
            "Boosted": {"Type": "BoostedRetriggerMessageStrategy", "Tags": {"MessageObject": "Text"}, "MetaData": {"MessageText": "Boosted by <total>"}},
            "Respins": {"Type": "RespinTotalMessageStrategy", "Tags": {"MessageObject": "Text"}, "MetaData": {"MessageText": "Respins won <total>"}},
            "Total": {"Type": "FreeSpinTotalWinMessageStrategy", "Tags": {"MessageObject": "Text"},
                      "MetaData": {"MessageText": "You won <total>", "MessageTextIfNoWin": "Next time!"}},
            "OnlyWins": {"Type": "FreeSpinTotalWinMessageStrategy", "Tags": {"MessageObject": "Text"}, "MetaData": {"OnlyShowOnWin": true}},
            "Banner": {"Type": "FreeSpinBannerMessageStrategy", "Tags": {"MessageObject": "Banner"}}}}}})",
        [](SlotStage& prepared) {
            auto* root = prepared.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot").Get();
            prepared
                .ReadTemplate(
                    R"({"name": "Text", "components": [{"type": "TagComponent", "Tag": "Text"}, {"type": "Label"}]})")
                ->Instantiate(root);
            prepared
                .ReadTemplate(
                    R"({"name": "Banner", "components": [{"type": "TagComponent", "Tag": "Banner"}], "children": [
                            {"name": "FreeSpinCounts", "children": [{"name": "Value5"}, {"name": "Value10"}]}]})")
                ->Instantiate(root);
            prepared.Host->Replies.Add("test/state", "{}");
        });
    stage.Play(0.3);
    const SceneObject& view = stage.View().Owner();
    const SceneObject* banner = view.Find("Banner");
    const auto shownText = [&](const char* reply, const std::string& message) {
        stage.Game().Models.Receive(JsonValue::Parse(reply).As<JsonObject>(), "test/spin", {});
        stage.Call(message + " Init");
        stage.Call(message + " HideMessage");
        stage.Call(message + " ShowMessage");
        const SceneObject* text = view.Find("Text");
        return text->IsActive() ? text->Get<Label>()->_text : "";
    };
    const struct {
        const char *message, *reply, *shownText;
        int64_t won = 0;
    } cases[] = {
        {"More", R"({"F": {"NumFreeSpins": 12}})", "12 more, yes, 12!"},
        {"More", R"({"F": {"NumFreeSpins": 1}})", "One more!"},
        {"More", "{}", ""},
        {"Boosted", R"({"F": {"NumFreeSpins": 1500}})", "Boosted by 1.5K"},
        {"Respins", R"({"TotalWonSoFar": 1234567})", "Respins won 1,234,567"},
        {"Respins", R"({"TotalWonSoFar": 0})", "RESPIN COMPLETE"},
        {"Total", "{}", "You won 5,000", 5000},
        {"Total", "{}", "Next time!"},
        {"OnlyWins", "{}", ""},
    };
    for (const auto& c : cases) {
        stage.Game().Values.Set("FreeSpinTotalWinAmount", c.won);
        EXPECT_EQ(shownText(c.reply, c.message), c.shownText) << c.message << c.reply;
    }

    stage.Call("Banner Init");
    EXPECT_FALSE(banner->IsActive());
    stage.Game().Models.Receive(JsonValue::Parse(R"({"F": {"NumFreeSpins": 10}})").As<JsonObject>(), "test/spin", {});
    stage.Call("Banner ShowInitialTriggerMessage");
    EXPECT_TRUE(banner->Find("FreeSpinCounts/Value10")->IsActive());
    EXPECT_FALSE(banner->Find("FreeSpinCounts/Value5")->IsActive());
}

TEST(BonusMessagesTest, TheMeterCollectsCoinsFromBonusSymbols) {
    ReelMachine machine(
        R"({"Strategies": {"Pot": {"Type": "BonusAccumulatorStrategy", "Tags": {"CreditAccumulator": "Cell04"},
        "Strategies": {"ReelSet": "Reels"}, "MetaData": {"BonusSymbols": ["B", "E"], "BundlePath": "test", "EffectFilePath": "Coin", "SoundFX": "Pling"}}}})");
    machine.Host->Templates.Add("test/Coin", machine.ReadTemplate(R"({"name": "Coin"})"));
    machine.Play(0.3); // the reels now show ABC BCD CDE
    SceneObject& pot = *machine.Game().Tags.Get("Cell04");
    pot.Add<RollUpTextField>();
    for (const char* model : {"BonusAccumulatorModelStrategy", "BonusAccumulatorOnUpdateModelStrategy"})
        machine.Game().Models.AddModel(model);
    const auto receive = [&](const char* reply) {
        machine.Game().Models.Receive(JsonValue::Parse(reply).As<JsonObject>(), "test/spin", {});
    };
    receive(R"({"BonusAccumulator": 1000})");
    machine.Call("Pot InitializeAccumulator");
    EXPECT_EQ(pot.Get<RollUpTextField>()->DisplayedValue(), 1000);

    receive(R"({"BonusAccumulatorOnUpdate": [1500, 2000]})");
    machine.TakeEvents();
    const auto coins = [&] {
        return std::ranges::count(machine.View().Owner().Children(), "Coin",
                                  [](const auto& each) { return each->Name; });
    };
    auto& strategy = machine.Get<AViewStrategy>("Pot");
    machine.Game().StartRoutine(CallStep(strategy, *strategy.GetType().FindMethod("CheckAccumulation"), {})->Take());
    machine.Play(0.3);
    EXPECT_EQ(coins(), 3);
    EXPECT_LT(machine.Call("Pot CheckAccumulation"), 0.1); // each update is shown only once
    machine.Play(5);
    EXPECT_EQ(coins(), 0);
    EXPECT_EQ(pot.Get<RollUpTextField>()->DisplayedValue(), 1500);
    EXPECT_EQ(machine.TakeEvents(), "soundPling ");
}

} // namespace
} // namespace ZodaDerira2::Testing
