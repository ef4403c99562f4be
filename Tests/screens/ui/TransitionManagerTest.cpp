#include "screens/ui/transitions/TransitionManager.h"

#include "engine/TestWorld.h"
#include "engine/ui/DescribeComponent.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace Brackwen::Client {

using enum TransitionState;

namespace {

std::vector<std::string> sLog;
std::vector<std::string> TakeLog() { return std::exchange(sLog, {}); }

// A transition that logs its calls and ends when the test calls End().
class ProbeTransition final : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<ProbeTransition>& type);

    void HideImmediate() override { Log("hidden"); }
    void TransitionOpen(const TransitionDone& done) override { LogAndStart("opens", done); }
    void TransitionHide(const TransitionDone& done) override { LogAndStart("hides", done); }
    void TransitionReshow(const TransitionDone& done) override { LogAndStart("returns", done); }
    void TransitionClose(const TransitionDone& done) override { LogAndStart("closes", done); }
    void End() { PostTransition(std::exchange(_done, nullptr)); }

private:
    void Log(const char* what) const { sLog.push_back(Owner().Name + " " + what); }
    void LogAndStart(const char* what, const TransitionDone& done) {
        Log(what);
        _done = done;
    }
    TransitionDone _done;
};
QZ_COMPONENT(ProbeTransition, DialogTransitionBase)

struct TransitionManagerTest : testing::Test {
    Engine::Testing::TestWorld game;
    SceneObject& panel = game.Add("Panel");
    TransitionManager& transitions = panel.Add<TransitionManager>();

    TransitionManagerTest() { sLog.clear(); }
    ProbeTransition& AddTransition(const char* name, SceneObject& parent) {
        return game.Add(name, &parent).Add<ProbeTransition>();
    }
    static TransitionManager::Done LogWhenDone(const char* what) {
        return [what] { sLog.push_back(what); };
    }
};

} // namespace

TEST_F(TransitionManagerTest, WithoutTransitionsARequestEndsImmediately) {
    EXPECT_TRUE(transitions.Reveal(LogWhenDone("shown")));
    EXPECT_EQ(transitions.CurrentTransitionState(), revealed);
    EXPECT_FALSE(transitions.Reveal(LogWhenDone("shown")));
    EXPECT_TRUE(transitions.StackHide(LogWhenDone("hidden")));
    EXPECT_FALSE(transitions.StackHide(LogWhenDone("hidden")));
    EXPECT_TRUE(transitions.Close(LogWhenDone("closed")));
    EXPECT_FALSE(transitions.Close(LogWhenDone("closed")));
    EXPECT_THAT(TakeLog(), ElementsAre("shown", "shown", "hidden", "closed"));
}

TEST_F(TransitionManagerTest, TheLastRequestDuringATransitionRunsAfterIt) {
    ProbeTransition& a = AddTransition("a", panel);
    ProbeTransition& b = AddTransition("b", panel);
    transitions.Reveal(LogWhenDone("shown"));
    EXPECT_TRUE(transitions.Close(LogWhenDone("closed")));
    EXPECT_TRUE(transitions.StackHide(LogWhenDone("covered")));
    EXPECT_THAT(TakeLog(), ElementsAre("a hidden", "b hidden", "a opens", "b opens"));
    a.End();
    EXPECT_EQ(transitions.CurrentTransitionState(), lifecycle_revealing);
    b.End();
    EXPECT_THAT(TakeLog(), ElementsAre("shown", "a hides", "b hides"));
    b.End();
    game.world.DestroyNow(a); // the request doesn't wait for a destroyed transition
    EXPECT_THAT(TakeLog(), ElementsAre("covered"));
    transitions.Reveal(nullptr);
    EXPECT_THAT(TakeLog(), ElementsAre("b returns"));
    b.End();
    AddTransition("late", panel);
    EXPECT_FALSE(transitions.Reveal(nullptr));
    transitions.StackHide(nullptr);
    EXPECT_THAT(TakeLog(), ElementsAre("b hides", "late hides"));
}

TEST_F(TransitionManagerTest, TransitionsBelowAnOffsetterStartOneAfterAnother) {
    SceneObject& rows = game.Add("Rows", &panel);
    rows.Add<DialogTransitionOffsetter>().Offset = 0.1f;
    ProbeTransition* all[] = {&AddTransition("0", rows), &AddTransition("1", rows), &AddTransition("2", rows)};
    all[1]->HandleHide = false;
    transitions.Reveal(LogWhenDone("shown"));
    EXPECT_THAT(TakeLog(), ElementsAre("0 hidden", "1 hidden", "2 hidden", "0 opens"));
    game.Play(0.11);
    EXPECT_THAT(TakeLog(), ElementsAre("1 opens"));
    game.Play(0.1);
    EXPECT_THAT(TakeLog(), ElementsAre("2 opens"));
    for (ProbeTransition* each : all) each->End();
    EXPECT_THAT(TakeLog(), ElementsAre("shown"));

    transitions.StackHide(LogWhenDone("covered"));
    EXPECT_THAT(TakeLog(), ElementsAre("0 hides"));
    transitions.HideImmediate(); // transitions 1 and 2 are cancelled before they start
    game.Play(0.3);
    EXPECT_THAT(TakeLog(), ElementsAre("0 hidden", "1 hidden", "2 hidden"));
    EXPECT_EQ(transitions.CurrentTransitionState(), lifecycle_hidden);
}

} // namespace Brackwen::Client
