#include "screens/ui/transitions/TransitionManager.h"

#include "engine/TestWorld.h"
#include "engine/ui/DescribeComponent.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace Brackwen::Client {

using enum TransitionState;

namespace {

std::vector<std::string> sLog;
std::vector<std::string> Heard() { return std::exchange(sLog, {}); }

// Logs what it is asked to do, and ends when the test wants it.
class ProbeTransition final : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<ProbeTransition>& type);

    void HideImmediate() override { Log("hidden"); }
    void TransitionOpen(const TransitionDone& done) override { Begin("opens", done); }
    void TransitionHide(const TransitionDone& done) override { Begin("hides", done); }
    void TransitionReshow(const TransitionDone& done) override { Begin("returns", done); }
    void TransitionClose(const TransitionDone& done) override { Begin("closes", done); }
    void End() { PostTransition(std::exchange(_done, nullptr)); }

private:
    void Log(const char* what) const { sLog.push_back(Owner().Name + " " + what); }
    void Begin(const char* what, const TransitionDone& done) {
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
    static TransitionManager::Done Says(const char* what) {
        return [what] { sLog.push_back(what); };
    }
};

} // namespace

TEST_F(TransitionManagerTest, WithoutTransitionsARequestEndsImmediately) {
    EXPECT_TRUE(transitions.Reveal(Says("shown")));
    EXPECT_EQ(transitions.CurrentTransitionState(), revealed);
    EXPECT_FALSE(transitions.Reveal(Says("shown")));
    EXPECT_TRUE(transitions.StackHide(Says("hidden")));
    EXPECT_FALSE(transitions.StackHide(Says("hidden")));
    EXPECT_TRUE(transitions.Close(Says("closed")));
    EXPECT_FALSE(transitions.Close(Says("closed")));
    EXPECT_THAT(Heard(), ElementsAre("shown", "shown", "hidden", "closed"));
}

TEST_F(TransitionManagerTest, TheLastRequestOfARunFollowsIt) {
    ProbeTransition& a = AddTransition("a", panel);
    ProbeTransition& b = AddTransition("b", panel);
    transitions.Reveal(Says("shown"));
    EXPECT_TRUE(transitions.Close(Says("closed")));
    EXPECT_TRUE(transitions.StackHide(Says("covered")));
    EXPECT_THAT(Heard(), ElementsAre("a hidden", "b hidden", "a opens", "b opens"));
    a.End();
    EXPECT_EQ(transitions.CurrentTransitionState(), lifecycle_revealing);
    b.End();
    EXPECT_THAT(Heard(), ElementsAre("shown", "a hides", "b hides"));
    b.End();
    game.world.DestroyNow(a); // the request doesn't wait for a destroyed transition
    EXPECT_THAT(Heard(), ElementsAre("covered"));
    transitions.Reveal(nullptr);
    EXPECT_THAT(Heard(), ElementsAre("b returns"));
    b.End();
    AddTransition("late", panel);
    EXPECT_FALSE(transitions.Reveal(nullptr));
    transitions.StackHide(nullptr);
    EXPECT_THAT(Heard(), ElementsAre("b hides", "late hides"));
}

TEST_F(TransitionManagerTest, TransitionsBelowAnOffsetterFollowOneAnother) {
    SceneObject& rows = game.Add("Rows", &panel);
    rows.Add<DialogTransitionOffsetter>().Offset = 0.1f;
    ProbeTransition* all[] = {&AddTransition("0", rows), &AddTransition("1", rows), &AddTransition("2", rows)};
    all[1]->HandleHide = false;
    transitions.Reveal(Says("shown"));
    EXPECT_THAT(Heard(), ElementsAre("0 hidden", "1 hidden", "2 hidden", "0 opens"));
    game.Play(0.11);
    EXPECT_THAT(Heard(), ElementsAre("1 opens"));
    game.Play(0.1);
    EXPECT_THAT(Heard(), ElementsAre("2 opens"));
    for (ProbeTransition* each : all) each->End();
    EXPECT_THAT(Heard(), ElementsAre("shown"));

    transitions.StackHide(Says("covered"));
    EXPECT_THAT(Heard(), ElementsAre("0 hides"));
    transitions.HideImmediate(); // transitions 1 and 2 haven't begun, and never will
    game.Play(0.3);
    EXPECT_THAT(Heard(), ElementsAre("0 hidden", "1 hidden", "2 hidden"));
    EXPECT_EQ(transitions.CurrentTransitionState(), lifecycle_hidden);
}

} // namespace Brackwen::Client
