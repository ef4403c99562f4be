#include "engine/TestWorld.h"
#include "engine/frame/Sequence.h"
#include "runtime/tasks/UnseenFailures.h"

#include <cmath>

namespace Qz::Engine::Testing {
namespace {

class TweensTest : public testing::Test, protected TestWorld {
protected:
    Tweens& tweens = world.Animations;
    SceneObject& card = Add("Card");
};

TEST_F(TweensTest, StartValueIsReadAfterTheDelay) {
    Tween move = Toward(card, &Placement::position, {100, 0}, 0.1f);
    move.ease = Ease::Linear;
    move.delay = 0.05f;
    tweens.Start(move);
    card.Place.position = {50, 0}; // becomes the start value, because the delay isn't over yet
    Play(0.1);
    EXPECT_NEAR(card.Place.position.x, 75, 0.01f);
    EXPECT_TRUE(tweens.HasTweens(card));
    Play(0.05);
    EXPECT_EQ(card.Place.position.x, 100);
    EXPECT_FALSE(tweens.HasTweens(card));
}

TEST_F(TweensTest, LoopsRestartOrSwingBack) {
    const auto start = [&](int32_t loops, bool isSwinging) {
        card.Place.depth = 0;
        return tweens.Start({.target = &card,
                             .seconds = 0.1f,
                             .ease = Ease::Linear,
                             .step = [&](float t) { card.Place.depth = t; },
                             .loops = loops,
                             .isSwinging = isSwinging});
    };
    const TweenId endless = start(0, false);
    Play(0.33);
    EXPECT_NEAR(card.Place.depth, 0.3f, 0.01f);
    tweens.Complete(endless); // only stops the tween, because endless tweens have no final state
    EXPECT_NEAR(card.Place.depth, 0.3f, 0.01f);
    start(2, true);
    Play(0.13);
    EXPECT_NEAR(card.Place.depth, 0.7f, 0.01f);
    Play(0.1);
    EXPECT_EQ(card.Place.depth, 0);
}

TEST_F(TweensTest, UnscaledTweensIgnoreTheTimeScale) {
    int called = 0;
    world.GameTime.TimeScale = 0;
    tweens.CallLater(&card, 0.05f, [&] { ++called; });
    tweens.Start(
        {.target = &card, .seconds = 0.05f, .isUnscaled = true, .step = nullptr, .done = [&] { called += 10; }});
    Play(0.1);
    EXPECT_EQ(called, 10);
    world.GameTime.TimeScale = 2;
    Play(0.03);
    EXPECT_EQ(called, 11);
}

TEST_F(TweensTest, TasksFinishOnCompleteAndAreCancelledOnStop) {
    std::string log;
    const auto wait = [&](Tween tween, const char* name) {
        return [](Task<> task, const char* name, std::string& log) -> Task<> {
            try {
                co_await task;
                log += std::string(name) + " done ";
            } catch (const OperationCanceledException&) {
                log += std::string(name) + " cancelled ";
            }
        }(tweens.Play(std::move(tween)), name, log);
    };
    SceneObject& other = Add("Other");
    const Task<> first = wait(Toward(card, &Placement::depth, 5, 1), "first");
    const Task<> second = wait(Toward(other, &Placement::depth, 5, 1), "second");
    Play(0.02);
    tweens.Complete(card);
    EXPECT_EQ(card.Place.depth, 5);
    world.Destroy(other);
    Play(0.03);
    EXPECT_EQ(log, "first done second cancelled ");

    const Task<> third = wait(Toward(card, &Placement::depth, 9, 1), "third");
    tweens.Stop(card);
    Frame();
    EXPECT_EQ(log, "first done second cancelled third cancelled ");
    EXPECT_EQ(card.Place.depth, 5);
}

TEST_F(TweensTest, StepsMayCompleteTheirTweenAndStartOthers) {
    int steps = 0;
    tweens.Start({.target = &card, .seconds = 1, .step = [&](float) {
                      ++steps;
                      tweens.Complete(card);
                      tweens.CallLater(&card, 0, [&] { steps += 10; });
                  }});
    Play(0.05);
    EXPECT_EQ(steps, 22); // the step runs twice, the second time within Complete(); each run adds 1, and 10 more later
}

TEST_F(TweensTest, TurnToTakesTheShorterDirection) {
    card.Place.turn = {0, 0, 350};
    Tween turn = TurnTo(card, {0, 0, 10}, 0.1f);
    turn.ease = Ease::Linear;
    tweens.Start(turn);
    Play(0.05);
    EXPECT_NEAR(card.Place.turn.z, 360, 0.01f);
    Play(0.05);
    EXPECT_EQ(card.Place.turn.z, 10);
    tweens.Start(Toward(card, &Placement::turn, {0, 0, 730}, 0.1f));
    Play(0.1);
    EXPECT_EQ(card.Place.turn.z, 730);
}

TEST_F(TweensTest, ShakesKeepOtherChangesOfThePosition) {
    tweens.Start(Shake(card, &Placement::position, {20, 20}, 0.5f));
    float farthest = 0;
    for (int i = 0; i < 50; ++i) {
        Frame();
        farthest = std::max(farthest, std::hypot(card.Place.position.x, card.Place.position.y));
        if (i == 20) card.Place.position = card.Place.position + Vec2{0, 1};
    }
    EXPECT_GT(farthest, 10);
    EXPECT_NEAR(card.Place.position.x, 0, 1e-3);
    EXPECT_NEAR(card.Place.position.y, 1, 1e-3);
}

TEST_F(TweensTest, ASequenceKeepsItsOrderInEveryLoop) {
    std::string log;
    const auto say = [&](char what) { return [&log, what] { log += what; }; };
    Tween sequence = Sequence(&card)
                         .Then(Toward(card, &Placement::depth, 1, 0.1f))
                         .Call(say('a'))
                         .Wait(0.1f)
                         .Then({.seconds = 0.05f, .step = nullptr, .done = say('c')})
                         .Insert(0.15f, {.seconds = 0, .step = nullptr, .done = say('b')});
    sequence.loops = 2;
    sequence.done = say('.');
    tweens.Start(sequence);
    Play(0.1);
    EXPECT_EQ(log, "a");
    EXPECT_EQ(card.Place.depth, 1);
    Play(0.15);
    EXPECT_EQ(log, "abc");
    Play(0.05);
    EXPECT_LT(card.Place.depth, 1); // the second loop starts from the original depth
    Play(0.2);
    EXPECT_EQ(log, "abcabc.");
}

} // namespace
} // namespace Qz::Engine::Testing
