#include "screens/frame/ManuallyPumpedCommandQueue.h"

#include "simulation/commands/FailureHandlers.h"

namespace Qz::DeferredClient {

Task<bool> ManuallyPumpedCommandQueue::QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) {
    if (_isClosed) return TaskCompletionSource<bool>().GetTask();
    if (!failed) failed = DeferredSim::NullFailedPreconditionHandler::Singleton();
    _queue.push_back({std::move(command), std::move(failed)});
    return _queue.back().outcome.GetTask();
}

ManuallyPumpedCommandQueue::Entry ManuallyPumpedCommandQueue::Dequeue() {
    Entry first = std::move(_queue.front());
    _queue.pop_front();
    return first;
}

void ManuallyPumpedCommandQueue::Close() {
    _isClosed = true;
    const auto dropped = std::exchange(_queue, {}); // destroying the entries may call this queue again
}

WorkloadStatus CommandQueueWorkload::Status() const {
    return _isExecuting || _commandQueue->AnyQueued() ? WorkloadStatus::BlockingWork
                                                      : WorkloadStatus::NoOutstandingWork;
}

WorkloadStatus CommandQueueWorkload::PerformFrameWork(TimeSpan) {
    if (!_isExecuting && _commandQueue->AnyQueued()) (void)Execute(_commandQueue->Dequeue());
    return _isExecuting ? WorkloadStatus::BlockingWork : WorkloadStatus::NoOutstandingWork;
}

// Continues as soon as the command has been executed, not in a later frame. Otherwise, presentation work that waits for
// the command would keep blocking the frame.
Task<> CommandQueueWorkload::Execute(ManuallyPumpedCommandQueue::Entry entry) {
    struct Executing {
        bool& isExecuting;
        explicit Executing(bool& flag) : isExecuting(flag) { isExecuting = true; }
        ~Executing() { isExecuting = false; }
    };
    bool wasExecuted = false;
    std::exception_ptr failure;
    {
        const Executing executing(_isExecuting);
        try {
            wasExecuted =
                co_await _asyncExecutor->CheckAndExecuteAsync(std::move(entry.command), std::move(entry.failed));
        } catch (...) {
            failure = std::current_exception();
        }
    }
    if (failure)
        entry.outcome.SetFailure(std::move(failure));
    else
        entry.outcome.SetResult(wasExecuted);
}

void TypeMappedCommandQueue::AssociateTypeWithCommandQueue(const Type& commandType, Ref<ICommandQueue> commandQueue) {
    _commandQueueTypeMap[&commandType] = std::move(commandQueue);
}

Task<bool> TypeMappedCommandQueue::QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) {
    const Type& type = command.AsObject()->GetType();
    const Ref<ICommandQueue>* queue = _commandQueueTypeMap.Find(&type);
    if (!queue)
        throw UnmappedCommandTypeException("Could not find an associated command queue for command of type " +
                                           std::string(type.Name()));
    return (*queue)->QueueCommand(std::move(command), std::move(failed));
}

} // namespace Qz::DeferredClient
