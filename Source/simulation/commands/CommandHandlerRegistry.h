#pragma once
// Finds the handler of a command by the command's exact class.
//
//     registry.RegisterHandler(New<FinishQuestHandler>(sim));
//     if (auto handler = registry.TryGetHandlerAs<ISimCommandHandler>(*command)) handler->Handle(*command);
#include "runtime/collections/Dictionary.h"
#include "simulation/commands/ICommandHandler.h"

namespace Qz::DeferredSim {

class CommandHandlerRegistry : public Object {
public:
    void RegisterHandler(const Ref<ICommandHandler>& handler); // throws if the command class already has a handler
    Ref<ICommandHandler> TryGetHandler(const ISimCommand& command) const;
    template<class T> Ref<T> TryGetHandlerAs(const ISimCommand& command) const {
        return TryGetHandler(command).template As<T>();
    }
    void Clear() { _registeredHandlers.Clear(); }

private:
    Dictionary<const Type*, Ref<ICommandHandler>> _registeredHandlers;
};

} // namespace Qz::DeferredSim
