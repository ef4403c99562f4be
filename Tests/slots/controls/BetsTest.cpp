#include "engine/ui/Label.h"
#include "slots/SlotStage.h"
#include "slots/controls/bets/MessageBarStrategy.h"
#include "slots/controls/bets/StepperStrategy.h"
#include "slots/controls/spin/AutoSpins.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

// A slot machine with bets of 100, 200 and 500 chips. The player's level allows only the first two.
struct BetsTest : testing::Test {
    BetsTest()
        : stage(R"({
        "GameData": {"EndpointKey": "Test", "NumberOfPaylines": 25, "ShouldUseCostDescription": true},
        "Models": {"ModelStrategies": ["CostDescriptionModelStrategy CostDescription", "SpinMetaDataModelStrategy"]},
        "Stages": {"Entry": {"Strategies": {
            "Bottom": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter", "Offset": "0,330"}},
            "Bet": {"Type": "UIBetsicleAdapterStrategy", "Strategies": {"AttachToAnchor": "Bottom"},
                    "MetaData": {"BundleName": "_common/zodaderira2", "AssetPath": "Prefabs/Betsicle/Betsicle"}},
            "Bar": {"Type": "MessageBarStrategy", "Strategies": {"BetsicleAdapter": "Bet"},
                    "MetaData": {"PromptText": "Play <TotalPaylines> lines", "MarketingMessagesText": ["One", "Two"],
                                 "MarketingMessageDuration": 1}},
            "More": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "More"}},
            "Less": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "Less"}},
            "Most": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "Most"}},
            "Steps": {"Type": "BetPerLineStepperStrategy", "Tags": {"ValueObject": "Value"},
                      "Strategies": {"UpButton": "More", "DownButton": "Less"}},
            "MaxBet": {"Type": "BetMaxButtonStrategy", "Strategies": {"BetMaxButton": "Most"}},
            "Ten": {"Type": "UIElementButtonStrategy", "Tags": {"UIElement": "Ten"}},
            "Counts": {"Type": "AutoSpinButtonStrategy", "Strategies": {"AutoSpinButtons": "Ten"},
                       "MetaData": {"AutoSpinUnlocks": [{"value": 10}]}}},
          "States": {"InitState": {"EnterSequence": ["wait Bet Init", "call Steps Init",
                                                     "wait Most Init", "wait MaxBet Init", "wait Counts Init",
                                                     "call Counts Unlock"]}}}}})",
                [](SlotStage& prepared) {
                    prepared.Host->BetUnlockLevels = {1, 1, 7};
                    prepared.Host->Level = 5;
                    prepared.Host->Balance = 100;
                    prepared.Host->Replies.Add(
                        "test/state", R"({"CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5]})");
                    SceneObject& root = *prepared.Host->Templates.At("_common/zodaderira2/Prefabs/GameRoot");
                    float x = -240;
                    for (const char* name : {"More", "Less", "Most", "Ten", "Value"})
                        prepared
                            .ReadTemplate(
                                Format(R"({{"name": "{0}", "place": {{"position": [{1}, 200]}}, "components": [
                            {{"type": "TagComponent", "Tag": "{0}"}}, {{"type": "Image"}}, {{"type": "Label"}}]}})",
                                       name, x += 110))
                            ->Instantiate(nullptr)
                            ->SetParent(&root);
                }) {
        stage.Api.RegisterEvent(CoreEvents::DO_SPIN, [this](const Value&) { events += "spin "; });
        stage.Api.RegisterEvent(CoreEvents::CHANGE_STATE,
                                [this](const Value& to) { events += to.As<std::string>() + " "; });
        stage.Player().Play(0.5);
    }
    std::string Text(const std::string& path) {
        const SceneObject* object = stage.View().Owner().Find(path);
        return object && object->IsActive() ? object->Get<Label>()->_text : "(hidden)";
    }
    std::string Bet() { return Text("StrategyNode/Betsicle/Panel/Bet"); }
    void Tap(const std::string& name) {
        stage.Player().Tap("Panel/GameRoot/" + name);
        stage.Play(0.1);
    }

    SlotStage stage;
    std::string events;
};

TEST_F(BetsTest, AllControlsChangeTheBetWithinThePlayersLevel) {
    EXPECT_EQ(Bet() + Text("Value"), "BET: 1001");
    Tap("More");
    EXPECT_EQ(Bet() + Text("Value"), "BET: 2002");
    EXPECT_TRUE(stage.Get<UIElementButtonStrategy>("More").IsLocked());
    Tap("More");
    EXPECT_EQ(Bet(), "BET: 200");

    Tap("StrategyNode/Betsicle/Plus");
    EXPECT_EQ(Text("StrategyNode/Betsicle/Plus/Tip/Text"), "Unlocks at level 7");
    EXPECT_TRUE(stage.View().Owner().Find("StrategyNode/Betsicle/Plus/Lock")->IsActive());
    stage.Host->Level = 7;
    stage.Api.DispatchEvent(CoreEvents::PLAYER_LEVEL_UP);
    EXPECT_FALSE(stage.Get<UIElementButtonStrategy>("More").IsLocked());
    EXPECT_FALSE(stage.View().Owner().Find("StrategyNode/Betsicle/Plus/Lock")->IsActive());

    Tap("Less");
    Tap("Most");
    EXPECT_EQ(Bet() + Text("Value") + events, "BET: 5005spin ");

    auto& steps = stage.Get<StepperStrategy>("Steps");
    steps.GetType().FindField("MaximumValueIndex")->Write(steps, -1'000'000'000); // scripts can set any value
    steps.SetCurrentValueIndex(2);
    EXPECT_EQ(Text("Value"), "1");

    stage.world.DestroyNow(*stage.View().Owner().Find("Most")); // sequences can remove buttons
    Tap("StrategyNode/Betsicle/Minus");
    EXPECT_EQ(Bet(), "BET: 200");
}

TEST_F(BetsTest, TheBetIsShownInThePlayersLanguage) {
    const auto translate = [](const char* text) {
        LocalizedString::Table().Load(Format("\"{0}\",\"{1}\"", LocalizedString::ComputeHash("BET: {0:N0}"), text));
    };
    translate("EINSATZ: {0:N0}");
    Tap("More");
    translate("BET: {0:N0}");
    EXPECT_EQ(Bet(), "EINSATZ: 200");
}

TEST_F(BetsTest, TheMessageBarShowsWinsAndMarketingMessages) {
    const std::string bar = "StrategyNode/Betsicle/Messages/";
    auto& messages = stage.Get<MessageBarStrategy>("Bar");
    messages.ShowPromptMessage();
    EXPECT_EQ(Text(bar + "Text"), "Play 25 lines");
    messages.ShowPaylineWinMessage(5000, "3", 1250);
    EXPECT_EQ(Text(bar + "Line") + "; " + Text(bar + "Total"), "Line 3 Pays: 1,250; Total Win: 5,000");
    messages.ShowTotalWinMessage(12345);
    EXPECT_EQ(Text(bar + "Text") + Text(bar + "Line"), "Total Win: 12,345(hidden)");

    stage.Game().Values.Set("TotalPayout", int64_t{5});
    messages.StartCyclingMarketingMessages(); // does nothing after a win
    EXPECT_EQ(Text(bar + "Text"), "Total Win: 12,345");
    messages.ForceStartCyclingMarketingMessages();
    for (const char* message : {"One", "Two", "One"}) {
        EXPECT_EQ(Text(bar + "Text"), message);
        stage.Play(1);
    }
    messages.StopCyclingMarketingMessages();
    messages.StartCyclingMarketingMessages();

    stage.Api.DispatchEvent(ArtEvent::FREESPIN_ENTER);
    messages.ShowPromptMessage(); // does nothing during free spins
    EXPECT_EQ(Text(bar + "Text"), "Two");
    stage.Api.DispatchEvent("UnlockBetsicle");
    messages.ShowPromptMessage();
    EXPECT_EQ(Text(bar + "Text"), "Play 25 lines");
}

TEST_F(BetsTest, AutoSpinsStartWithACountAndCanBeStopped) {
    Tap("Ten");
    EXPECT_EQ(events, "OnAutoSpin ");
    EXPECT_EQ(stage.Game().Values.Get<int32_t>("AutoSpinsRemaining"), 10);
    EXPECT_TRUE(IsAutoSpinning(stage.Game()));
    StopAutoSpins(stage.Game());
    EXPECT_FALSE(IsAutoSpinning(stage.Game()));
}

TEST_F(BetsTest, ButtonsDoNothingOnceTheirStrategiesAreDestroyed) {
    for (const char* name : {"Steps", "MaxBet", "Counts"}) // scripts can destroy strategies
        stage.world.DestroyNow(stage.Get<AViewStrategy>(name).Owner());
    for (const char* button : {"More", "Less", "Most", "Ten"}) Tap(button);
    EXPECT_EQ(Bet() + events, "BET: 100");
}

} // namespace
} // namespace ZodaDerira2::Testing
