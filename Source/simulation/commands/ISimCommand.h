#pragma once
// What a player does, as data: stored, sent, and applied by the handler of exactly its class (ICommandHandler.h).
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
    // Looks up the objects that the command refers to. Called before a command that was received is handled.
    virtual void ResolveSimInstances(Simulation& sim) {}
};

} // namespace Qz::DeferredSim
