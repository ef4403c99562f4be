#include "runtime/tasks/ThreadPool.h"
#include "runtime/Exception.h"
#include "runtime/tasks/Delay.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/time/SystemClock.h"

#include <gtest/gtest.h>

namespace Qz {
namespace {

TEST(ThreadPoolTest, ATaskEndsOnceIfResultAndCancellationRace) {
    constexpr int cRounds = 5'000;
    ThreadPool pool(3);
    SynchronizationContext game;
    SynchronizationContext::Scope scope(game);
    int sum = 0;
    int cancelled = 0;
    auto play = [&](int round) -> Task<> {
        TaskCompletionSource<int> answer;
        (void)pool.Run([answer, round] { answer.TrySetResult(round); });
        Task<> cancel = pool.Run([answer] { answer.TrySetCancelled(); });
        try {
            sum += co_await answer.GetTask() >= 0;
        } catch (const OperationCanceledException&) {
            ++cancelled;
        }
        EXPECT_EQ(SynchronizationContext::Current(), &game);
        co_await cancel;
    };
    std::vector<Task<>> rounds;
    for (int round = 0; round < cRounds; ++round) {
        rounds.push_back(play(round));
        game.Pump();
    }
    for (Task<> all = WhenAll(rounds); !all.HasEnded(); game.Pump()) game.WaitForWork();
    EXPECT_EQ(sum + cancelled, cRounds);
}

TEST(ThreadPoolTest, ThePoolCanBeDestroyedWithUnfinishedWork) {
    for (int round = 0; round < 200; ++round) {
        SynchronizationContext game;
        SynchronizationContext::Scope scope(game);
        TaskCompletionSource<> never;
        ThreadPool pool(2);
        for (int i = 0; i < 10; ++i) {
            (void)pool.Run([never]() -> Task<> { co_await never.GetTask(); });
            (void)ContinueWith(pool.Run([] { return 1; }), [](Task<int> one) { return one.Result(); });
        }
    }
}

TEST(ThreadPoolTest, AThreadMayWaitForTheSystemClock) {
    SystemClock clock;
    ThreadPool pool(1);
    const TimeSpan start = clock.Elapsed();
    const TimeSpan span = TimeSpan::FromMilliseconds(20);
    Task<TimeSpan> end = pool.Run([&clock, span]() -> Task<TimeSpan> {
        co_await Delay(clock, span);
        co_return clock.Elapsed();
    });
    Task<> never = Delay(clock, TimeSpan::FromDays(1));
    end.Wait();
    EXPECT_GE(end.Result(), start + span);
    EXPECT_FALSE(never.HasEnded());
}

} // namespace
} // namespace Qz
