#include "runtime/tasks/UnseenFailures.h"
#include "runtime/text/Format.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cSpin =
    R"({"ReelsBySymbolIndex": [[4, 0, 3], [1, 1, 2], [3, 4, 0]],
        "SpinResultPaddingBefore": [[2], [0], [1]], "SpinResultPaddingAfter": [[1], [4], [2]]})";

struct ReelSetTest : testing::Test {
    static std::string AllSymbols(const ReelMachine& machine, size_t reel) {
        std::string shown;
        float height = std::numeric_limits<float>::max();
        for (const auto& symbol : machine.Reels().SlotReelStrategies.at(reel)->SlotSymbolStrategies) {
            EXPECT_LT(symbol->LocalPosition().y, height);
            height = symbol->LocalPosition().y;
            shown += symbol->CurrentSymbolName;
        }
        EXPECT_EQ(height, -200); // the lowest symbol is in its resting position
        return shown;
    }
};

TEST_F(ReelSetTest, StopsOnTheSymbolsInTheReply) {
    ReelMachine machine;
    machine.Play(0.3);
    EXPECT_EQ(machine.Window(), "ABC BCD CDE");
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Send("OnSpin");
    machine.Play(0.9);
    EXPECT_EQ(machine.TakeEvents(), "begin start0 start1 start2 mid ");
    machine.Play(0.2);
    EXPECT_EQ(machine.TakeEvents(), "stopping0 ");
    machine.Play(2);
    EXPECT_EQ(machine.TakeEvents(), "soundClack stopping1 land00 land01 land02 stop0 soundClack stopping2 "
                                    "land10 land11 land12 stop1 soundClack land20 land21 land22 stop2 end ");
    EXPECT_EQ(AllSymbols(machine, 0), "CEADB");
    EXPECT_EQ(AllSymbols(machine, 1), "ABBCE");
    EXPECT_EQ(AllSymbols(machine, 2), "BDEAC");
    EXPECT_EQ(machine.Reels().SlotReelStrategies[1]->SymbolCount("B"), 2);
    machine.Call("Reel1 UpdateOutcomesSymbolsCount 1 1"); // reduces the window to a single row
    EXPECT_EQ(machine.Reels().SlotReelStrategies[1]->SymbolCount("B"), 1);
}

// With IgnoreSpinModelOnInit, reels initially show the first symbols of their strips. The last reply may belong to
// another stage, such as one with two rows.
TEST_F(ReelSetTest, IgnoreSpinModelOnInitShowsTheReelStrips) {
    ReelMachine machine(R"({"Strategies": {"Reels": {"MetaData": {"IgnoreSpinModelOnInit": true}}}})");
    machine.Host->Replies["test/state"] = R"({"SymbolsAtIndexPosition": ["A", "B", "C", "D", "E"],
        "ValidPaylineWagers": [1], "ReelsBySymbolIndex": [[4, 3], [4, 3], [4, 3]]})";
    machine.Start();
    machine.Play(0.3);
    EXPECT_EQ(machine.Window(), "ABC ABC ABC");
}

TEST_F(ReelSetTest, SpinsFinishWhenAListenerOfReelStoppedThrows) {
    SetUnseenFailureHandler([](const std::exception_ptr&) {});
    ReelMachine machine;
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    machine.Api.RegisterEvent(CoreEvents::REEL_STOPPED,
                              [](const Value&) { throw InvalidOperationException("as the test wants"); });
    for (int spin = 0; spin < 2; ++spin) {
        machine.TakeEvents();
        machine.Send("OnSpin");
        machine.Play(3);
        EXPECT_TRUE(machine.TakeEvents().ends_with("end "));
    }
    SetUnseenFailureHandler({});
}

// A reel's sub-strategy that throws once: in DoSpinBeginning, ContinueSpin or DoSpinMiddle if `failing` is 0, 1 or 2.
struct FaultyPart final : Strategies::AReelSpinSubStrategy {
    static void Describe(DescriptionOf<FaultyPart>& type) { type.Base<AReelSpinSubStrategy>(); }
    Routine DoSpinBeginning(Strategies::ReelSpinStrategy&) override { return FailAt(0); }
    Routine ContinueSpin(Strategies::ReelSpinStrategy&) override { return FailAt(1); }
    Routine DoSpinMiddle(Strategies::ReelSpinStrategy&) override { return FailAt(2); }
    Routine FailAt(int moment) {
        if (moment == std::exchange(failing, moment == failing ? -1 : failing))
            throw InvalidOperationException("as the test wants");
        return Nothing();
    }
    int failing = -1;
};

TEST_F(ReelSetTest, SpinsFinishWhenASubStrategyThrows) {
    SetUnseenFailureHandler([](const std::exception_ptr&) {});
    ReelMachine machine;
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    auto& part = machine.Api.Owner().Add<FaultyPart>();
    machine.Get<Strategies::ReelSpinStrategy>("Spin1").SubStrategies.emplace_back(&part);
    for (const int moment : {0, 1, 2}) {
        part.failing = moment;
        machine.TakeEvents();
        machine.Send("OnSpin");
        machine.Play(3);
        EXPECT_EQ(part.failing, -1);
        EXPECT_TRUE(machine.TakeEvents().ends_with("end ")) << moment;
        EXPECT_EQ(machine.Window(), "EAD BBC DEA") << moment;
    }
    SetUnseenFailureHandler({});
}

TEST_F(ReelSetTest, SpinBackwardsTurnsAReelUpwards) {
    ReelMachine machine(R"({"Strategies": {"Spin1": {"MetaData": {"SpinBackwards": true}}}})");
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    machine.Send("OnSpin");
    machine.Play(3);
    EXPECT_EQ(AllSymbols(machine, 1), "ABBCE");
}

// Each step moves the symbols by the distance between the cells (100), not by SymbolPositionDelta (80).
TEST_F(ReelSetTest, SymbolsMoveByTheDistanceBetweenCells) {
    for (const char* backwards : {"false", "true"}) {
        ReelMachine machine(Format(R"({{"Strategies": {{"Turning": {{"MetaData": {{"SymbolPositionDelta": 80}}}},
                                        "Spin0": {{"MetaData": {{"SpinBackwards": {0}}}}}}}}})",
                                   backwards));
        machine.Host->Replies["test/spin"] = cSpin;
        machine.Play(0.3);
        machine.Send("OnSpin");
        machine.Play(0.4);
        std::vector<float> distances;
        for (float last = machine.Game().Tags.Get("Cell00")->Place.position.y; distances.size() < 30;) {
            machine.Play(0.01);
            const float height = machine.Game().Tags.Get("Cell00")->Place.position.y;
            distances.push_back(std::abs(height - std::exchange(last, height)));
        }
        std::erase_if(distances, [](float distance) { return distance > 300; }); // jumps to the other end of the column
        EXPECT_NEAR(std::ranges::max(distances), 20, 0.1) << backwards;
        EXPECT_NEAR(std::ranges::min(distances), 20, 0.1) << backwards;
    }
}

TEST_F(ReelSetTest, ASlamStopStopsAllReelsTogether) {
    ReelMachine machine;
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    machine.Reels().LockReel(1, true);
    machine.Send("OnSpin");
    machine.Play(0.05); // the reels are still winding up
    machine.TakeEvents();
    machine.Reels().ForceSlamStop();
    machine.Play(0.02);
    EXPECT_EQ(machine.TakeEvents(), "stopping0 stopping2 ");
    machine.Play(1);
    EXPECT_EQ(machine.Window(), "EAD BCD DEA");
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));
}

TEST_F(ReelSetTest, AReelLockedWhileTurningStillStopsInThatSpin) {
    ReelMachine machine;
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    for (int spin = 0; spin < 2; ++spin) {
        machine.TakeEvents();
        machine.Send("OnSpin");
        machine.Play(0.3);
        machine.Reels().LockReel(1, true);
        machine.Play(3);
        EXPECT_EQ(machine.Window(), "EAD BBC DEA");
        EXPECT_EQ(machine.TakeEvents().find("stop1") == std::string::npos, spin == 1);
    }
}

// After a failed request, the player spins again while the machine is still waiting (2 seconds) or later (6 seconds).
TEST_F(ReelSetTest, ReelsReturnToTheirPreviousSymbolsWhenTheRequestFails) {
    for (const double seconds : {2.0, 6.0}) {
        ReelMachine machine;
        machine.Play(0.3);
        machine.Send("OnSpin");
        machine.Play(seconds);
        EXPECT_TRUE(machine.TakeEvents().starts_with("begin start0 start1 start2 failed mid stopping0 "));
        EXPECT_EQ(machine.Window(), "ABC BCD CDE");
        EXPECT_TRUE(machine.Game().HasRequestFailed);
        machine.Host->Replies["test/spin"] = cSpin;
        machine.Send("OnSpin");
        machine.Play(7);
        EXPECT_EQ(machine.Window(), "EAD BBC DEA") << seconds;
    }
}

TEST_F(ReelSetTest, ReelsThatStartAfterASlamStopAlsoStop) {
    ReelMachine machine(R"({"Strategies": {"Reels": {"MetaData": {"StartSpinDelays": 0.3}}}})");
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    machine.Send("OnSpin");
    machine.Play(0.1);
    machine.Reels().ForceSlamStop();
    machine.Play(2);
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));
    EXPECT_EQ(machine.Window(), "EAD BBC DEA");
}

// A script can destroy strategies, end routines and replace lists at any time.
TEST_F(ReelSetTest, SpinsFinishWhenAScriptRemovesStrategies) {
    SetUnseenFailureHandler([](const std::exception_ptr&) {});
    ReelMachine machine(R"({"Strategies": {
        "Hope": {"Type": "ReelSetAnticipationStrategy"}, "Lion": {"Type": "OversizedSymbolStrategy"},
        "Bell": {"Type": "SendAnimationEventSymbolSubStrategy"}, "Horn": {"Type": "SendAnimationEventSymbolSubStrategy"},
        "Glow": {"Type": "SlotReelHighlightStrategy", "MetaData": {"SymbolNames": "All", "HighlightSoundName": "Glow"}},
        "Symbols": {"Strategies": {"CommonSubStrategies": ["Bell", "Horn"]}},
        "Reels": {"Strategies": {"ReelSetAnticipationStrategies": "Hope", "ReelLandingStrategies": "Lion",
                                 "SlotReelHighlightStrategies": ["Glow", "Glow"]}}}})");
    machine.Host->Replies["test/spin"] = cSpin;
    machine.Play(0.3);
    machine.Api.RegisterEvent(ArtEvent::SYMBOL_FREESPIN_TRIGGER, [&](const Value&) {
        for (const auto& symbol : machine.Reels().SlotReelStrategies[0]->SlotSymbolStrategies)
            symbol->SubStrategies = std::vector(symbol->SubStrategies.size() + 1, symbol->SubStrategies[0]);
    });
    machine.Api.RegisterEvent(CoreEvents::SOUND_EVENT, [&](const Value&) {
        auto& highlights = machine.Reels().SlotReelHighlightStrategies;
        highlights = std::vector(3, highlights[0]);
    });
    const auto spin = [&](double seconds) {
        machine.TakeEvents();
        machine.Send("OnSpin");
        machine.Play(seconds);
    };
    for (const char* name : {"Hope", "Lion"}) machine.View().RemoveStrategy(name);
    spin(3);
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));

    const RoutineId stop = machine.Api.StartRoutine(machine.Reels().StopSpin());
    machine.Play(0.1);
    machine.world.Routines.Stop(stop);
    machine.Play(1);
    spin(3);
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));

    spin(1.15);
    machine.View().RemoveStrategy("Spin0");
    machine.Play(3);
    EXPECT_TRUE(machine.TakeEvents().ends_with("end "));

    spin(1.6);
    machine.View().RemoveStrategy("Reels");
    machine.Play(1);
    SetUnseenFailureHandler({});
}

TEST_F(ReelSetTest, TallSymbolsFindTheirPiecesByName) {
    const TallSymbols tall({"A", "BIG_TOWER_1", "BIG_TOWER_0", "X_y"}, "_");
    EXPECT_EQ(*tall.PiecesOf(1), (std::vector{2, 1}));
    EXPECT_TRUE(tall.IsTear(1));
    EXPECT_FALSE(tall.IsTear(2));
    EXPECT_EQ(tall.PiecesOf(3), nullptr);
    const TallSymbols others({"A_1", "B-_0", "B-_1"}, "-_"); // each character of "-_" is a separator
    EXPECT_TRUE(others.IsTear(0));
    EXPECT_EQ(*others.PiecesOf(2), (std::vector{1, 2}));
}

// "GEM_1" could be a lower piece of a tall symbol. Reels keep spinning while their top symbol is such a piece.
TEST_F(ReelSetTest, ReelsStopIfAllTheirSymbolsAreNumbered) {
    ReelMachine machine(R"({"MetaData": {"ReelStrips": {"Strips": {
        "Reels": ["GEM_1,GEM_2", "GEM_1,GEM_2", "GEM_1,GEM_2"]}}}})");
    machine.Host->Replies["test/state"] = R"({"SymbolsAtIndexPosition": ["GEM_1", "GEM_2"], "ValidPaylineWagers": [1],
                                              "ReelsBySymbolIndex": [[0, 1, 0], [0, 1, 0], [0, 1, 0]]})";
    machine.Host->Replies["test/spin"] = R"({"ReelsBySymbolIndex": [[1, 1, 0], [1, 1, 1], [0, 0, 0]]})";
    machine.Start();
    machine.Play(0.3);
    machine.Send("OnSpin");
    machine.Play(4);
    EXPECT_EQ(machine.Window(), "GEM_2GEM_2GEM_1 GEM_2GEM_2GEM_2 GEM_1GEM_1GEM_1");
    EXPECT_TRUE(machine.Reels().SlotReelStrategies[2]->IsReelStopped());
}

TEST_F(ReelSetTest, UsePaddingConstantsAppliesToAllReels) {
    ReelMachine machine(R"({"Strategies": {
        "Other": {"Type": "ReelSpinConfiguration", "MetaData": {"UsePaddingConstantsSetter": false}}}})");
    machine.Play(0.3);
    EXPECT_EQ(machine.Reels().SlotReelStrategies[0]->BeforeOutcomeSymbolsCount, 0); // the reply has no padding
    machine.View().RemoveStrategy("Other");
    machine.Play(0.01);
    EXPECT_TRUE(machine.Get<Strategies::ReelSpinConfiguration>("Turning").UsePaddingConstants());
}

} // namespace
} // namespace ZodaDerira2::Testing
