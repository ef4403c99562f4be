#include "core/dataflow/DataflowBuilder.h"
#include "core/dataflow/IExecutable.h"
#include "core/dataflow/ProgressController.h"
#include "runtime/tasks/TaskCompletionSource.h"

using namespace Qz;
using namespace Qz::Core;
using namespace Qz::Core::Dataflow;
using namespace Qz::Core::Dataflow::DataflowBuilder;
using testing::ElementsAre;

namespace {

using Log = std::vector<std::string>;

// The base class of the steps below. Each step counts as one task.
struct Counted : Object, virtual ITaskCounter {
    int32_t TotalNumberOfTasks() const override { return 1; }
    int32_t NumberOfCompletedTasks() const override { return isDone; }
    bool isDone = false;
};

struct Action : Counted, IAsyncActionBlock, IProgressControlBlock {
    Action(std::string n, Log& l) : name(std::move(n)), log(l) {}
    Task<> PerformAsync() override {
        log.push_back(name);
        co_await gate.GetTask();
        isDone = true;
        log.push_back(name + " done");
    }
    void SetProgressController(const Ref<ProgressController>& given) override { controller = given; }

    std::string name;
    Log& log;
    TaskCompletionSource<> gate;
    Ref<ProgressController> controller;
};
struct Finished : Action {
    Finished(std::string n, Log& l) : Action(std::move(n), l) { gate.SetResult(); }
};

struct Five : Counted, IAsyncGeneratorBlock<int32_t> {
    Task<int32_t> ProduceAsync() override { co_return 5; }
};
struct Doubled : Counted, IAsyncTransformBlock<int32_t, std::string> {
    Task<std::string> ProduceAsync(int32_t number) override { co_return std::to_string(2 * number); }
};
struct Write : Counted, IAsyncActionBlockOf<std::string> {
    explicit Write(Log& l) : log(l) {}
    Task<> PerformAsync(std::string text) override {
        log.push_back(text);
        co_return;
    }
    Log& log;
};

std::exception_ptr Failure(const char* message) { return std::make_exception_ptr(Exception(message)); }

TEST(DataflowBuilder, ASeriesStartsEachStepWhenTheOneBeforeHasEnded) {
    Log log;
    const auto a = New<Action>("a", log), b = New<Action>("b", log);
    const Ref<IAsyncActionBlock> series = InSeries({a, InParallel({b, New<Finished>("c", log)})});
    Task<> running = series->PerformAsync();
    EXPECT_THAT(log, ElementsAre("a"));
    a->gate.SetResult();
    EXPECT_THAT(log, ElementsAre("a", "a done", "b"));
    EXPECT_EQ(series->TotalNumberOfTasks(), 3);
    EXPECT_EQ(series->NumberOfCompletedTasks(), 1);
    b->gate.SetFailure(Failure("b failed"));
    EXPECT_TRUE(running.HasFailed());
    EXPECT_THROW(running.ThrowUnlessSucceeded(), Exception);
    EXPECT_EQ(log.size(), 3u); // c was never started, because InParallel also runs its steps one after another

    running = series->PerformAsync(); // a series can run again
    EXPECT_EQ(log.size(), 6u);
    EXPECT_EQ(MessageOf(running.Failure()), "b failed");
    EXPECT_TRUE(InSeries(Steps<>())->PerformAsync().HasSucceeded());
    EXPECT_THROW(InSeries({Ref<IAsyncActionBlock>()})->PerformAsync().ThrowUnlessSucceeded(), NullReferenceException);
}

TEST(DataflowBuilder, InConcurrenceStartsAllStepsTogetherAndWaitsForAll) {
    Log log;
    const auto a = New<Finished>("a", log);
    const auto b = New<Action>("b", log), c = New<Action>("c", log);
    const Task<> running = InConcurrence({a, b, c})->PerformAsync();
    EXPECT_THAT(log, ElementsAre("a", "a done", "b", "c"));
    b->gate.SetFailure(Failure("b failed"));
    EXPECT_FALSE(running.HasEnded());
    c->gate.SetResult();
    EXPECT_EQ(MessageOf(running.Failure()), "b failed");
    EXPECT_TRUE(InConcurrence({})->PerformAsync().HasSucceeded());
}

TEST(DataflowBuilder, ValuesPassFromStepToStep) {
    Log log;
    const auto plain = New<Finished>("plain", log);
    const Ref<IAsyncActionBlock> whole =
        InSeries(New<Five>(), AsTransform<int32_t>(plain), New<Doubled>(), New<Write>(log));
    EXPECT_TRUE(whole->PerformAsync().HasSucceeded());
    EXPECT_THAT(log, ElementsAre("plain", "plain done", "10"));
    EXPECT_EQ(whole->TotalNumberOfTasks(), 4);

    const Ref<IAsyncGeneratorBlock<std::string>> ten = InSeries(New<Five>(), New<Doubled>());
    EXPECT_EQ(ten->ProduceAsync().Result(), "10");
    EXPECT_TRUE(Ref<IAsyncActionBlock>(ten)->PerformAsync().HasSucceeded()); // the result is discarded

    const auto write = New<Write>(log);
    const auto both =
        InConcurrence<std::string>({write, AsAction<std::string>(plain), InParallel<std::string>({write})});
    EXPECT_TRUE(both->PerformAsync("x").HasSucceeded());
    EXPECT_THAT(Log(log.begin() + 3, log.end()), ElementsAre("x", "plain", "plain done", "x"));
}

TEST(DataflowBuilder, SafeSetProgressControllerReachesNestedSteps) {
    Log log;
    const auto a = New<Finished>("a", log), b = New<Finished>("b", log);
    const Ref<IAsyncActionBlock> root =
        InSeries({a, nullptr, InSeries(New<Five>(), AsTransform<int32_t>(b), New<Doubled>(), New<Write>(log))});
    const Ref<ProgressController> controller = New<ProgressController>();
    SafeSetProgressController(root, controller);
    EXPECT_EQ(a->controller, controller);
    EXPECT_EQ(b->controller, controller);
    SafeSetProgressController(New<Five>(), controller);
    SafeSetProgressController(nullptr, controller);
}

struct Effect : Object, IExecutable<int32_t> {
    explicit Effect(Log& l) : log(l) {}
    Task<> Execute(int32_t number) override {
        log.push_back(std::to_string(number));
        return gate.GetTask();
    }
    Log& log;
    TaskCompletionSource<> gate;
};

TEST(Executables, RunInSeriesOrInParallel) {
    Log log;
    const auto a = New<Effect>(log), b = New<Effect>(log);
    const std::vector<Ref<Effect>> effects{a, nullptr, b};
    Task<> series = ExecuteAllSerial(effects, 1, true);
    EXPECT_TRUE(ExecuteAllSerial(effects, 2, false).HasSucceeded());
    EXPECT_THAT(log, ElementsAre("1", "2"));
    const Task<> sideBySide = ExecuteAllParallel(std::vector{a, b}, 3, true);
    EXPECT_THROW(ExecuteAllParallel(effects, 4, false).ThrowUnlessSucceeded(), NullReferenceException);
    EXPECT_THAT(log, ElementsAre("1", "2", "3", "3", "4"));

    a->gate.SetResult();
    EXPECT_THAT(log, ElementsAre("1", "2", "3", "3", "4", "1", "2"));
    EXPECT_FALSE(sideBySide.HasEnded());
    b->gate.SetResult();
    EXPECT_TRUE(series.HasSucceeded());
    EXPECT_TRUE(sideBySide.HasSucceeded());
}

} // namespace
