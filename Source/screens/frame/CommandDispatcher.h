#pragma once
// Passes the player's actions on to the game, as commands.
//
//     dispatcher->Dispatch(New<SeenTownCmd>()); // nobody waits for it
//     if (co_await dispatcher->CheckAndDispatchAsync(New<FinishQuestCmd>(quest), panel)) Celebrate();
//     button->SetEnabled(dispatcher->CanExecuteCommand(command));
//
// A command is executed in a later frame (see ManuallyPumpedCommandQueue.h). If it fails, and the exception handler
// deals with that, it counts as not executed; other failures are thrown.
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
    virtual bool TryHandle(const std::exception_ptr& exception) = 0; // false if it can't
};

class CommandDispatcher final : public Object {
public:
    static constexpr std::string_view LogChannel = "CommandDispatcher";

    CommandDispatcher(Ref<DeferredSim::CommandHandlerRegistry> commandHandlerRegistry, Ref<ICommandQueue> commandQueue,
                      Ref<IExceptionHandler> exceptionHandler)
        : _commandHandlerRegistry(std::move(commandHandlerRegistry)), _commandQueue(std::move(commandQueue)),
          _exceptionHandler(std::move(exceptionHandler)) {}

    // These ask the command's handler. Without one they return false, or an empty list.
    bool CanExecuteCommand(const ISimCommand& command);
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed);
    std::vector<DeferredSim::SpendableAndAmount> GetCosts(const ISimCommand& command);
    std::vector<DeferredSim::SpendableAndAmount> GetFailedCosts(const ISimCommand& command);

    // Returns whether it was executed. `failed` is told which precondition isn't met; without it, that is logged.
    Task<bool> CheckAndDispatchAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed = {});
    void Dispatch(Ref<ISimCommand> command); // the same, for callers that don't wait
    // Queues the command even if it has no handler, and doesn't report preconditions that aren't met.
    Task<> DispatchAsync(Ref<ISimCommand> command);

private:
    Ref<DeferredSim::ISimCommandHandler> FindSimHandler(const ISimCommand& command) const;
    Task<bool> Queue(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed);

    Ref<DeferredSim::CommandHandlerRegistry> _commandHandlerRegistry;
    Ref<ICommandQueue> _commandQueue;
    Ref<IExceptionHandler> _exceptionHandler;
};

} // namespace Qz::DeferredClient
