#pragma once
// A command is what a player does, as data. It is stored and sent, and applied by the handler of exactly its class
// (ICommandHandler.h).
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
    // Looks up the objects that the command refers to. The receiver of a command calls this before handling it.
    virtual void ResolveSimInstances(Simulation& sim) {}
};

} // namespace Qz::DeferredSim
