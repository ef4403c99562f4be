// Simulates a restless player on several slot machines, including the shipped ones. The player presses random buttons
// at random times, has a bad connection, lets the phone sleep, leaves the machine and returns. The machine must never
// get stuck, and must never spend chips unless the player requests a spin.
//
//     QZ_SEED=7 QZ_STEPS=200 ./qz_slots_tests --gtest_filter='*RestlessTest.*'
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/text/Strings.h"
#include "slots/FaultLog.h"
#include "slots/ShippedMachine.h"
#include "slots/bonus/FairMachine.h"
#include "slots/bonus/RespinMachine.h"
#include "slots/controls/spin/SpinButton.h"
#include "slots/scripts/CourseMachine.h"
#include "slots/stages/StageController.h"

#include <ranges>

namespace ZodaDerira2::Testing {
namespace {

int32_t NumberFromEnvironment(const char* variable, int32_t otherwise) {
    const char* const chosen = std::getenv(variable);
    return chosen ? std::stoi(chosen) : otherwise;
}

struct Machine {
    const char* name;
    std::shared_ptr<SlotStage> (*open)();
    Dictionary<std::string, Words> replies; // possible replies to each request; the first one never starts a bonus
};

template<class T> std::shared_ptr<SlotStage> Open() { return std::make_shared<T>(); }

constexpr const char *cFruits = "[[1, 4, 8], [5, 7, 8], [2, 8, 1], [7, 1, 9], [1, 6, 3]]",
                     *cMinerals = "[[0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2], [0, 1, 2]]";
constexpr const char* cNothing = R"("TotalWin": 0)";
std::shared_ptr<SlotStage> OpenFruit() { return std::make_shared<ShippedMachine>("brisvanechips", cFruits, cNothing); }
std::shared_ptr<SlotStage> OpenMine() {
    return std::make_shared<ShippedMachine>("brisvanediamonds", cMinerals, cNothing);
}

std::vector<Machine> AllMachines() {
    const auto fair = [](const char* members) { return Format("{{{0}, {1}}}", members, FairMachine::cPlainReels); };
    const auto course = [](int32_t won) { return Format(R"({{"TotalWin": {0}, {1}}})", won, CourseMachine::cReels); };
    return {
        {"fair",
         Open<FairMachine>,
         {{"fair/spin",
           {fair(R"("TotalWin": 0)"), fair(R"("TotalWin": 70, "PLW": [0, 70, 7])"),
            fair(R"("TotalWin": 500, "PLW": [0, 500, 7], "UnboostedPLW": [0, 200, 7])"),
            fair(R"("TotalWin": 0, "BonusAccumulatorOnUpdate": [12500])"),
            fair(R"("TotalWin": 0, "Pick": {"Primary": {"FS": [3]}, "Alternates": [{"Sym": [1]}, {"Sym": [4]}]},
                    "Free": {"NumFreeSpins": 3, "NumFreeSpinsFromStandard": 1, "NumFreeSpinsFromBoost": 2, "BoostTier": 3, "RequiredWager": 1000})"),
            fair(R"("TotalWin": 0, "Progressive": [{"Active": [{"OnWin2": [{"Conventional": [
                    {"JackpotWinAmount": 1200000, "PossibleWinLevel": [2]}]}]}]}])")}},
          {"fair/PickClaimFreeSpins", {"{}"}}}},
        {"respins",
         Open<RespinMachine>,
         {{"respins/spin",
           {RespinMachine::Reply(0, ""), RespinMachine::Reply(300, ""),
            RespinMachine::Reply(0, R"("Entries": [[[0, 0], [], [500]], [[3, 2], [3, 2000]]], "RespinsAhead": 2)")}},
          {"RespinAdvanceGreedy",
           {RespinMachine::Reply(2500, R"("Entries": [[[0, 0], [], [500]], [[3, 2], [3, 2000]]], "OnEndWin": [
                {"WinBalanceTotal": 2500, "ReelRowAndLevelWinBalancesOrDirectChips": [[[0, 0], [], [500]], [[3, 2], [3, 2000]]]}])"),
            RespinMachine::Reply(0, R"("Entries": [[[0, 0], [], [500]], [[3, 2], [3, 2000]]], "RespinsAhead": 1)")}}}},
        {"course", Open<CourseMachine>, {{"spin", {course(0), course(100)}}}},
        {"fruit",
         OpenFruit,
         {{"spin",
           {ShippedMachine::Reply(cFruits, cNothing),
            ShippedMachine::Reply(cFruits, R"("TotalWin": 50, "PLW": [3, 50, 31])"),
            ShippedMachine::Reply(cFruits, R"("TotalWin": 9000, "PLW": [3, 9000, 31, 0, 10, 7])"),
            ShippedMachine::Reply("[[0, 10, 2], [4, 1, 11], [3, 8, 5], [10, 6, 2], [1, 10, 0]]",
                                  R"("TotalWin": 10000, "ReelSpinEvents": [{"PossibleJackpotStrike": [
                                      {"Level": 1, "WinAmount": 10000, "SymbolTriggerValue": 5}]}])")}}}},
        {"mine",
         OpenMine,
         {{"spin",
           {ShippedMachine::Reply(cMinerals, cNothing),
            ShippedMachine::Reply(cMinerals, R"("TotalWin": 1000, "PossibleScatterPayWin": [
                {"Chips": 1000, "ReelRowsContributing": [[0, 2], [1, 0], [4, 2]]}])")}}}},
    };
}

// Each action of the player has its own random seed, so that actions can be removed without changing the others.
using ActionSeeds = std::vector<int32_t>;

// Parts of log messages that are expected, because replies get lost and TestHost provides few pictures and sounds.
constexpr const char* cExpected[] = {"Transaction ", "Last Event Failed", "lastEventDidFail", "Unable to load"};

class Visit {
public:
    Visit(const Machine& machine, const ActionSeeds& actions) : _machine(machine), _stage(machine.open()) {
        SetUnseenFailureHandler([this](const std::exception_ptr& failure) { AddFault(MessageOf(failure)); });
        _stage->Player().Play(1);
        AnswerAllRequests();
        for (const int32_t seed : actions) DoRandomAction(LCGRandom(LCGRandom::CreateSeed(seed)));
        SpinTwice();
        Leave();
        for (const std::string_view line : Split(_log.All(), '\n'))
            if (!line.empty() &&
                std::ranges::none_of(cExpected, [&](const char* part) { return line.find(part) != line.npos; }))
                AddFault("unexpected log message: " + std::string(line));
        SetUnseenFailureHandler({});
    }
    std::string Story, Faults; // one line per action, and one line per fault

private:
    void AddToStory(const std::string& action) { Story += "  " + action + "\n"; }
    void AddFault(const std::string& fault) { Faults += fault + "\n"; }

    void Play(double seconds) {
        for (; seconds > 0; seconds -= 0.04) {
            _stage->clock.Advance(TimeSpan::FromMilliseconds(30)); // Frame() adds 10 ms, so each frame takes 40 ms
            _stage->Player().Frame();
            const int64_t spent = std::exchange(_balance, _stage->Host->Balance) - _balance;
            for (const auto& sent = _stage->Host->Requests; _checkedRequests < sent.size(); ++_checkedRequests)
                if (sent[_checkedRequests].BasePath.ends_with("spin") && std::exchange(_hasPressedSpin, false))
                    ++_spins;
            if (spent > 0 && !std::exchange(_wantsSpin, false) && !_wantsAutoSpins)
                AddFault(Format("the player has requested no spin, but the machine has spent {0} chips", spent));
        }
    }
    std::vector<Handle<BaseButton>> EnabledButtons() const {
        const auto all = _stage->Api.Owner().GetAllBelow<BaseButton>(Among::Active);
        std::vector<Handle<BaseButton>> enabled;
        std::ranges::copy_if(all, std::back_inserter(enabled), &BaseButton::IsButtonEnabled);
        return enabled;
    }
    static bool ShowsStop(const SpinButton& button) {
        const SceneObject* face = button.ButtonTextObjects ? button.ButtonTextObjects->Find("Stop") : nullptr;
        return face && face->IsActive();
    }
    void Press(BaseButton& button, double seconds) {
        const Handle<SpinButton> spin = dynamic_cast<SpinButton*>(&button);
        const Vec2 place = LocalToScreen(button.Owner(), button.Owner().Area.Center());
        Pointer& fingers = Screen::Of(button).Input;
        fingers.Press(0, place);
        if (spin) _hasPressedSpin = true, _wantsSpin = !ShowsStop(*spin), _wantsAutoSpins = _wantsSpin && seconds > 0.5;
        Play(seconds);
        fingers.Release(0, place);
        Play(0.04);
    }

    void AnswerAllRequests() {
        for (const auto& [request, replies] : _machine.replies) _stage->Host->Replies[request] = replies[0];
        _stage->Host->Delay = 0;
        _balance = _stage->Host->Balance = 1'000'000;
    }
    void DoRandomAction(LCGRandom random) {
        TestHost& host = *_stage->Host;
        const int32_t choice = random.Range(1, 20);
        if (choice == 1) {
            AddToStory("leaves, and comes back");
            Leave();
            _stage->Start();
            Play(random.Range(0, 3));
        } else if (choice == 2) {
            AddToStory("lets the phone sleep for an hour");
            _stage->clock.Advance(TimeSpan::FromHours(1));
        } else if (choice == 3) {
            host.Delay = random.Range(0, 1) * random.Range(1, 15);
            AddToStory(Format("gets answers after {0} s", host.Delay));
        } else if (choice <= 6) {
            const auto& [request, replies] =
                *std::next(_machine.replies.begin(), random.Range(0, _machine.replies.Count() - 1));
            const int32_t reply = random.Range(-1, static_cast<int32_t>(replies.size()) - 1);
            AddToStory(reply < 0 ? "gets no answers to " + request : Format("gets answer {0} to {1}", reply, request));
            if (reply < 0)
                host.Replies.Remove(request);
            else
                host.Replies[request] = replies[static_cast<size_t>(reply)];
        } else if (choice <= 9) {
            const double seconds = random.Range(1, 80) * 0.1;
            AddToStory(Format("waits for {0} s", seconds));
            Play(seconds);
        } else {
            const auto buttons = EnabledButtons();
            if (buttons.empty()) return;
            BaseButton* button = buttons[static_cast<size_t>(random.Int()) % buttons.size()].Get();
            auto* spin = _stage->Api.Owner().GetBelow<SpinButton>(Among::Active);
            if (spin && choice > 13) button = spin;
            const double seconds = random.Range(1, 4) == 1 ? 0.8 : 0.04;
            AddToStory(Format("presses {0} for {1} s", button->Owner().Name, seconds));
            Press(*button, seconds);
            Play(random.Range(0, 5) * 0.1);
        }
    }
    // Presses every button, starting with the topmost one, until two spins have started. The second spin proves that
    // the first one has finished.
    void SpinTwice() {
        AnswerAllRequests();
        _spins = 0;
        for (int32_t presses = 0; _spins < 2;) {
            const auto buttons = EnabledButtons();
            for (const auto& button : std::views::reverse(buttons))
                if (button && _spins < 2) Press(*button, 0.04), Play(0.46), ++presses;
            if (buttons.empty()) Play(0.5), ++presses;
            if (presses > 120)
                return AddFault(Format("stuck in {0}/{1}", _stage->Game().Service<StageController>().CurrentStageName(),
                                       _stage->Game().CurrentState));
        }
    }
    void Leave() {
        _wantsSpin = _wantsAutoSpins = false;
        _stage->Api.DestroyGame();
        Play(0.2);
        if (!_stage->Api.Owner().Children().empty())
            AddFault(_stage->Api.Owner().Children()[0]->Name + " still exists after DestroyGame");
    }

    const FaultLog _log;
    const Machine& _machine;
    const std::shared_ptr<SlotStage> _stage;
    int64_t _balance = 0;
    size_t _checkedRequests = 0;
    int32_t _spins = 0; // spins started by the player; free spins don't count
    bool _hasPressedSpin = false, _wantsSpin = false, _wantsAutoSpins = false;
};

// Removes all actions that aren't needed to reproduce the fault.
ActionSeeds Shorten(const Machine& machine, ActionSeeds actions) {
    for (size_t length = actions.size(); length > 0; length /= 2)
        for (size_t at = 0; at < actions.size();) {
            ActionSeeds shorter = actions;
            const auto from = shorter.begin() + static_cast<ptrdiff_t>(at);
            shorter.erase(from, from + static_cast<ptrdiff_t>(std::min(length, actions.size() - at)));
            if (Visit(machine, shorter).Faults.empty())
                at += length;
            else
                actions = shorter;
        }
    return actions;
}

TEST(RestlessTest, RandomPlayNeverBlocksAMachineOrSpendsChips) {
    const int32_t first = NumberFromEnvironment("QZ_SEED", 1),
                  last = std::getenv("QZ_SEED") ? first : NumberFromEnvironment("QZ_SEEDS", 2);
    for (const Machine& machine : AllMachines())
        for (int32_t seed = first; seed <= last; ++seed) {
            LCGRandom random(LCGRandom::CreateSeed(seed));
            ActionSeeds actions;
            for (int32_t steps = NumberFromEnvironment("QZ_STEPS", 25); steps > 0; --steps)
                actions.push_back(random.Int());
            if (Visit(machine, actions).Faults.empty()) continue;
            const Visit shortest(machine, Shorten(machine, actions));
            ADD_FAILURE() << machine.name << ", QZ_SEED=" << seed << ": the player\n"
                          << shortest.Story << shortest.Faults;
        }
}

} // namespace
} // namespace ZodaDerira2::Testing
