#pragma once
// An action of a player, represented as data that can be stored and sent. A command is applied by the handler for its
// exact class (ICommandHandler.h).
//
//     class FinishQuestCmd : public Object, public ISimCommand {
//         void ResolveSimInstances(Simulation& sim) override { _quest.RequireResolve(sim); }
//         SimInstanceRef<Quest> _quest;
//     };
#include "runtime/objects/Ref.h"

namespace Qz::DeferredSim {

class Simulation;

class ISimCommand {
public:
    virtual ~ISimCommand() = default;
    // Looks up the objects that the command refers to. The receiver of a command calls ResolveSimInstances() before
    // handling the command.
    virtual void ResolveSimInstances(Simulation& sim) {}
};

} // namespace Qz::DeferredSim
