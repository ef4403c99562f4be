#pragma once
// Takes commands that are to be executed in a later frame. Most code dispatches them through CommandDispatcher.h.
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
    // Returns whether the command was executed. If that throws, the task fails. `failed` is told which precondition
    // isn't met; it may be null.
    virtual Task<bool> QueueCommand(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) = 0;
    Task<bool> QueueCommand(Ref<ISimCommand> command) { return QueueCommand(std::move(command), {}); }
};

} // namespace Qz::DeferredClient
