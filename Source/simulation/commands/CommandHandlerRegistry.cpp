#include "simulation/commands/CommandHandlerRegistry.h"

#include "runtime/text/Format.h"
#include "runtime/types/Describe.h"

namespace Qz::DeferredSim {

QZ_ENUMERATION(CommandSynchronization, RunBefore, RunAfter)

void CommandHandlerRegistry::RegisterHandler(const Ref<ICommandHandler>& handler) {
    if (!_registeredHandlers.TryAdd(&handler->CommandType(), handler))
        throw InvalidOperationException(
            Format("ICommandHandler already exists in registry for command type '{0}'", handler->CommandType()));
}

Ref<ICommandHandler> CommandHandlerRegistry::TryGetHandler(const ISimCommand& command) const {
    const Ref<ICommandHandler>* handler = _registeredHandlers.Find(&ObjectOf(&command)->GetType());
    return handler ? *handler : nullptr;
}

} // namespace Qz::DeferredSim
