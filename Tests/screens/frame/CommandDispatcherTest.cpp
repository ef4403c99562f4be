#include "screens/frame/CommandDispatcher.h"

#include "client/fixtures/ClientFixtures.h"
#include "screens/frame/ManuallyPumpedCommandQueue.h"
#include "simulation/commands/CommandHandlerRegistry.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/commands/TypedSimCommandHandler.h"

#include <map>

namespace Qz::DeferredClient {
namespace {

using namespace DeferredSim;
using namespace Testing;
using testing::ElementsAre;

struct Move final : Object, ISimCommand {
    explicit Move(std::string name_) : name(std::move(name_)) {}
    std::string ToString() const override { return "move " + name; }
    std::string name;
};
struct Jump final : Object, ISimCommand {};

class MoveHandler final : public TypedSimCommandHandler<Move> {
public:
    Ref<Simulation> Sim() const override { return {}; }

protected:
    Ref<ICommandProcessingDetails> GetProcessingDetails(const Move&) override { return {}; }
    bool CanExecuteCommand(const Move& command, IFailedPreconditionHandler&) override { return command.name != "up"; }
    void Handle(Move&) override {}
    std::vector<SpendableAndAmount> GetCosts(const Move&) override { return {{{}, 3}}; }
};

// A fake executor. The Move's name selects the outcome: "broken" throws, "refused" returns false, "slow" awaits
// `answer`.
class Executor final : public Object, public IAsyncCommandExecutor {
public:
    Task<bool> CheckAndExecuteAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override {
        handlers.push_back(failed);
        if (!command.As<Move>()) return CompletedTask(true);
        const std::string name = command.As<Move>()->name;
        log.push_back(name);
        if (name == "broken") throw FormatException(name);
        return name == "slow" ? answer.GetTask() : CompletedTask(name != "refused");
    }

    Log log;
    std::vector<Ref<IFailedPreconditionHandler>> handlers;
    TaskCompletionSource<bool> answer;
};

class TestExceptionHandler final : public Object, public IExceptionHandler {
public:
    bool TryHandle(const std::exception_ptr& exception) override {
        messages.push_back(MessageOf(exception));
        return doesHandle;
    }
    Log messages;
    bool doesHandle = true;
};

class CommandDispatcherTest : public testing::Test {
protected:
    CommandDispatcherTest() {
        registry->RegisterHandler(New<MoveHandler>());
        queues->AssociateTypeWithCommandQueue(TypeOf<Move>(), queue);
    }
    Task<bool> Dispatch(std::string name) { return dispatcher->CheckAndDispatchAsync(New<Move>(std::move(name))); }
    WorkloadStatus Pump() { return workload->PerformFrameWork({}); }

    SynchronizationContext main;
    SynchronizationContext::Scope scope{main};
    Ref<CommandHandlerRegistry> registry = New<CommandHandlerRegistry>();
    Ref<ManuallyPumpedCommandQueue> queue = New<ManuallyPumpedCommandQueue>();
    Ref<TypeMappedCommandQueue> queues = New<TypeMappedCommandQueue>();
    Ref<TestExceptionHandler> exceptionHandler = New<TestExceptionHandler>();
    Ref<CommandDispatcher> dispatcher = New<CommandDispatcher>(registry, queues, exceptionHandler);
    Ref<Executor> executor = New<Executor>();
    Ref<CommandQueueWorkload> workload = New<CommandQueueWorkload>(queue, executor);
};

TEST_F(CommandDispatcherTest, ExecutesOneCommandPerFrameInOrder) {
    const Task<bool> first = Dispatch("first"), refused = Dispatch("refused"), last = Dispatch("last");
    EXPECT_EQ(workload->Status(), WorkloadStatus::BlockingWork);
    EXPECT_FALSE(first.HasEnded());
    EXPECT_EQ(Pump(), WorkloadStatus::NoOutstandingWork); // two commands remain queued without blocking this frame
    EXPECT_TRUE(first.Result());
    EXPECT_FALSE(refused.HasEnded());
    EXPECT_EQ(workload->Status(), WorkloadStatus::BlockingWork);
    Pump();
    Pump();
    EXPECT_FALSE(refused.Result());
    EXPECT_TRUE(last.Result());
    EXPECT_THAT(executor->log, ElementsAre("first", "refused", "last"));
    EXPECT_EQ(executor->handlers.front(), LoggingFailedPreconditionHandler::Singleton());
    EXPECT_EQ(workload->Status(), WorkloadStatus::NoOutstandingWork);
}

TEST_F(CommandDispatcherTest, SlowCommandsDelayLaterCommands) {
    const Task<bool> slow = Dispatch("slow"), next = Dispatch("next");
    EXPECT_EQ(Pump(), WorkloadStatus::BlockingWork);
    EXPECT_EQ(Pump(), WorkloadStatus::BlockingWork);
    EXPECT_THAT(executor->log, ElementsAre("slow"));
    std::thread([&] { executor->answer.SetResult(true); }).join();
    EXPECT_FALSE(slow.HasEnded());
    main.Pump();
    EXPECT_TRUE(slow.Result());
    EXPECT_FALSE(next.HasEnded());
    Pump();
    EXPECT_TRUE(next.Result());
}

TEST_F(CommandDispatcherTest, RethrowsExceptionsThatTheHandlerDoesNotHandle) {
    const Task<bool> handled = Dispatch("broken"), cancelled = Dispatch("slow");
    Pump();
    EXPECT_FALSE(handled.Result());
    Pump();
    executor->answer.SetCancelled();
    EXPECT_FALSE(cancelled.Result());
    exceptionHandler->doesHandle = false;
    const Task<> unhandled = dispatcher->DispatchAsync(New<Move>("broken"));
    Pump();
    EXPECT_THROW(unhandled.ThrowUnlessSucceeded(), FormatException);
    EXPECT_THAT(exceptionHandler->messages, ElementsAre("broken", "The task was canceled.", "broken"));
}

TEST_F(CommandDispatcherTest, ChecksNeedAHandlerAndDispatchingNeedsAQueue) {
    const LogWatch messages;
    EXPECT_FALSE(dispatcher->CheckAndDispatchAsync(New<Jump>()).Result());
    EXPECT_FALSE(queue->AnyQueued());
    EXPECT_TRUE(dispatcher->DispatchAsync(New<Jump>()).HasSucceeded());
    EXPECT_THAT(exceptionHandler->messages,
                ElementsAre("Could not find an associated command queue for command of type Jump"));

    queues->AssociateTypeWithCommandQueue(TypeOf<Jump>(), queue);
    const Task<> jump = dispatcher->DispatchAsync(New<Jump>()); // DispatchAsync doesn't need a handler
    Pump();
    EXPECT_TRUE(jump.HasSucceeded());

    EXPECT_TRUE(dispatcher->CanExecuteCommand(*New<Move>("left")));
    EXPECT_FALSE(dispatcher->CanExecuteCommand(*New<Move>("up")));
    EXPECT_FALSE(dispatcher->CanExecuteCommand(*New<Jump>()));
    EXPECT_EQ(dispatcher->GetCosts(*New<Move>("left")).size(), 1);
    EXPECT_TRUE(dispatcher->GetCosts(*New<Jump>()).empty());
    EXPECT_EQ(messages.Messages().size(), 3);
}

} // namespace
} // namespace Qz::DeferredClient
