#pragma once
// Queues commands that the frame loop executes one at a time.
//
//     auto queue = New<ManuallyPumpedCommandQueue>();
//     Task<bool> wasExecuted = queue->QueueCommand(New<FinishQuestCmd>(quest));
//     auto workload = New<CommandQueueWorkload>(queue, executor);    // add it to a ThrottlingWorkloadTree
//
//     auto all = New<TypeMappedCommandQueue>();                      // selects a queue by the command's class
//     all->AssociateTypeWithCommandQueue(TypeOf<FinishQuestCmd>(), queue);
#include "runtime/collections/Dictionary.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/ICommandQueue.h"
#include "screens/frame/IFramePumpedWorkload.h"

#include <deque>

namespace Qz::DeferredClient {

// Executes a command. If the command can't be executed, reports the reason and returns false. The next command in the
// queue starts when the task has ended.
class IAsyncCommandExecutor {
public:
    virtual ~IAsyncCommandExecutor() = default;
    virtual Task<bool> CheckAndExecuteAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) = 0;
};

class ManuallyPumpedCommandQueue : public Object, public ICommandQueue {
public:
    struct Entry {
        Ref<ISimCommand> command;
        Ref<IFailedPreconditionHandler> failed;
        TaskCompletionSource<bool> outcome = {};
    };

    using ICommandQueue::QueueCommand;
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

    bool AnyQueued() const noexcept { return !_queue.empty(); }
    Entry Dequeue();
    void Close(); // drops all queued and future commands, and destroys the coroutines that wait for them

private:
    std::deque<Entry> _queue;
    bool _isClosed = false;
};

// Starts one command per call, unless the previous command is still being executed.
class CommandQueueWorkload final : public Object, public IFramePumpedWorkload {
public:
    CommandQueueWorkload(Ref<ManuallyPumpedCommandQueue> commandQueue, Ref<IAsyncCommandExecutor> asyncExecutor)
        : _commandQueue(std::move(commandQueue)), _asyncExecutor(std::move(asyncExecutor)) {}

    WorkloadStatus Status() const override;
    WorkloadStatus PerformFrameWork(TimeSpan deltaFrameTime) override;

private:
    Task<> Execute(ManuallyPumpedCommandQueue::Entry entry);

    Ref<ManuallyPumpedCommandQueue> _commandQueue;
    Ref<IAsyncCommandExecutor> _asyncExecutor;
    bool _isExecuting = false;
};

QZ_EXCEPTION(UnmappedCommandTypeException, Exception, "Could not find an associated command queue.");

class TypeMappedCommandQueue final : public Object, public ICommandQueue {
public:
    // Applies only to commands of exactly class `commandType`. Later associations replace earlier ones.
    void AssociateTypeWithCommandQueue(const Type& commandType, Ref<ICommandQueue> commandQueue);

    using ICommandQueue::QueueCommand;
    // Throws UnmappedCommandTypeException immediately for a command without a queue.
    Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) override;

private:
    Dictionary<const Type*, Ref<ICommandQueue>> _commandQueueTypeMap;
};

} // namespace Qz::DeferredClient
