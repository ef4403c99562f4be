#include "slots/wins/WinCelebrationStrategies.h"

#include "core/config/Json.h"
#include "engine/ui/Label.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/text/Format.h"
#include "slots/FaultLog.h"
#include "slots/model/WagerController.h"
#include "slots/reels/ReelMachine.h"

namespace ZodaDerira2::Testing {
namespace {

using Strategies::WinCelebrationStrategy;

// A slot machine whose win levels end at 9.9, 49.9, 99.9 and 999,999.9 times the bet of 50.
class CelebrationMachine : public ReelMachine {
public:
    explicit CelebrationMachine(const std::string& type = "WinCelebrationStrategy", const std::string& metaData = "{}",
                                const std::string& thresholds = R"([{"Level": "SMALL", "Max": 99},
                                    {"Level": "MEDIUM", "Max": 499}, {"Level": "HUGE", "Max": 999},
                                    {"Level": "EPIC", "Max": 9999999}])")
        : ReelMachine(R"({"Strategies": {"Celebrate": {"Type": ")" + type + R"(", "MetaData": )" + metaData + "}}}") {
        JsonValue state = JsonValue::Parse(Host->Replies["test/state"]);
        Json::SetValue(state, "WinCelebrationThresholds.Entries", JsonValue::Parse(thresholds));
        Host->Replies["test/state"] = state.ToJson();
        Play(0.3);
        for (const auto event : {ArtEvent::START_WIN_CELEBRATION, ArtEvent::END_WIN_CELEBRATION})
            Api.RegisterEvent(event, [this, event](const Value& level) {
                _seen += (event == ArtEvent::START_WIN_CELEBRATION ? "+" : "-") + level.As<std::string>() + " ";
            });
    }

    void Win(int64_t amount) {
        Game().Values.Set("TotalPayout", amount);
        Call("Play");
    }
    void Call(const std::string& method, const Words& words = {}) {
        auto& strategy = Get<Strategies::AWinCelebrationStrategy>("Celebrate");
        strategy.StartRoutine(CallStep(strategy, *strategy.GetType().FindMethod(method), words)->Take());
    }
    const std::string& Seen() const { return _seen; }

private:
    std::string _seen;
};

TEST(WinCelebrationTest, TheWinLevelDependsOnTheBet) {
    static constexpr std::pair<int64_t, const char*> cWins[] = {
        {1, "SMALL"}, {494, "SMALL"}, {495, "MEDIUM"}, {2'495, "HUGE"}, {4'995, "EPIC"}, {1'000'000'000, "EPIC"}};
    for (const auto& [won, level] : cWins) {
        CelebrationMachine machine;
        machine.Win(won);
        machine.Play(3);
        EXPECT_EQ(machine.Seen(), std::string("+") + level + " -" + level + " ") << won;
    }
}

TEST(WinCelebrationTest, TheWinLevelIgnoresBetsAfterTheSpin) {
    CelebrationMachine machine;
    machine.Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetMax);
    machine.Send("OnSpin");
    machine.Play(0.5);
    machine.Game().Events->DispatchEvent(CoreEvents::CHANGE_WAGER, eWagerType::eBetDecrease); // for the next spin
    machine.Play(3);
    machine.Win(494);
    machine.Play(3);
    EXPECT_EQ(machine.Seen(), "+SMALL -SMALL ");
}

// ZidorWinCelebrationStrategy plays the sounds of the flying chips, although it doesn't show the chips.
TEST(WinCelebrationTest, FlyingChipsPlayTheirSounds) {
    const FaultLog faults; // contains the name of each sound, because the test has no sound files
    CelebrationMachine machine("ZidorWinCelebrationStrategy");
    machine.Win(2'495);
    machine.Play(2);
    EXPECT_THAT(faults.All(),
                testing::AllOf(testing::HasSubstr("SFX_Explode_BigWin"), testing::HasSubstr("SFX_Doober_BigWin")));
}

// An expired timer doesn't end the next celebration.
TEST(WinCelebrationTest, LastsUntilTheChipsHaveArrivedOrItsTimerEnds) {
    static constexpr std::pair<const char*, double> cCases[] = {{"{}", 1.6},
                                                                {R"({"TimeToWaitForWinCelebration": 1})", 1}};
    for (const auto& [metaData, seconds] : cCases) {
        CelebrationMachine machine("WinCelebrationStrategy", metaData);
        for (int32_t win = 1; win <= 2; ++win) {
            machine.Win(495);
            machine.Play(seconds - 0.05);
            EXPECT_EQ(machine.Host->Claimed, 495 * (win - 1)) << metaData;
            machine.Play(0.15);
            EXPECT_EQ(machine.Host->Claimed, 495 * win) << metaData;
        }
        EXPECT_EQ(machine.Seen(), "+MEDIUM -MEDIUM +MEDIUM -MEDIUM ");
    }
}

// The text of one win shrinks while the text of the next win grows.
TEST(WinCelebrationTest, ATextShowsTheAmount) {
    CelebrationMachine machine;
    const auto text = New<SceneObject>(), amount = New<SceneObject>();
    amount->Name = "ChipWinAmount";
    amount->Add<Label>();
    amount->SetParent(text.Get());
    for (const char* level : {"Small", "Huge"}) {
        text->Name = level;
        machine.Host->Templates.Add(std::string("_common/zodaderira2/Prefabs/Celebration/ChipWin") + level,
                                    text->Instantiate(nullptr));
    }
    const auto shown = [&] {
        std::string texts;
        for (const auto& object : machine.View().Owner().Children())
            if (const auto* label = object->IsActive() ? object->Find("ChipWinAmount") : nullptr)
                texts += Format("{0} {1} at {2}; ", object->Name, label->Get<Label>()->_text, object->Place.depth);
        return texts;
    };
    machine.Win(490);
    machine.Play(0.5);
    EXPECT_EQ(shown(), "Small 490 at -200; ");
    machine.Play(0.6);
    machine.Call("ForcePlay", {"1234567", "HUGE"});
    machine.Play(0.17);
    EXPECT_EQ(shown(), "Small 490 at -200; Huge 1,234,567 at -400; ");
    machine.Play(1);
    EXPECT_EQ(shown(), "Huge 1,234,567 at -400; ");
    machine.Play(2);
    EXPECT_EQ(shown(), "");
}

// The player receives the chips exactly once, even if the celebration is interrupted or fails.
TEST(WinCelebrationTest, EachWinIsClaimedOnce) {
    struct Case {
        const char* name;
        std::function<void(CelebrationMachine&)> happens;
        int64_t claimed = 495;
        const char* type = "WinCelebrationStrategy";
        const char* metaData = "{}";
        const char* thresholds = R"([{"Level": "SMALL", "Max": 4999}])";
    };
    const auto nothing = [](CelebrationMachine&) {};
    const Case cases[] = {
        {"it plays to its end", nothing},
        {"the timer ends it", nothing, 495, "WinCelebrationStrategy", R"({"TimeToWaitForWinCelebration": 0.2})"},
        {"no level fits", nothing, 495, "WinCelebrationStrategy", "{}", "[]"},
        {"an unknown level", nothing, 495, "WinCelebrationStrategy", "{}", R"([{"Level": "TINY", "Max": 9999}])"},
        {"the celebration of the bingo game", nothing, 495, "ZidorWinCelebrationStrategy"},
        {"the reply names no level", nothing, 495, "WinCelebrationPossibleWinLevelStrategy"},
        {"the player leaves", [](CelebrationMachine& machine) { machine.Api.DestroyGame(); }},
        {"the stage ends",
         [](CelebrationMachine& machine) { machine.world.Destroy(machine.Get<AViewStrategy>("Celebrate").Owner()); }},
        {"another win interrupts it",
         [](CelebrationMachine& machine) {
             machine.Call("ForcePlay", {"1000", "EPIC"});
         },
         1'495},
        {"a listener fails",
         [](CelebrationMachine& machine) {
             machine.Api.RegisterEvent(CoreEvents::SOUND_EVENT,
                                       [](const Value&) { throw InvalidOperationException("deaf"); });
             machine.Call("ForcePlay", {"1000", "HUGE"});
         },
         1'495},
    };
    std::vector<std::string> failures;
    SetUnseenFailureHandler([&](const std::exception_ptr& failure) { failures.push_back(MessageOf(failure)); });
    for (const Case& c : cases) {
        CelebrationMachine machine(c.type, c.metaData, c.thresholds);
        machine.Win(495);
        machine.Play(0.1);
        c.happens(machine);
        machine.Play(4);
        EXPECT_EQ(machine.Host->Claimed, c.claimed) << c.name;
    }
    SetUnseenFailureHandler(nullptr);
    EXPECT_THAT(failures, testing::ElementsAre("deaf"));
}

} // namespace
} // namespace ZodaDerira2::Testing
