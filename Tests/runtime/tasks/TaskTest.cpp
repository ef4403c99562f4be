#include "runtime/objects/Ref.h"
#include "runtime/tasks/AggregateException.h"
#include "runtime/tasks/Combine.h"
#include "runtime/tasks/Delay.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "runtime/tasks/UnseenFailures.h"
#include "runtime/time/ManualClock.h"

#include <gmock/gmock.h>

namespace Qz {
namespace {

using testing::ElementsAre;

using Log = std::vector<std::string>;

// Logs its name when it is destroyed.
struct Witness {
    Log& log;
    std::string name;
    ~Witness() { log.push_back(name); }
};

Task<int> Plus(Task<int> task, int summand) { co_return co_await task + summand; }

Task<> AwaitAndLog(Log& log, std::string name, Task<> task) {
    Witness witness{log, name};
    co_await task;
    log.push_back(name + " resumed");
}

class TaskTest : public testing::Test {
protected:
    Log log;
};

TEST_F(TaskTest, PassesItsResultToAllWaiters) {
    TaskCompletionSource<int> source;
    Task<int> one = Plus(source.GetTask(), 1);
    Task<int> two = Plus(Plus(source.GetTask(), 1), 1);
    EXPECT_FALSE(one.HasEnded());
    EXPECT_THROW(one.Result(), InvalidOperationException);
    source.SetResult(5);
    EXPECT_EQ(one.Result(), 6);
    EXPECT_EQ(two.Result(), 7);
    EXPECT_FALSE(source.TrySetResult(6));
    EXPECT_THROW(source.SetCancelled(), InvalidOperationException);
    EXPECT_EQ(source.GetTask().Result(), 5);
}

TEST_F(TaskTest, AMoveOnlyResultMovesToItsWaiter) {
    auto unwrap = [](Task<std::unique_ptr<int>> task) -> Task<int> { co_return *co_await std::move(task); };
    TaskCompletionSource<std::unique_ptr<int>> source;
    Task<int> value = unwrap(source.GetTask());
    source.SetResult(std::make_unique<int>(3));
    EXPECT_EQ(value.Result(), 3);
}

TEST_F(TaskTest, WaitersReceiveTheSameFailureOrCancellation) {
    TaskCompletionSource<int> failing, cancelled;
    Task<int> failed = Plus(failing.GetTask(), 1);
    Task<int> stopped = Plus(cancelled.GetTask(), 1);
    const auto failure = std::make_exception_ptr(FormatException("No number."));
    failing.SetFailure(failure);
    cancelled.SetCancelled();
    EXPECT_TRUE(failed.HasFailed());
    EXPECT_EQ(failed.Failure(), failure);
    EXPECT_THROW(failed.Result(), FormatException);
    EXPECT_TRUE(stopped.WasCancelled());
    EXPECT_THROW(stopped.ThrowUnlessSucceeded(), OperationCanceledException);
    EXPECT_THROW((void)Plus({}, 1).Result(), NullReferenceException);
}

TEST_F(TaskTest, AWaiterResumesInItsOwnContext) {
    SynchronizationContext game, work;
    TaskCompletionSource<int> source;
    Task<int> value;
    {
        SynchronizationContext::Scope scope(game);
        value = Plus(Plus(source.GetTask(), 1), 1);
    }
    Task<> set = Defer(work, [source] { source.SetResult(1); });
    game.Pump();
    EXPECT_FALSE(value.HasEnded());
    work.Pump();
    EXPECT_TRUE(set.HasEnded());
    EXPECT_FALSE(value.HasEnded());
    game.Pump(); // the whole chain resumes in one Pump()
    EXPECT_EQ(value.Result(), 3);
}

TEST_F(TaskTest, TheDefaultContextIsCurrentOutsideOfScopes) {
    {
        SynchronizationContext game, work;
        game.MakeDefault();
        for (SynchronizationContext* other : {&work, static_cast<SynchronizationContext*>(nullptr)}) {
            const SynchronizationContext::Scope scope(other);
            EXPECT_EQ(SynchronizationContext::Current(), other);
        }
        EXPECT_EQ(SynchronizationContext::Current(), &game);
    }
    EXPECT_EQ(SynchronizationContext::Current(), nullptr);
}

TEST_F(TaskTest, AWaiterResumesImmediatelyIfItsContextIsCurrent) {
    SynchronizationContext game;
    SynchronizationContext::Scope scope(game);
    TaskCompletionSource<> source;
    Task<> waiting = AwaitAndLog(log, "a", source.GetTask());
    source.SetResult();
    EXPECT_TRUE(waiting.HasEnded());
    EXPECT_FALSE(game.HasWork());
}

TEST_F(TaskTest, LongChainsEndAndAreFreedWithoutDeepStacks) {
    int resumed = 0;
    int freed = 0;
    const auto relay = [&](Task<> before, TaskCompletionSource<> after) -> Task<> {
        const std::shared_ptr<void> atEnd(nullptr, [&](void*) { ++freed; });
        co_await before;
        ++resumed;
        after.SetResult();
    };
    constexpr int cLength = 50'000;
    for (const int expected : {cLength, 0}) {
        resumed = freed = 0;
        std::optional<TaskCompletionSource<>> first(std::in_place);
        Task<> last = first->GetTask();
        for (int i = 0; i < cLength; ++i) {
            TaskCompletionSource<> next;
            (void)relay(last, next);
            last = next.GetTask();
        }
        if (expected) first->SetResult();
        first.reset();
        EXPECT_EQ(last.HasEnded(), expected != 0);
        EXPECT_EQ(resumed, expected);
        EXPECT_EQ(freed, cLength);
    }
}

TEST_F(TaskTest, AMemberCoroutineKeepsItsObjectAlive) {
    struct Panel : Object {
        explicit Panel(Log& log) : witness{log, "panel"} {}
        Task<int> Count(Task<int> task) { co_return co_await task + static_cast<int>(witness.name.size()); }
        Witness witness;
    };
    TaskCompletionSource<int> source;
    Task<int> count = New<Panel>(log)->Count(source.GetTask());
    EXPECT_THAT(log, ElementsAre());
    source.SetResult(1);
    EXPECT_EQ(count.Result(), 6);
    EXPECT_THAT(log, ElementsAre("panel"));
}

TEST_F(TaskTest, ParametersAreDestroyedBeforeTheWaiterResumes) {
    TaskCompletionSource<> source;
    auto inner = [](std::shared_ptr<Witness>, Task<> task) -> Task<> { co_await task; };
    Task<> outer =
        AwaitAndLog(log, "outer", inner(std::shared_ptr<Witness>(new Witness{log, "parameter"}), source.GetTask()));
    source.SetResult();
    EXPECT_THAT(log, ElementsAre("parameter", "outer resumed", "outer"));
}

TEST_F(TaskTest, WaitingTasksAreFreedWithTheirSource) {
    std::optional<TaskCompletionSource<>> source(std::in_place);
    Task<> outer = AwaitAndLog(log, "outer", AwaitAndLog(log, "middle", AwaitAndLog(log, "inner", source->GetTask())));
    Task<> other = AwaitAndLog(log, "other", source->GetTask());
    source.reset();
    EXPECT_THAT(log, ElementsAre("inner", "middle", "outer", "other"));
    EXPECT_FALSE(outer.HasEnded());
    Task<> late = AwaitAndLog(log, "late", outer); // freed immediately, because `outer` can never end
    EXPECT_EQ(log.back(), "late");
}

TEST_F(TaskTest, WaitingTasksAreFreedWithTheirContext) {
    TaskCompletionSource<> source;
    std::optional<SynchronizationContext> game(std::in_place);
    Task<> elsewhere = AwaitAndLog(log, "elsewhere", [&] {
        SynchronizationContext::Scope scope(*game);
        // This task owns the source that it is waiting for. Reference counting alone would never free such a cycle.
        auto selfish = [](Log& log, TaskCompletionSource<> source) -> Task<> {
            Witness witness{log, "selfish"};
            co_await source.GetTask();
        };
        return selfish(log, source);
    }());
    game->Post([witness = std::make_shared<Witness>(log, "posted")] { witness->name = "ran"; });
    game.reset();
    EXPECT_THAT(log, ElementsAre("posted", "selfish", "elsewhere"));
    source.SetResult(); // no task waits for the source any more
}

TEST_F(TaskTest, WhenAllWaitsForAllAndKeepsEveryFailure) {
    TaskCompletionSource<> a, b;
    TaskCompletionSource<int> c;
    Task<> all = WhenAll({a.GetTask(), b.GetTask(), c.GetTask()});
    c.SetFailure(std::make_exception_ptr(FormatException("c")));
    b.SetFailure(std::make_exception_ptr(IOException("b")));
    EXPECT_FALSE(all.HasEnded());
    a.SetCancelled();
    EXPECT_THROW(all.ThrowUnlessSucceeded(), IOException); // the first failure in the list, not the earliest
    EXPECT_EQ(all.AllFailures().Failures().size(), 2u);
    EXPECT_STREQ(all.AllFailures().what(), "One or more errors occurred. (b) (c)");
    EXPECT_TRUE(WhenAll({a.GetTask(), CompletedTask()}).WasCancelled());
    EXPECT_TRUE(WhenAll({}).HasSucceeded());
}

TEST_F(TaskTest, WhenAnyReturnsTheFirstTaskThatEnds) {
    TaskCompletionSource<int> slow, quick;
    Task<Task<>> any = WhenAny({slow.GetTask(), quick.GetTask()});
    EXPECT_FALSE(any.HasEnded());
    quick.SetCancelled();
    slow.SetResult(1);
    EXPECT_EQ(any.Result(), quick.GetTask());
}

TEST_F(TaskTest, ContinueWithFollowsAnyOutcomeAndMayReturnATask) {
    TaskCompletionSource<int> source, more;
    Task<int> next = ContinueWith(source.GetTask(), [&](Task<int> task) {
        EXPECT_TRUE(task.WasCancelled());
        return more.GetTask();
    });
    source.SetCancelled();
    EXPECT_FALSE(next.HasEnded());
    more.SetResult(4);
    EXPECT_EQ(next.Result(), 4);
}

TEST_F(TaskTest, OnlyUnseenFailuresAreReported) {
    SetUnseenFailureHandler([&](const std::exception_ptr& failure) { log.push_back(MessageOf(failure)); });
    auto fail = [](std::string message) -> Task<> {
        co_await Yield(); // resumes immediately, because there is no current context
        throw InvalidOperationException(message);
    };
    (void)fail("dropped");
    EXPECT_TRUE(fail("seen").Failure());
    // The failure is reported only once, by the last task in the chain.
    (void)AwaitAndLog(log, "passed on", fail("awaited"));
    EXPECT_THAT(log, ElementsAre("dropped", "passed on", "awaited"));
    SetUnseenFailureHandler(nullptr);
}

class DelayTest : public TaskTest {
protected:
    std::optional<ManualClock> clock{std::in_place};
    CancellationTokenSource stop;

    Task<> Tick(int milliseconds) {
        for (;;) {
            co_await Delay(*clock, TimeSpan::FromMilliseconds(milliseconds), stop.GetToken());
            log.push_back(std::to_string(milliseconds) + " at " + std::to_string(clock->Elapsed().Milliseconds()));
        }
    }
};

TEST_F(DelayTest, RepeatedDelaysStayOnTimeIfTheClockJumps) {
    SynchronizationContext game;
    SynchronizationContext::Scope scope(game);
    Task<> threes = Tick(300);
    Task<> twos = Tick(200);
    clock->Advance(TimeSpan::FromMilliseconds(650));
    EXPECT_THAT(log, ElementsAre("200 at 200", "300 at 300", "200 at 400", "300 at 600", "200 at 600"));
    stop.Cancel();
    EXPECT_TRUE(threes.WasCancelled() && twos.WasCancelled());
    EXPECT_TRUE(Delay(*clock, TimeSpan::Zero, stop.GetToken()).HasSucceeded());
    EXPECT_TRUE(Delay(*clock, TimeSpan::FromSeconds(1), stop.GetToken()).WasCancelled());
}

TEST_F(DelayTest, WaitingTasksAreFreedWithTheirClock) {
    Task<> waiting = AwaitAndLog(log, "waiting", Delay(*clock, TimeSpan::FromSeconds(1), stop.GetToken()));
    clock.reset();
    EXPECT_THAT(log, ElementsAre("waiting"));
    stop.Cancel();
}

} // namespace
} // namespace Qz
