#pragma once
// Sends the player's actions to the simulation as commands.
//
//     dispatcher->Dispatch(New<SeenTownCmd>()); // doesn't wait for the result
//     if (co_await dispatcher->CheckAndDispatchAsync(New<FinishQuestCmd>(quest), panel)) Celebrate();
//     button->SetEnabled(dispatcher->CanExecuteCommand(command));
//
// Commands are executed in a later frame (see ManuallyPumpedCommandQueue.h). If a command throws and the exception
// handler handles the exception, the command counts as not executed. Other exceptions are propagated to the caller.
#include "screens/frame/ICommandQueue.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Qz::DeferredSim {
class CommandHandlerRegistry;
class ISimCommandHandler;
} // namespace Qz::DeferredSim

namespace Qz::DeferredClient {

class IExceptionHandler {
public:
    virtual ~IExceptionHandler() = default;
    virtual bool TryHandle(const std::exception_ptr& exception) = 0; // returns false if it can't handle the exception
};

class CommandDispatcher final : public Object {
public:
    static constexpr std::string_view LogChannel = "CommandDispatcher";

    CommandDispatcher(Ref<DeferredSim::CommandHandlerRegistry> commandHandlerRegistry, Ref<ICommandQueue> commandQueue,
                      Ref<IExceptionHandler> exceptionHandler)
        : _commandHandlerRegistry(std::move(commandHandlerRegistry)), _commandQueue(std::move(commandQueue)),
          _exceptionHandler(std::move(exceptionHandler)) {}

    // These functions query the command's handler. If there is no handler, they return false or an empty list.
    bool CanExecuteCommand(const ISimCommand& command);
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed);
    std::vector<DeferredSim::SpendableAndAmount> GetCosts(const ISimCommand& command);
    std::vector<DeferredSim::SpendableAndAmount> GetFailedCosts(const ISimCommand& command);

    // Returns whether the command was executed. Unmet preconditions are reported to `failed`, or logged if it is null.
    Task<bool> CheckAndDispatchAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed = {});
    void Dispatch(Ref<ISimCommand> command); // does the same without waiting for the result
    // Queues the command even if it has no handler. Unmet preconditions aren't reported.
    Task<> DispatchAsync(Ref<ISimCommand> command);

private:
    Ref<DeferredSim::ISimCommandHandler> FindSimHandler(const ISimCommand& command) const;
    Task<bool> Queue(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed);

    Ref<DeferredSim::CommandHandlerRegistry> _commandHandlerRegistry;
    Ref<ICommandQueue> _commandQueue;
    Ref<IExceptionHandler> _exceptionHandler;
};

} // namespace Qz::DeferredClient
