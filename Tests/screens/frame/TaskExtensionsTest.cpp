#include "screens/frame/TaskExtensions.h"

#include "runtime/tasks/Delay.h"
#include "runtime/time/ManualClock.h"
#include "screens/frame/TaskAsyncLatch.h"

#include <gmock/gmock.h>

namespace Qz::DeferredClient {
namespace {

using testing::ElementsAre;

Task<> FailAfter(IClock& clock, TimeSpan span) {
    co_await Delay(clock, span);
    throw FormatException("Too late to matter.");
}

class TaskExtensionsTest : public testing::Test {
protected:
    static constexpr TimeSpan cTick = TimeSpan::FromMilliseconds(50);

    ManualClock clock;
    SynchronizationContext main;
    SynchronizationContext::Scope scope{main};
    std::vector<std::string> log;
};

TEST_F(TaskExtensionsTest, ReportsExceptionsOfForgottenTasks) {
    const ForgottenTaskHandler collect = [this](const AggregateException& failure) {
        log.push_back(MessageOf(failure.Failures().front()));
    };
    AddOnForgottenTaskException(collect);
    ForgetTask(FailedTask(std::make_exception_ptr(FormatException("immediately"))));
    EXPECT_THAT(log, ElementsAre()); // the failure isn't reported until the next Pump()
    main.Pump();

    TaskCompletionSource<> failing, cancelled, succeeding;
    for (const auto& source : {failing, cancelled, succeeding}) ForgetTask(source.GetTask());
    {
        const SynchronizationContext::Scope noContext(nullptr);
        failing.SetFailure(std::make_exception_ptr(FormatException("later")));
    }
    cancelled.SetCancelled();
    succeeding.SetResult();
    EXPECT_THAT(log, ElementsAre("immediately"));
    main.Pump();
    EXPECT_THAT(log, ElementsAre("immediately", "later"));
    RemoveOnForgottenTaskException(collect);
}

TEST_F(TaskExtensionsTest, ThenCallsBackLaterInTheSameContext) {
    const Task<int> length = Then(CompletedTask(std::string("four")), [this](const Task<std::string>& done) {
        log.push_back(done.Result());
        return static_cast<int>(done.Result().size());
    });
    const Task<> failed = Then(length, [](const Task<int>&) -> Task<> { throw FormatException(); });
    EXPECT_THAT(log, ElementsAre());
    main.Pump();
    EXPECT_THAT(log, ElementsAre("four"));
    EXPECT_EQ(length.Result(), 4);
    EXPECT_THROW(failed.ThrowUnlessSucceeded(), FormatException);

    const SynchronizationContext::Scope noContext(nullptr);
    EXPECT_THROW((void)Then(length, [](const Task<int>&) {}), InvalidOperationException);
}

TEST_F(TaskExtensionsTest, WithTimeoutStopsWaitingButNotTheTask) {
    const TimeoutHandler<std::string> slow{cTick + cTick, [this](const std::string& name) { log.push_back(name); }};
    constexpr const TimeoutHandler<>* cNoHandler = nullptr;
    const Task<> inTime = WithTimeout(clock, Delay(clock, cTick), &slow, "in time");
    const Task<> failing = FailAfter(clock, cTick);
    const Task<> guarded = WithTimeout(clock, failing, &slow, "failing");
    const Task<> unguarded = WithTimeout(clock, failing, cNoHandler);
    const Task<> endless = Delay(clock, TimeSpan::FromHours(1));
    const Task<> givenUp = WithTimeout(clock, endless, &slow, "endless");
    EXPECT_TRUE(WithTimeout(clock, {}, &slow, "none").HasSucceeded());

    clock.Advance(cTick);
    EXPECT_TRUE(inTime.HasSucceeded());
    EXPECT_TRUE(guarded.HasSucceeded());
    EXPECT_THROW(unguarded.ThrowUnlessSucceeded(), FormatException);
    EXPECT_FALSE(givenUp.HasEnded());
    clock.Advance(cTick);
    EXPECT_TRUE(givenUp.HasSucceeded());
    EXPECT_FALSE(endless.HasEnded());
    EXPECT_THAT(log, ElementsAre("endless"));
}

TEST_F(TaskExtensionsTest, CompleteFromTaskCopiesTheOutcome) {
    TaskCompletionSource<int> source, cancelled, value, failed, empty;
    CompleteFromTask(value, source.GetTask());
    EXPECT_FALSE(value.GetTask().HasEnded());
    source.SetResult(3);
    CompleteFromTask(value, source.GetTask());
    EXPECT_EQ(value.GetTask().Result(), 3);
    CompleteFromTask(failed, FailedTask(std::make_exception_ptr(FormatException())));
    EXPECT_THROW(failed.GetTask().Result(), FormatException);
    source = {};
    source.SetCancelled();
    CompleteFromTask(cancelled, source.GetTask());
    EXPECT_TRUE(cancelled.GetTask().WasCancelled());
    CompleteFromTask(empty, CompletedTask());
    EXPECT_EQ(empty.GetTask().Result(), 0);
}

TEST(TaskAsyncLatchTest, CannotCountAgainAfterReachingZero) {
    const auto latch = New<TaskAsyncLatch>(1);
    latch->IncrementCounter();
    latch->DecrementCounter();
    EXPECT_FALSE(latch->GetTask().HasEnded());
    latch->DecrementCounter();
    EXPECT_TRUE(latch->GetTask().HasSucceeded());
    EXPECT_FALSE(latch->TryIncrementCounter());
    EXPECT_FALSE(latch->TryDecrementCounter());
    EXPECT_THROW(latch->IncrementCounter(), InvalidOperationException);
    EXPECT_THROW(latch->DecrementCounter(), InvalidOperationException);
    EXPECT_TRUE(New<TaskAsyncLatch>(0)->GetTask().HasSucceeded());
    EXPECT_THROW(New<TaskAsyncLatch>(-1), ArgumentOutOfRangeException);
}

} // namespace
} // namespace Qz::DeferredClient
