#include "engine/device/Files.h"
#include "engine/testing/Pictures.h"
#include "engine/ui/Label.h"
#include "slots/bonus/boost/BetTierController.h"
#include "slots/controls/spin/AutoSpins.h"
#include "slots/controls/spin/SpinButtonStrategy.h"
#include "slots/game/StoredValues.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

using namespace Strategies;

constexpr const char* cSpinButton = "Panel/GameRoot/StrategyNode/SpinButton";
constexpr const char* cBet = "Panel/GameRoot/StrategyNode/Betsicle";

// A slot machine without reels. It has a spin button, a bet control, and sequences that pay for spins and request them
// from the host.
struct TouchedMachine {
    TouchedMachine()
        : stage(R"({
        "GameData": {"EndpointKey": "Test", "ShouldUseCostDescription": true},
        "Models": {"ModelStrategies": ["CostDescriptionModelStrategy CostDescription", "SpinMetaDataModelStrategy",
                                       "BoostTierModelStrategy", "SpinModelStrategy", "FreeSpinStateModelStrategy F",
                                       "SymbolOrFreeSpinPickModelStrategy Pick"],
                   "Triggers": ["FreeWon F/NumFreeSpins 1-9", "PickWon Pick"]},
        "Stages": {"Entry": {"Strategies": {
            "Corner": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter", "Offset": "0,150"}},
            "Bottom": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter", "Offset": "0,330"}},
            "Wait": {"Type": "SpinButtonSpinState",
                     "MetaData": {"SpinText": "SPIN", "EffectBundleName": "test", "EffectPathName": "Spark"}},
            "Auto": {"Type": "SpinButtonAutoSpinState", "MetaData": {"StateName": "auto"}},
            "Free": {"Type": "SpinButtonFreeSpinState", "MetaData": {"StateName": "free", "ButtonColor": "162,53,255"}},
            "Button": {"Type": "SpinButtonStrategy",
                       "Strategies": {"AttachToAnchor": "Corner", "SpinButtonStates": ["Wait", "Auto", "Free"]}},
            "Bet": {"Type": "UIBetsicleAdapterStrategy", "Strategies": {"AttachToAnchor": "Bottom"},
                    "MetaData": {"BundleName": "_common/zodaderira2", "AssetPath": "Prefabs/Betsicle/Betsicle"}},
            "GoesOn": {"Type": "AutoSpinStateEvaluation"},
            "Main": {"Type": "MainViewAdapterStrategy"}, "Network": {"Type": "NetworkAdapter"}},
          "States": {
            "InitState": {"EnterSequence": ["wait Button Init", "wait Bet Init", "wait Main InitBetSelection",
                                            "call Button SetSpinButtonState spin"],
                          "Transition": {"OnSpin": "Pay", "OnAutoSpin": "PayAuto"}},
            "Idle": {"EnterSequence": ["call Button SetSpinButtonState spin", "call Button Enable"],
                     "Transition": {"OnSpin": "Pay", "OnAutoSpin": "PayAuto"}},
            "Pay": {"EnterSequence": ["wait Main SpendCredits OnPaid OnTooDear"],
                    "Transition": {"OnPaid": "Spin", "OnTooDear": "Idle"}},
            "Spin": {"EnterSequence": ["wait Network Spin", "call Button SetSpinButtonState spin",
                                       "call Network EvaluateTrigger OnFree FreeWon"],
                     "Transition": {"OnSpin": "Pay", "OnAutoSpin": "PayAuto", "OnFree": "Free"}},
            "Free": {"EnterSequence": ["call Button SetSpinButtonState free", "call Button DecrementAmount",
                                       "wait Network FreeSpin", "call Button Spin"],
                     "Transition": {"OnSpin": "Free", "OnOutcomeReceivedComplete": "Free", "OnFreeSpinComplete": "Idle"}},
            "PayAuto": {"EnterSequence": ["call Button SetSpinButtonState auto", "wait Main SpendCredits OnPaid OnTooDear"],
                        "Transition": {"OnPaid": "SpinAuto", "OnTooDear": "Idle"}},
            "SpinAuto": {"EnterSequence": ["wait Network Spin", "wait Network Wait 0.5",
                                           "call Network EvaluateTrigger OnFree FreeWon",
                                           "call Network EvaluateTrigger OnPick PickWon", "call Button Spin"],
                         "Transition": {"OnOutcomeReceivedComplete": "PayAuto", "OnAutoSpinComplete": "Idle",
                                        "OnFree": "Intro", "OnPick": "Idle",
                                        "OnSpin": "Pay", "OnAutoSpin": "PayAuto"}},
            "Intro": {"EnterSequence": ["call Button SetSpinButtonState spin", "call Button Enable"],
                      "Transition": {"OnSpin": "FreeAuto", "OnAutoSpin": "FreeAuto"}},
            "FreeAuto": {"EnterSequence": ["call Button SetSpinButtonState free", "call Button DecrementAmount",
                                           "wait Network FreeSpin", "call Button Spin"],
                         "Transition": {"OnOutcomeReceivedComplete": "FreeAuto", "OnFreeSpinComplete": "FreeDone"}},
            "FreeDone": {"EnterSequence": ["call Button SetSpinButtonState spin", "call Button Enable",
                                           "wait GoesOn Evaluate OnAutoSpin"],
                         "Transition": {"OnSpin": "Pay", "OnAutoSpin": "PayAuto"}}}}}})",
                [](SlotStage& prepared) {
                    prepared.Host->Templates["test/Spark"] = prepared.ReadTemplate(R"({"name": "Spark"})");
                    prepared.Host->Replies.Add("test/state", R"({
                        "CostDescription": {"CostToPlay": 100}, "ValidPaylineWagers": [1, 2, 5, 10, 20, 50],
                        "BetBoostTierInfos": [{"Tier": 3, "MinTotalWager": 5000, "Description": "b"},
                            {"Tier": 1, "MinTotalWager": 100, "Description": "None"},
                            {"Tier": 2, "MinTotalWager": 1000, "Description": "a"}]})");
                    prepared.Host->Replies.Add("test/spin", R"({"TotalPayout": 0})");
                    prepared.Host->Balance = 2600;
                }) {
        const auto logEvent = [&](EventName event, const char* what) {
            stage.Api.RegisterEvent(event, [this, what](const Value& data) {
                events += what + (data.Is<std::string>() ? data.As<std::string>() : "") + " ";
            });
        };
        logEvent(CoreEvents::CHANGE_STATE, "");
        logEvent(CoreEvents::BETBOOSTER_ONCURRENTTIERCHANGED, "tier");
        logEvent(ArtEvent::FREESPIN_LEAVE, "leave");
        stage.Player().Play(0.5);
        events.clear();
    }
    std::string Bet() { return stage.Player().Get<Label>(std::string(cBet) + "/Panel/Bet")._text; }
    void Tap(const std::string& path) {
        stage.Player().Tap(path);
        stage.Play(0.2);
    }
    size_t Spins() const { return stage.Host->Requests.size() - 1; } // the first request was the one for the state

    std::string events;
    SlotStage stage;
};
struct SpinByTouchTest : testing::Test, TouchedMachine {};

TEST_F(SpinByTouchTest, TheBetIsChosenAndPaid) {
    EXPECT_EQ(Bet(), "BET: 2,000");
    EXPECT_EQ(stage.Game().Service<BetTierController>().Tiers().at(1)._tierId, 1);
    EXPECT_TRUE(LooksLike(InProject("Tests/pictures/slot-controls.png"), stage.Picture()));

    Tap(std::string(cBet) + "/Plus");
    EXPECT_EQ(Bet(), "BET: 5,000");
    Tap(cSpinButton); // the player can't afford this bet
    EXPECT_EQ(events, "tier OnSpin OnTooDear ");
    EXPECT_EQ(Spins(), 0u);
    EXPECT_EQ(stage.Host->Balance, 2600);

    Tap(std::string(cBet) + "/Minus");
    Tap(cSpinButton);
    EXPECT_EQ(Spins(), 1u);
    EXPECT_EQ(stage.Host->Balance, 600);
    const SceneObject& button = stage.Player().Find(cSpinButton);
    ASSERT_TRUE(button.Find("EffectObject") && button.Find("EffectInstance"));
    EXPECT_TRUE(!button.Find("EffectObject")->IsActive() && button.Find("EffectInstance")->IsActive());

    stage.Api.DispatchEvent(CoreEvents::LOCK_UI_CONTROLS);
    events.clear();
    Tap(std::string(cBet) + "/Minus");
    Tap(cSpinButton);
    EXPECT_EQ(Bet() + events, "BET: 2,000");
}

TEST_F(SpinByTouchTest, FreeSpinsUseTheBetInTheReply) {
    SetLong(*stage.Game().Stored, "cachedLastBet", -1); // -1 means that no bet is stored
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0, "F": {"NumFreeSpins": 3, "RequiredWager": 1000}})";
    int sent = 0;
    std::string bets;
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED, [&](const Value&) {
        static constexpr const char* cPayouts[] = {"100", "250", "0", "0"};
        stage.Host->Replies["test/spin"] = std::string(R"({"TotalPayout": )") + cPayouts[sent++] + "}";
        bets += Bet() + " ";
    });
    stage.Player().Tap(cSpinButton);
    stage.Play(1);
    EXPECT_EQ(events,
              "OnSpin OnPaid OnFree OnOutcomeReceivedComplete OnOutcomeReceivedComplete OnFreeSpinComplete leave ");
    EXPECT_EQ(bets, "BET: 2,000 BET: 1,000 BET: 1,000 BET: 1,000 ");
    ASSERT_EQ(Spins(), 4u);
    for (size_t spin = 2; spin <= 4; ++spin)
        EXPECT_EQ(JsonValue::Parse(stage.Host->Requests[spin].PostData)["FSRT"].ToJson(), Format("[{0},3]", 4 - spin));
    EXPECT_EQ(stage.Game().Values.Get<int64_t>("FreeSpinTotalWinAmount"), 350);
    EXPECT_EQ(stage.Game().Values.Get<int32_t>("FreeSpinsRemaining"), -1);
    EXPECT_EQ(Bet(), "BET: 2,000");
    EXPECT_FALSE(stage.Game().Stored->Has("cachedLastBet"));
    EXPECT_EQ(stage.Host->Balance, 600);
}

TEST_F(SpinByTouchTest, AFreeSpinWithoutAnAnswerIsTriedAgain) {
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0, "F": {"NumFreeSpins": 2, "RequiredWager": 1000}})";
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED, [&](const Value&) { stage.Host->Replies.Clear(); });
    stage.Player().Tap(cSpinButton);
    stage.Play(6);
    EXPECT_EQ(events, "OnSpin OnPaid OnFree ");
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 100})";
    stage.Player().Press(cSpinButton); // holding the button doesn't start auto spins during free spins
    stage.Play(1.1);
    stage.Player().Release();
    stage.Player().Tap(cSpinButton);
    stage.Play(0.2);
    EXPECT_FALSE(IsAutoSpinning(stage.Game())) << "a tap must start only one spin";
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 100})";
    stage.Play(6);
    stage.Player().Tap(cSpinButton);
    stage.Play(0.2);
    std::string requested;
    for (size_t spin = 2; spin < stage.Host->Requests.size(); ++spin)
        requested += JsonValue::Parse(stage.Host->Requests[spin].PostData)["FSRT"].ToJson();
    EXPECT_EQ(requested, "[1,2][1,2][0,2][0,2]");
    EXPECT_EQ(Bet(), "BET: 2,000");
}

TEST_F(SpinByTouchTest, AnAnsweredFreeSpinCountsEvenIfALaterRequestFails) {
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0, "F": {"NumFreeSpins": 2, "RequiredWager": 1000}})";
    std::vector<int32_t> left;
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED, [&](const Value&) {
        stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0})";
        if (Spins() == 3) stage.Call("Button SetSpinButtonState auto");
        stage.Api.DispatchEvent(CoreEvents::NETWORK_REQUEST_FAILED); // as if a script's request had failed
        left.push_back(stage.Game().Values.Get<int32_t>("FreeSpinsRemaining"));
    });
    stage.Player().Tap(cSpinButton);
    stage.Play(1);
    EXPECT_THAT(left, testing::ElementsAre(0, 1)) << "after the first of two free spins, one must be left";
    stage.Player().Tap(cSpinButton);
    stage.Play(1);
    EXPECT_EQ(Bet(), "BET: 2,000") << "after the last free spin, the player's own bet must be restored";
    EXPECT_TRUE(events.ends_with("OnFreeSpinComplete leave ")) << events;
}

TEST_F(SpinByTouchTest, FreeSpinsWonByTheLastOneFollowEvenIfARequestFails) {
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0, "F": {"NumFreeSpins": 1, "RequiredWager": 1000}})";
    stage.Api.RegisterEvent(CoreEvents::SPIN_RESULT_RECEIVED, [&](const Value&) {
        // As if a script's request had failed.
        if (Spins() == 2) stage.Api.DispatchEvent(CoreEvents::NETWORK_REQUEST_FAILED);
    });
    stage.Player().Tap(cSpinButton);
    stage.Play(1);
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0})";
    stage.Player().Tap(cSpinButton);
    stage.Play(1);
    ASSERT_EQ(Spins(), 3u);
    EXPECT_EQ(JsonValue::Parse(stage.Host->Requests.back().PostData)["FSRT"].ToJson(), "[0,2]");
}

TEST_F(SpinByTouchTest, HoldingTheButtonStartsAutoSpins) {
    stage.Host->Balance = 11'000;
    stage.Player().Press(cSpinButton);
    stage.Player().Drag({0, 300}); // the player slides the finger off the button, to cancel the press
    stage.Play(1.1);
    stage.Player().Release();
    EXPECT_EQ(events, "");
    stage.Player().Press(cSpinButton);
    stage.Player().Drag({105, 0}); // to the button's rim, which has moved inwards because the button shrinks
    stage.Play(0.75);
    EXPECT_EQ(events, "");
    stage.Play(0.1);
    EXPECT_EQ(events, "OnAutoSpin OnPaid ");
    stage.Player().Release();
    stage.Play(0.6);
    EXPECT_EQ(events, "OnAutoSpin OnPaid OnOutcomeReceivedComplete OnPaid ");
    const Screen& screen = Screen::Of(stage.world.Root());
    EXPECT_TRUE(screen.StaysAwake);
    stage.Player().Press(cSpinButton);
    stage.Play(1.05);
    EXPECT_TRUE(IsAutoSpinning(stage.Game())) << "a press mustn't end auto spins before the finger is lifted";
    stage.Player().Release();
    stage.Play(2);
    EXPECT_EQ(stage.Host->Balance, 3000);
    EXPECT_TRUE(events.ends_with("OnPaid OnAutoSpinComplete "));
    EXPECT_FALSE(screen.StaysAwake);
    Tap(cSpinButton);
    EXPECT_TRUE(events.ends_with("OnSpin OnPaid "));

    stage.Play(0.5);
    stage.Call("Button SetSpinButtonState auto");
    EXPECT_TRUE(screen.StaysAwake);
    stage.Api.DestroyGame();
    stage.Play(0.1);
    EXPECT_FALSE(screen.StaysAwake);
}

// The player can afford four spins. A press during auto spins ends them after the current spin.
TEST(SpinButtonTest, ATapStartsOneSpinAndHoldingStartsAutoSpins) {
    constexpr const char* cPlain = R"({"TotalPayout": 0})";
    const auto hold = [](TouchedMachine& machine) {
        machine.stage.Player().Press(cSpinButton);
        machine.stage.Play(1.1);
        machine.stage.Player().Release();
    };
    const auto tap = [](TouchedMachine& machine) { machine.Tap(cSpinButton); };
    const auto holdAndTap = [&](TouchedMachine& machine) { hold(machine), tap(machine); };
    const auto holdTwice = [&](TouchedMachine& machine) { hold(machine), hold(machine); };
    const auto afterAutoSpin = [&](TouchedMachine& machine, const char* outcome) {
        machine.stage.Host->Replies["test/spin"] = outcome;
        hold(machine);
        machine.stage.Play(1);
        machine.stage.Host->Replies["test/spin"] = cPlain;
    };
    const struct {
        const char* name;
        std::function<void(TouchedMachine&)> begin;
        size_t tapped, held, heldAndTapped, heldTwice; // expected number of spins after each kind of press
    } cSituations[] = {
        {"at rest", [](TouchedMachine&) {}, 1, 4, 1, 3},
        {"after a pick",
         [&](TouchedMachine& machine) {
             afterAutoSpin(machine, R"({"TotalPayout": 0, "Pick": {"Primary": {"Sym": [1]}, "Alternates": []}})");
         },
         1, 4, 1, 3},
        {"before a free spin",
         [&](TouchedMachine& machine) {
             afterAutoSpin(machine, R"({"TotalPayout": 0, "F": {"NumFreeSpins": 1, "RequiredWager": 1000}})");
         },
         5, 5, 2, 4},
        {"after a lost answer",
         [&](TouchedMachine& machine) {
             machine.stage.Host->Replies.Clear();
             hold(machine);
             machine.stage.Play(0.5);
             machine.stage.Host->Replies["test/spin"] = cPlain;
         },
         1, 4, 1, 4},
    };
    for (const auto& situation : cSituations) {
        const struct {
            const char* name;
            std::function<void(TouchedMachine&)> press;
            size_t spins;
        } cPresses[] = {{"tapped", tap, situation.tapped},
                        {"held", hold, situation.held},
                        {"held and tapped", holdAndTap, situation.heldAndTapped},
                        {"held twice", holdTwice, situation.heldTwice}};
        for (const auto& [name, press, spins] : cPresses) {
            SCOPED_TRACE(Format("{0} {1}", name, situation.name));
            TouchedMachine machine;
            machine.stage.Host->Balance = 100'000;
            situation.begin(machine);
            machine.stage.Host->Balance = 8000;
            const size_t before = machine.Spins();
            press(machine);
            machine.stage.Play(12);
            EXPECT_EQ(machine.Spins() - before, spins);
        }
    }
}

// If a player leaves during free spins, a stored bet remains. Later free spins must not restore that bet.
TEST_F(SpinByTouchTest, FreeSpinsNeverRestoreTheBetOfAnEarlierVisit) {
    SetLong(*stage.Game().Stored, "cachedLastBet", 100);
    stage.Host->Balance = 9000;
    Tap(cSpinButton);
    stage.Host->Replies["test/spin"] = R"({"TotalPayout": 0, "F": {"NumFreeSpins": 1, "RequiredWager": 1000}})";
    Tap(cSpinButton);
    stage.Play(1);
    EXPECT_EQ(Bet(), "BET: 2,000");
}

TEST(SpinButtonTest, StopsTheReelsAndShowsSpinAgainAfterAFailure) {
    ReelMachine machine(R"({"Strategies": {
            "Corner": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter", "Offset": "0,150"}},
            "Wait": {"Type": "SpinButtonSpinState"},
            "Stop": {"Type": "SpinButtonStopState", "MetaData": {"StateName": "stop"}, "Strategies": {"ReelSetStrategy": "Reels"}},
            "Button": {"Type": "SpinButtonStrategy",
                       "Strategies": {"AttachToAnchor": "Corner", "SpinButtonStates": ["Wait", "Stop"]}}},
        "States": {
            "Begin": {"EnterSequence": ["wait Reels Init", "wait Button Init", "call Button SetSpinButtonState spin"]},
            "Spin": {"EnterSequence": ["call Button SaveSpinButtonState", "call Button SetSpinButtonState stop",
                "call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin", "call Button SetSpinButtonState spin",
                "call Button Enable"]}}})");
    const auto face = [&] {
        for (const auto& each : machine.Player().Find(std::string(cSpinButton) + "/Faces").Children())
            if (each->IsActive()) return each->Name;
        return std::string();
    };
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[4, 0, 3], [1, 1, 2], [3, 4, 0]]})";
    machine.Player().Play(0.5);
    machine.Player().Tap(cSpinButton);
    EXPECT_EQ(face(), "Stop");
    machine.Play(0.3);
    machine.Player().Tap(cSpinButton);
    machine.Play(1);
    EXPECT_EQ(machine.Window(), "EAD BBC DEA");
    EXPECT_EQ(face(), "SpinHoldToAutoSpin");

    machine.Host->Replies.Clear();
    machine.Player().Tap(cSpinButton);
    machine.Play(0.1);
    EXPECT_EQ(face(), "SpinHoldToAutoSpin");
    machine.Host->Replies.Add("test/spin", R"({"ReelsBySymbolIndex": [[0, 0, 0], [1, 1, 1], [2, 2, 2]]})");
    machine.Play(6);
    machine.Player().Tap(cSpinButton);
    double seconds = 0; // duration of a spin
    for (; face() == "Stop"; seconds += 0.01) machine.Play(0.01);
    machine.Play(1);
    EXPECT_EQ(machine.Window(), "AAA BBB CCC");

    machine.Player().Tap(cSpinButton);
    machine.Play(seconds - 0.1);
    EXPECT_EQ(face(), "Stop");
    for (int32_t tap = 0; tap < 2; ++tap) machine.Player().Tap(cSpinButton), machine.Play(0.25);
    EXPECT_EQ(face(), "SpinHoldToAutoSpin") << "a double tap on STOP mustn't start the next spin";

    machine.Play(1);
    machine.Player().Tap(cSpinButton);
    machine.Play(seconds - 0.05);
    machine.Player().Press(cSpinButton);
    machine.Play(0.15);
    EXPECT_EQ(face(), "SpinHoldToAutoSpin") << "the reels must stop by themselves while the finger is on STOP";
    machine.Player().Release();
    machine.Player().Tap(cSpinButton);
    EXPECT_EQ(face(), "SpinHoldToAutoSpin") << "this is also a double tap on STOP";

    machine.Play(1);
    machine.Player().Tap(cSpinButton);
    machine.Play(seconds + 0.1);
    machine.Player().Tap(cSpinButton);
    EXPECT_EQ(face(), "SpinHoldToAutoSpin") << "the player meant STOP, which had just disappeared";
    machine.Play(0.2);
    machine.Player().Tap(cSpinButton);
    EXPECT_EQ(face(), "Stop") << "the player meant SPIN";
    while (face() == "Stop") machine.Play(0.01);
    const SceneObject& button = machine.Player().Find(cSpinButton);
    const Vec2 at = LocalToScreen(button, button.Area.Center());
    Pointer& input = Screen::Find(button)->Input;
    const size_t spins = machine.Host->Requests.size();
    for (int32_t taps = 0; taps < 4; ++taps) input.Press(0, at), input.Release(0, at);
    machine.clock.Advance(TimeSpan::FromSeconds(1)); // the phone hangs, and still shows STOP
    machine.Play(0.1);
    EXPECT_EQ(machine.Host->Requests.size(), spins) << "the player meant STOP";
    machine.Play(1);
    machine.Player().Tap(cSpinButton);
    machine.Play(seconds - 0.1);
    machine.Player().Tap(cSpinButton); // stops the reels
    machine.Play(0.25);
    machine.Player().Press(cSpinButton);
    machine.Play(1.1);
    EXPECT_TRUE(machine.Player().Find(cSpinButton).Get<SpinButton>()->AutoSpinActive)
        << "the player may hold the button right after a tap on STOP";
}

TEST(SpinButtonTest, CountsUpNewlyWonFreeSpins) {
    SlotStage stage(R"({"GameData": {"EndpointKey": "Test"},
        "Models": {"ModelStrategies": ["FreeSpinStateModelStrategy Scatter Scatter",
                                       "FreeSpinStateModelStrategy Lines Lines"]},
        "Stages": {"Entry": {"Strategies": {
            "Corner": {"Type": "AttachToAnchorStrategy", "MetaData": {"AnchorLocation": "LowerCenter", "Offset": "0,150"}},
            "Free": {"Type": "SpinButtonFreeSpinState", "MetaData": {"StateName": "free"}},
            "Skip": {"Type": "SpinButtonFreeSpinSkipState", "MetaData": {"StateName": "skip"}},
            "Button": {"Type": "SpinButtonStrategy",
                       "Strategies": {"AttachToAnchor": "Corner", "SpinButtonStates": ["Free", "Skip"]}},
            "Network": {"Type": "NetworkAdapter"}},
          "States": {"InitState": {"EnterSequence": ["wait Button Init", "wait Network Spin"]}}}}})",
                    [](SlotStage& prepared) {
                        prepared.Host->Replies.Add("test/state", "{}");
                        prepared.Host->Replies.Add("test/spin", R"({"Scatter": {"NumFreeSpins": 5},
                            "Lines": {"NumFreeSpins": 2}})");
                    });
    stage.Player().Play(0.5);
    stage.Game().Values.Set("FreeSpinsTotal", 12);
    stage.Game().Values.Set("TotalPayout", int64_t{500});
    const auto shown = [&] {
        std::string text;
        for (const auto& face : stage.Player().Find(std::string(cSpinButton) + "/Faces").Children()) {
            if (!face->IsActive()) continue;
            const SceneObject* number = face->Find("bottomText");
            text += face->Name + (number ? number->Get<Label>()->_text : "");
        }
        return text;
    };
    const auto begin = [&] {
        for (const char* step :
             {"Button SetSpinButtonState free", "Button SaveSpinButtonState", "Button SetSpinButtonState skip",
              "Skip IncrementFreeSpinsUsingModelName Scatter Lines"})
            stage.Call(step);
    };
    begin();
    EXPECT_EQ(shown(), "Skip");
    stage.Play(2.05);
    EXPECT_EQ(shown(), "FreeSpin5");
    stage.Play(0.6);
    EXPECT_EQ(shown(), "FreeSpin10");
    stage.Play(0.7);
    EXPECT_EQ(shown(), "Skip");

    begin();
    stage.Play(2.2);
    stage.Player().Tap(cSpinButton); // skips the count-up
    EXPECT_EQ(shown(), "FreeSpin10");

    begin();
    stage.Play(1);
    stage.Call("Skip IncrementFreeSpinsUsingModelName Scatter Lines"); // restarts the count-up
    stage.Play(1.5);
    EXPECT_EQ(shown(), "Skip");
    stage.Play(0.7);
    EXPECT_EQ(shown(), "FreeSpin6");
    stage.Call("Button SetSpinButtonState free"); // ends the count-up
    stage.Play(2);
    EXPECT_EQ(shown(), "FreeSpin12");

    auto& button = *stage.Player().Find(cSpinButton).Get<SpinButton>();
    button.Skip = button.ButtonTextObjects->Find("Stop"); // templates can set this field, too
    stage.Call("Button SetSpinButtonState skip");
    EXPECT_EQ(shown(), "Stop");
}

} // namespace
} // namespace ZodaDerira2::Testing
