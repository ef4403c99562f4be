#pragma once
// The way of a player's action into the game.
//
//     dispatcher->Dispatch(New<SeenTownCmd>()); // nobody waits for it
//     if (co_await dispatcher->CheckAndDispatchAsync(New<FinishQuestCmd>(quest), panel)) Celebrate();
//     button->SetEnabled(dispatcher->CanExecuteCommand(command));
//
// A command is executed in a later frame (see ManuallyPumpedCommandQueue.h). A failure that the exception handler takes
// care of counts as not executed; the others are raised.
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
    virtual bool TryHandle(const std::exception_ptr& exception) = 0; // false: not mine
};

class CommandDispatcher final : public Object {
public:
    static constexpr std::string_view LogChannel = "CommandDispatcher";

    CommandDispatcher(Ref<DeferredSim::CommandHandlerRegistry> commandHandlerRegistry, Ref<ICommandQueue> commandQueue,
                      Ref<IExceptionHandler> exceptionHandler)
        : _commandHandlerRegistry(std::move(commandHandlerRegistry)), _commandQueue(std::move(commandQueue)),
          _exceptionHandler(std::move(exceptionHandler)) {}

    // What the command's handler says: false and nothing without one.
    bool CanExecuteCommand(const ISimCommand& command);
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed);
    std::vector<DeferredSim::SpendableAndAmount> GetCosts(const ISimCommand& command);
    std::vector<DeferredSim::SpendableAndAmount> GetFailedCosts(const ISimCommand& command);

    // Whether it was executed. `failed` hears what was in the way; without one it is logged.
    Task<bool> CheckAndDispatchAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed = {});
    void Dispatch(Ref<ISimCommand> command); // the same, for those who don't wait for it
    // Nobody hears what was in the way. Commands without a handler of their own are queued, too.
    Task<> DispatchAsync(Ref<ISimCommand> command);

private:
    Ref<DeferredSim::ISimCommandHandler> FindSimHandler(const ISimCommand& command) const;
    Task<bool> Queue(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed);

    Ref<DeferredSim::CommandHandlerRegistry> _commandHandlerRegistry;
    Ref<ICommandQueue> _commandQueue;
    Ref<IExceptionHandler> _exceptionHandler;
};

} // namespace Qz::DeferredClient
