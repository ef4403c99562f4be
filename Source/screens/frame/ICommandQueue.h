#pragma once
// Queues commands for execution in a later frame. Most code uses CommandDispatcher.h instead.
//
//     if (co_await queue->QueueCommand(New<FinishQuestCmd>(quest), panel)) …
#include "runtime/tasks/Task.h"
#include "simulation/commands/ISimCommand.h"

namespace Qz::DeferredSim {
class IFailedPreconditionHandler;
}

namespace Qz::DeferredClient {

using DeferredSim::IFailedPreconditionHandler;
using DeferredSim::ISimCommand;

class ICommandQueue {
public:
    virtual ~ICommandQueue() = default;
    // Returns whether the command was executed. If the command throws, the task fails. Unmet preconditions are reported
    // to `failed`, unless it is null.
    virtual Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) = 0;
    Task<bool> QueueCommand(Ref<ISimCommand> command) { return QueueCommand(std::move(command), {}); }
};

} // namespace Qz::DeferredClient
