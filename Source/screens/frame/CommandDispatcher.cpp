#include "screens/frame/CommandDispatcher.h"

#include "core/logging/QzLogger.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/TaskExtensions.h"
#include "simulation/commands/CommandHandlerRegistry.h"
#include "simulation/commands/FailureHandlers.h"

namespace Qz::DeferredClient {

using Core::QzLogger;
using DeferredSim::ISimCommandHandler;
using DeferredSim::SpendableAndAmount;

Ref<ISimCommandHandler> CommandDispatcher::FindSimHandler(const ISimCommand& command) const {
    Ref<ISimCommandHandler> handler = _commandHandlerRegistry->TryGetHandlerAs<ISimCommandHandler>(command);
    if (!handler)
        QzLogger::LogError(LogChannel, "No sim command handler found for command '{0}'",
                           ObjectOf(&command)->ToString());
    return handler;
}

bool CommandDispatcher::CanExecuteCommand(const ISimCommand& command) {
    return CanExecuteCommand(command, *DeferredSim::NullFailedPreconditionHandler::Singleton());
}

bool CommandDispatcher::CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) {
    const Ref<ISimCommandHandler> handler = FindSimHandler(command);
    return handler && handler->CanExecuteCommand(command, failed);
}

std::vector<SpendableAndAmount> CommandDispatcher::GetCosts(const ISimCommand& command) {
    const Ref<ISimCommandHandler> handler = FindSimHandler(command);
    return handler ? handler->GetCosts(command) : std::vector<SpendableAndAmount>();
}

std::vector<SpendableAndAmount> CommandDispatcher::GetFailedCosts(const ISimCommand& command) {
    const Ref<ISimCommandHandler> handler = FindSimHandler(command);
    return handler ? handler->GetFailedCosts(command) : std::vector<SpendableAndAmount>();
}

Task<bool> CommandDispatcher::CheckAndDispatchAsync(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) {
    if (!failed) failed = DeferredSim::LoggingFailedPreconditionHandler::Singleton();
    if (_commandHandlerRegistry->TryGetHandler(*command)) return Queue(std::move(command), std::move(failed));
    QzLogger::LogError(LogChannel, "No command handler found for command '{0}'", command.AsObject()->ToString());
    return CompletedTask(false);
}

void CommandDispatcher::Dispatch(Ref<ISimCommand> command) { ForgetTask(CheckAndDispatchAsync(std::move(command))); }

Task<> CommandDispatcher::DispatchAsync(Ref<ISimCommand> command) { return Queue(std::move(command), {}); }

Task<bool> CommandDispatcher::Queue(Ref<ISimCommand> command, Ref<IFailedPreconditionHandler> failed) {
    std::exception_ptr failure;
    try {
        co_return co_await _commandQueue->QueueCommand(std::move(command), std::move(failed));
    } catch (...) {
        failure = std::current_exception();
    }
    if (!_exceptionHandler->TryHandle(failure)) std::rethrow_exception(failure);
    co_return false;
}

} // namespace Qz::DeferredClient
