#include "slots/reels/ReelMachine.h"
#include "slots/reels/ReelSpinNudgeBounceStrategy.h"
#include "slots/symbols/SubSymbolAdapterStrategy.h"
#include "slots/symbols/SwapSymbolStrategy.h"

// Tests for strategies that take part in a spin. Each test adds some of them to a slot machine.
namespace ZodaDerira2::Testing {
namespace {

void Spin(ReelMachine& machine, const char* reply, double seconds = 4) {
    machine.Play(0.3);
    machine.TakeEvents();
    machine.Host->Replies["test/spin"] = reply;
    machine.Send("OnSpin");
    machine.Play(seconds);
}

TEST(FeaturesTest, AnticipationDelaysTheLastReelUnlessItIsLocked) {
    ReelMachine machine(R"({"Strategies": {
        "Free": {"Type": "ValidateReelLockStrategy"},
        "Hope": {"Type": "ReelSetAnticipationStrategy", "MetaData": {"SymbolName": "E", "ValidIndices": 1,
                 "AnticipationDelay": 1, "AnticipationSoundName": "Hope"},
                 "Strategies": {"ValidateAnticipationStrategy": "Free"}},
        "Reels": {"Strategies": {"ReelSetAnticipationStrategies": "Hope"}}}})");
    machine.Host->Templates.Add("_tolvanex/_common/zodaderira2/Prefabs/Reels/AnticipationWinEffect White",
                                New<SceneObject>());
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "ReelColumnLockModelStrategy"}});
    Spin(machine, R"({"ReelsBySymbolIndex": [[4, 0, 0], [0, 4, 0], [0, 0, 4]], "PossibleColumnLocks": []})", 2.2);
    const std::string seen = machine.TakeEvents();
    EXPECT_TRUE(seen.ends_with("stop1 soundHope ")) << seen;
    machine.Play(0.5);
    EXPECT_TRUE(machine.TakeEvents().starts_with("stopping2 "));
    machine.Play(2);
    Spin(machine, R"({"ReelsBySymbolIndex": [[4, 0, 0], [0, 4, 0], [0, 0, 4]], "PossibleColumnLocks": [[], [], [2]]})");
    EXPECT_THAT(machine.TakeEvents(), testing::Not(testing::HasSubstr("soundHope")))
        << "locked reels play no anticipation sound";
}

TEST(FeaturesTest, RemapsReplaceTheShownSymbols) {
    ReelMachine machine(R"({"MetaData": {"TransformSymbolName": ["B"]}, "Strategies": {
        "Changes": {"Type": "SymbolRemaps"}, "Pairs": {"Type": "GenericSymbolRemaps"},
        "Symbols": {"Strategies": {"CommonSubStrategies": ["Changes", "Pairs"]}}}})");
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "TransformSymbolModelStrategy"}});
    machine.Game().Values.Set("SymbolTransformations", std::vector<Vec2>{{3, 0}});
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 1, 2], [1, 3, 1], [2, 2, 2]], "TransformSymbolTargetIndex": 4})");
    EXPECT_EQ(machine.Window(), "AEC EAE CCC");
    machine.Get<Strategies::SlotSymbolConfiguration>("Symbols").SetIgnoredSubStrategies({"Pairs"});
    EXPECT_EQ(machine.Get<Strategies::SlotSymbolStrategy>("Symbol00").GetSymbolName(3), "D");

    machine.Get<Strategies::SlotSymbolConfiguration>("Symbols").SetIgnoredSubStrategies({});
    for (const char* key : {"SymbolTransformations", "SymbolRemaps"}) machine.Game().Values.Set(key, "of another type");
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 2, 2], [3, 3, 3], [2, 2, 2]]})");
    EXPECT_EQ(machine.Window(), "ACC DDD CCC");

    machine.Game().Configuration.Transitions["Cover"] = {}; // the reels keep turning behind this transition
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[0, 1, 2], [3, 3, 3], [2, 2, 2]],
                                        "TransformSymbolTargetIndex": 4})";
    machine.Send("OnSpin");
    machine.Play(0.3);
    machine.Api.DispatchEvent(CoreEvents::CHANGE_STAGE, Words{"Nobody", "Cover"});
    machine.Play(3);
    EXPECT_EQ(machine.Window(), "AEC DDD CCC");
}

TEST(FeaturesTest, ListenersMayRemapASymbolBeforeItLands) {
    ReelMachine machine(R"({"Strategies": {"Pairs": {"Type": "GenericSymbolRemaps"},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Pairs"}}}})");
    machine.Api.RegisterEvent(ArtEvent::PRE_SYMBOL_LANDED, [&](const Value& place) {
        const bool isCenter = place.As<std::vector<int32_t>>() == std::vector<int32_t>{1, 1};
        machine.Game().Values.Set("SymbolTransformations", std::vector<Vec2>{{0, isCenter ? 4.0f : 0}});
    });
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 0, 0], [0, 0, 0], [0, 0, 0]]})");
    EXPECT_EQ(machine.Window(), "AAA AEA AAA");
}

TEST(FeaturesTest, LandedSymbolsAnimateSwapAndExpand) {
    ReelMachine machine(R"({"Strategies": {
        "Land": {"Type": "AnimateSymbolsInReelSubStrategy", "MetaData": {"SymbolsToAnimate": ["C"], "AudioName": "C",
                 "PlayAudioOncePerReel": true, "AnimationName": "Land", "UseChildAnimator": true},
                 "Strategies": {"AnimateOnLandingConditions": "Row"}},
        "Row": {"Type": "SymbolAtPositionsConditionStrategy", "MetaData": {"RowPositions": [0, 2]}},
        "Reel0": {"Strategies": {"SlotReelSubStrategies": "Land"}},
        "Tall": {"Type": "ExpandingSymbolStrategy", "MetaData": {"SymbolNames": ["D"], "ExpandedSymbolName": "T"}},
        "Reels": {"Strategies": {"SlotReelHighlightStrategies": "Tall"}}, "Symbols": {"MetaData": {"AdditionalSymbolNames": ["T0"]}},
        "Wilds": {"Type": "SwapSymbolStrategy", "Strategies": {"ReelSet": "Reels"},
                  "MetaData": {"SwapSymbolName": "E", "PostEffectsParentName": "Glow"}}}})");
    machine.Play(0.3);
    const Ref<SceneObject> glow = New<SceneObject>();
    glow->Name = "Glow";
    glow->SetActive(false);
    glow->SetParent(machine.Reels().SlotReelStrategies[2]->GetSlotSymbol(1)->SlotSymbolObject->Find("E"));
    const auto& reel = *machine.Reels().SlotReelStrategies[0];
    const auto animations = New<AnimatorController>();
    animations->States = {{"Idle"}, {"Land"}};
    for (const auto& symbol : reel.SlotSymbolStrategies)
        for (const char* look : {"A", "C"})
            symbol->SlotSymbolObject->Find(look)->Add<Animator>().SetController(animations);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "RevealOutcomesModelStrategy"}});
    Spin(machine, R"({"ReelsBySymbolIndex": [[2, 1, 2], [0, 0, 0], [1, 1, 1]],
                      "PossibleWildFeature": [{"PerReelRowIndicesForOverlay": [[], [2, 0], [1]]}]})");
    const std::string seen = machine.TakeEvents();
    EXPECT_NE(seen.find("land02 soundC stop0"), std::string::npos) << seen;
    EXPECT_EQ(reel.GetSlotSymbol(0)->ShownObject()->Get<Animator>()->State(), "Land");
    auto& wilds = machine.Get<Strategies::SwapSymbolStrategy>("Wilds");
    wilds.StartRoutine(wilds.SwapAllSymbolAssetsFromRevealOutcomeResult());
    machine.Play(0.1);
    EXPECT_EQ(machine.Window(), "CBC EAE BEB");
    EXPECT_TRUE(glow->IsActiveSelf());
    Spin(machine, R"({"ReelsBySymbolIndex": [[2, 1, 2], [0, 0, 0], [1, 3, 1]]})", 5);
    EXPECT_EQ(machine.Window(), "CBC AAA T0T1T2");
    machine.TakeEvents();
    machine.Send("OnSpin");
    for (int frame = 0; frame < 500 && machine.TakeEvents().find("end ") == std::string::npos; ++frame) machine.Frame();
    machine.Play(0.1);
    machine.Send("OnSpin"); // the next spin begins before the tall symbol appears
    for (int frame = 0; frame < 150; ++frame, machine.Frame()) EXPECT_EQ(machine.Window().find('T'), std::string::npos);
    machine.View().RemoveStrategy("Wilds"); // simulates a change of stage
    machine.Play(0.01);
    EXPECT_FALSE(glow->IsActiveSelf());
}

// A nudge moves a stopped reel by one symbol, down or up. A bounce does so while the reel is stopping.
TEST(FeaturesTest, NudgesAndBouncesMoveAReelByOneSymbol) {
    static constexpr const char* cReply = R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 0, 0], [0, 0, 0]],
        "SpinResultPaddingBefore": [[4, 3], [], []], "SpinResultPaddingAfter": [[3, 4], [], []], "PossibleNudge": [[1]]})";
    const auto play = [](const char* changes, bool nudges, bool stopsEarly = false) {
        ReelMachine machine(changes);
        machine.Play(0.3);
        machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "NudgeModelStrategy"}});
        Spin(machine, cReply, 0.1);
        auto& spin = machine.Get<Strategies::ReelSpinStrategy>("Spin0");
        if (stopsEarly) machine.Get<Strategies::ReelSpinNudgeBounceStrategy>("Spin0").OnSlampStop({});
        machine.Play(4);
        if (nudges) spin.StartRoutine(spin.Nudge());
        machine.Play(1);
        std::string shown;
        for (const auto& symbol : machine.Reels().SlotReelStrategies[0]->SlotSymbolStrategies)
            shown += symbol->CurrentSymbolName;
        return shown;
    };
    EXPECT_EQ(play("{}", false), "DABCD");
    EXPECT_EQ(play("{}", true), "EDABC");
    EXPECT_EQ(play(R"({"Strategies": {"Turning": {"MetaData": {"InvertNudging": true}}}})", true), "ABCDE");
    for (const bool stopsEarly : {false, true})
        EXPECT_EQ(play(R"({"Strategies": {"Spin0": {"Type": "ReelSpinNudgeBounceStrategy"}}})", false, stopsEarly),
                  "ABCDE");
}

// A typo or a malicious script may result in huge counts. Without limits, each count below would block the machine for
// minutes or exhaust the memory.
TEST(FeaturesTest, HugeCountsDontBlockTheMachine) {
    ReelMachine machine(R"({"Strategies": {
        "Turning": {"MetaData": {"SpinResultPaddingBeforeCount": 2147483647, "SpinResultPaddingAfterCount": 2147483647,
                                 "MiddleSpinTime": 0.01}},
        "Spin0": {"Type": "ReelSpinNudgeBounceStrategy",
                  "MetaData": {"NumberOfFullBounces": 2147483647, "HalfBounceDuration": 0}},
        "Over": {"Type": "OverlayControllerStrategy"},
        "Sticky": {"Type": "StickySymbolStrategy", "MetaData": {"NumberOfReels": 2147483647},
                   "Strategies": {"OverlayController": "Over"}},
        "Blink": {"Type": "ZanbaraSymbolBlink",
                  "MetaData": {"SymbolNames": ["All"], "BlinkCount": 2147483647, "BlinkFadeOutDuration": 0,
                               "BlinkFadeInDuration": 0, "BlinkFadeOutHoldDuration": 0, "BlinkFadeInHoldDuration": 0}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Blink"}}}})");
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "NudgeModelStrategy"}});
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 0, 0], [0, 0, 0]], "PossibleNudge": [[1]]})", 10);
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));
    machine.Call("Sticky CleanUp");
    machine.Call("Reel0 UpdateOutcomesSymbolsCount 0 2147483647 2147483647");
    const auto& reel = machine.Reels().SlotReelStrategies[0];
    EXPECT_EQ(reel->VisibleSymbols().size() + reel->NotVisibleSymbols().size(), 5u);
    reel->GetSlotSymbol(0)->ShowHighlight();
    machine.Play(0.1);
}

TEST(FeaturesTest, LockedReelsShowTheOverlaySymbol) {
    ReelMachine machine(R"({"Strategies": {
        "Wilds": {"Type": "SwapSymbolStrategy"},
        "Swap": {"Type": "ReelOverlaySymbolSwapSubStrategy", "MetaData": {"SymbolName": "E", "SwapOnHide": false},
                 "Strategies": {"ReelSetStrategy": "Reels", "SwapSymbolStrategy": "Wilds"}},
        "Locks": {"Type": "ReelOverlayStrategy", "Strategies": {"ReelOverlaySubStrategies": "Swap"}}},
        "States": {"Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                              "wait Locks Run"]}}})");
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "ReelColumnLockModelStrategy"}});
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 0, 0], [1, 1, 1], [2, 2, 2]], "PossibleColumnLocks": [[], [2], []]})");
    EXPECT_EQ(machine.Window(), "AAA EEE CCC");
}

TEST(FeaturesTest, SubSymbolsAppearAtThePositionsInTheReply) {
    ReelMachine machine(R"({"Strategies": {
        "Allocator": {"Type": "SubSymbolAllocatorAdapterStrategy", "Strategies": {"ReelSet": "Reels"}},
        "Badges": {"Type": "SubSymbolAdapterStrategy", "Strategies": {"SubSymbolAllocatorAdapter": "Allocator"},
                   "MetaData": {"BundleNameForAssets": "test", "SymbolPaths": ["One", "Two"], "FakeSymbolChance": 0}},
        "Overlay": {"Type": "SubSymbolOverlayStrategy", "Strategies": {"SubSymbolAdapter": "Badges"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": "Overlay"}},
        "Cover": {"Type": "SlotSymbolStrategy", "Strategies": {"ConfigurationData": "Symbols"}}},
        "States": {"Begin": {"EnterSequence": ["call Badges WaitAssetsLoad", "wait Badges LoadAssets",
                                               "call Allocator Init", "wait Reels Init"]},
                   "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin",
                                              "call Allocator SpinResultRecieved", "wait Reels StopSpin"]}}})");
    for (const char* name : {"One", "Two"}) {
        const auto look = New<SceneObject>();
        look->Name = name;
        machine.Host->Templates.Add(std::string("test/") + name, look);
    }
    machine.Play(0.3);
    machine.Game().Models.Configure({.ModelStrategies = {"SpinModelStrategy", "SubsymbolSpinModelStrategy"}});
    const auto badges = [&] {
        std::string shown;
        for (const auto& reel : machine.Reels().SlotReelStrategies)
            for (const auto* symbol : reel->VisibleSymbols())
                for (const char* name : {"One", "Two"})
                    if (const auto* badge = symbol->SlotSymbolObject->Find(name); badge && badge->IsActive())
                        shown += name + std::to_string(symbol->ReelIndex) + std::to_string(symbol->RowIndex) + " ";
        return shown;
    };
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 0, 0], [0, 0, 0], [0, 0, 0]],
                      "SubSymbols": [[-1, 1, -1], [-1, -1, -1], [0, -1, 1]]})");
    EXPECT_EQ(badges(), "Two01 One20 Two22 ");
    auto& cover = machine.Get<Strategies::SlotSymbolStrategy>("Cover"); // a symbol over the reels, not on one of them
    cover.SlotSymbolObject = &machine.Add("Cover", &machine.View().Owner());
    cover.Init(nullptr);
    cover.DisplaySymbol("A", 2, 0, true);
    EXPECT_TRUE(cover.SlotSymbolObject->Find("One"));
    cover.Clear();
    machine.Host->Delay = 0.1;
    auto& adapter = machine.Get<Strategies::SubSymbolAdapterStrategy>("Badges");
    for (const Words& paths : {Words{"One"}, {"One", "Two", "One", "Two"}}) { // as if a script changed SymbolPaths
        adapter.GetType().FindField("SymbolPaths")->Write(Place(adapter), paths);
        machine.Call("Badges LoadAssets", 0.05);
    }
    machine.Host->Delay = 0;
    Spin(machine, R"({"ReelsBySymbolIndex": [[0, 0, 0], [0, 0, 0], [0, 0, 0]], "SubSymbols": [[], [0], []]})");
    EXPECT_EQ(badges(), "One10 ");

    auto& places = machine.Game().Service<SubSymbolAllocator>();
    EXPECT_TRUE(places.ControllerAt({1, 0}));
    EXPECT_FALSE(places.ControllerAt({0, 1}));
    for (const auto& [allotted, expected] : {std::pair(2, 2), {0, 0}, {99, 9}}) { // only 9 symbols are visible
        places.SpinResultsReceived(allotted);
        int32_t drawn = 0;
        for (int32_t place = 0; place < 15; ++place) drawn += places.ShouldShowSymbol({place / 5, place % 5});
        EXPECT_EQ(drawn, expected);
    }
}

TEST(FeaturesTest, SymbolsStayVisibleWithoutASubSymbolAdapter) {
    ReelMachine machine(R"({"Strategies": {"Badge": {"Type": "BetBoosterOverlaySubStrategy"},
                                           "Symbols": {"Strategies": {"CommonSubStrategies": "Badge"}}}})");
    machine.Play(0.3);
    EXPECT_EQ(machine.Window(), "ABC BCD CDE");
}

TEST(FeaturesTest, PooledSymbolsHoldOnlyTheShownObject) {
    ReelMachine machine(R"({"Strategies": {
        "Pool": {"Type": "SlotSymbolsPoolManagerStrategy", "Tags": {"SlotSymbolsTemplate": "Looks"}, "MetaData": {"StartingSymbolsPerPool": 1}},
        "Symbol00": {"Type": "SlotSymbolPooledStrategy", "Strategies": {"SymbolsPoolMngr": "Pool"}},
        "Symbol01": {"Type": "SlotSymbolPooledStrategy", "Strategies": {"SymbolsPoolMngr": "Pool"}}},
        "States": {"Begin": {"EnterSequence": ["call Pool Init", "wait Reels Init"]}}})");
    Spin(machine, R"({"ReelsBySymbolIndex": [[1, 1, 1], [0, 0, 0], [1, 1, 1]]})");
    for (const char* name : {"Symbol00", "Symbol01"}) {
        const auto& symbol = machine.Get<Strategies::SlotSymbolStrategy>(name);
        ASSERT_EQ(symbol.SlotSymbolObject->Children().size(), 1u);
        EXPECT_EQ(symbol.SlotSymbolObject->Children()[0]->Name, symbol.CurrentSymbolName);
    }
}

} // namespace
} // namespace ZodaDerira2::Testing
