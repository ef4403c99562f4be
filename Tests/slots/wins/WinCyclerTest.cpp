#include "slots/wins/WinCyclerStrategy.h"

#include "runtime/text/Format.h"
#include "runtime/types/Types.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Strategies {

// Records the calls of its methods. Showing a payline takes `ResolveSpeed` plus `WaitTime` seconds.
class WinNotes final : public AWinCyclerSubStrategy {
public:
    static void Describe(DescriptionOf<WinNotes>& type) {
        type.Base<AWinCyclerSubStrategy>();
        type.Constructor<>();
    }
    Routine ShowOutcomes() override { return Note("show"); }
    Routine HideOutcomes() override { return Note("hide"); }
    Routine EndCycleOutcomes() override { return Note("end"); }
    Routine HighlightSymbols(std::vector<ReelRow> places) override {
        std::string all = "all";
        for (const ReelRow& place : places) all += Format(" {0}{1}", place.reel, place.row);
        return Note(all);
    }
    Routine CycleScatterPayOutcome(SingleScatterPayModelStrategy win) override {
        return Note(Format("scatter{0}", win.Chips));
    }
    Routine CyclePaylineOutcome(PaylineWin win) override {
        co_await Note(Format("line{0}", win.line));
        co_await TimeSpan::FromSeconds(ResolveSpeed + WaitTime);
        co_await Note("dark");
    }

    std::string Notes;

private:
    Routine Note(std::string call) {
        Notes += call + "; ";
        co_return;
    }
};

} // namespace ZodaDerira2::Strategies

namespace ZodaDerira2::Testing {
namespace {

constexpr const char* cTwoLines = R"({"ReelsBySymbolIndex": [[0, 1, 2], [0, 1, 2], [0, 1, 2]],
                                      "PLW": [1, 455, 7, 3, 40, 5]})";

// A slot machine that runs the sequence lines in `steps` after each spin to show the wins.
class CyclingMachine : public ReelMachine {
public:
    explicit CyclingMachine(const std::string& steps, const std::string& metaData = "")
        : ReelMachine((Register(), R"({"MetaData": {"Paylines": {"Paylines": ["1,1,1", "0,0,0", "2,2,2", "0,1,2"]}},
            "Strategies": {
                "Notes": {"Type": "WinNotes", "MetaData": {"EvalType": "Wait"}},
                "Wins": {"Type": "WinCyclerStrategy", "MetaData": {"ResolveSpeed": 0.6, "WaitTime": 0.9)" +
                                       metaData + R"(},
                         "Strategies": {"SubStrategies": "Notes", "SlotReelStrategies": ["Reel0", "Reel1", "Reel2"]}}},
            "States": {"Begin": {"EnterSequence": ["wait Reels Init", "wait Wins Init"]},
                       "Spin": {"EnterSequence": ["call Reels StartSpin", "wait Network Spin", "wait Reels StopSpin",
                                "call Wins Reset", "wait Wins FetchData", "wait Wins ShowOutcomes", )" +
                                       steps + R"(], "Transition": {"OnSpin": "Spin", "OnAutoSpin": "Spin"}}}})")) {
        Play(0.3);
        Api.RegisterEvent(CoreEvents::CHANGE_STATE,
                          [this](const Value& state) { Notes() += state.As<std::string>() + "; "; });
    }
    std::string& Notes() const { return Get<Strategies::WinNotes>("Notes").Notes; }
    std::string TakeNotes() const { return std::exchange(Notes(), {}); }

    // Spins the reels, and waits until the wins are shown, but for at most 4 seconds.
    void Spin(const char* reply) {
        Host->Replies["test/spin"] = reply;
        Send("OnSpin");
        TakeNotes();
        for (int32_t i = 0; i < 400 && Notes().empty(); ++i) Play(0.01);
    }

private:
    static void Register() {
        [[maybe_unused]] static const bool sIsRegistered = (Types::Register({&TypeOf<Strategies::WinNotes>()}), true);
    }
};

TEST(WinCyclerTest, WinsAreShownOneAfterAnother) {
    CyclingMachine machine(R"("call Wins CycleOutcomesOnce")", R"(, "HighlightSymbolsOnShowOutcomes": true)");
    machine.Spin(cTwoLines);
    EXPECT_EQ(machine.TakeNotes(), "show; all 00 10 20 22; line1; ");
    machine.Api.DispatchEvent(ArtEvent::BEGIN_SPIN); // simulates a spin of other reels, such as multiplier reels
    machine.Play(1.55);
    EXPECT_EQ(machine.TakeNotes(), "dark; ");
    machine.Play(0.2);
    EXPECT_EQ(machine.TakeNotes(), "line3; ");
    machine.Play(1.6);
    EXPECT_EQ(machine.TakeNotes(), "dark; hide; end; OnSkip; ");
}

TEST(WinCyclerTest, TheNextSpinEndsTheCycle) {
    CyclingMachine machine(R"("call Wins CycleOutcomes")");
    machine.Spin(cTwoLines);
    machine.Play(3.5);
    EXPECT_EQ(machine.TakeNotes(), "show; line1; dark; line3; dark; line1; ");
    machine.Send("OnSpin");
    EXPECT_EQ(machine.TakeNotes(), "hide; end; OnSpin; ");
    machine.Play(1);
    EXPECT_EQ(machine.TakeNotes(), "");
    machine.Play(5);
    EXPECT_TRUE(machine.TakeNotes().starts_with("show; line1; dark; "));

    CyclingMachine once(R"("call Wins CycleOutcomesOnce")");
    once.Spin(cTwoLines);
    once.TakeNotes();
    once.Send("OnAutoSpin");
    once.Play(0.1);
    EXPECT_EQ(once.TakeNotes(), "OnAutoSpin; hide; end; ");
}

// At any time, a script may replace the list of sub-strategies, or destroy a strategy that is showing a win.
TEST(WinCyclerTest, SubStrategiesMayChangeDuringACycle) {
    CyclingMachine machine(R"("call Wins CycleOutcomes")");
    auto& wins = machine.Get<AViewStrategy>("Wins");
    const auto repeatNotes = [&](size_t times) {
        const Handle<Strategies::AWinCyclerSubStrategy> notes = &machine.Get<Strategies::WinNotes>("Notes");
        wins.GetType().FindField("SubStrategies")->Write(Place(wins), std::vector(times, notes));
    };
    repeatNotes(2);
    machine.Spin(cTwoLines);
    machine.Play(0.5);
    repeatNotes(3);
    machine.Play(3.5);
    EXPECT_EQ(machine.TakeNotes(), "show; show; line1; dark; line1; dark; line3; ");
    machine.world.Destroy(machine.Get<AViewStrategy>("Notes").Owner());
    machine.Play(2);
    machine.Call("Wins ShowOutcomes");
}

// The cycle ends even if the payline doesn't exist, or if nothing was won.
TEST(WinCyclerTest, CyclesWithoutAValidPaylineEnd) {
    CyclingMachine machine(R"("call Wins CycleOutcomesOnce")", R"(, "HighlightSymbolsOnShowOutcomes": true)");
    machine.Spin(R"({"PLW": [99, 5, 7]})");
    machine.Play(2);
    EXPECT_EQ(machine.TakeNotes(), "show; all; line99; dark; hide; end; OnSkip; ");
    machine.Spin(R"({"PLW": []})");
    machine.Play(0.1);
    EXPECT_EQ(machine.TakeNotes(), "show; hide; end; OnSkip; ");
}

} // namespace
} // namespace ZodaDerira2::Testing
