#pragma once
// A command that does nothing except make the server advance the simulation to exactly the same time as the client. The
// client sends it if the result may depend on that time, for example after a SimRequiresSyncEvent (Simulation.h).
//
//     batch.Add(New<TimeStampedSimCommand>(targetTime, New<SyncSimUpdateCmd>(), 0, 0));
#include "simulation/commands/TypedSimCommandHandler.h"

namespace Qz::DeferredSim {

class SyncSimUpdateCmd final : public Object, public ISimCommand {
public:
    static void Describe(DescriptionOf<SyncSimUpdateCmd>& type);
};

class SyncSimUpdateCommandHandler final : public TypedSimCommandHandler<SyncSimUpdateCmd> {
public:
    Ref<Simulation> Sim() const override { return {}; }

protected:
    Ref<ICommandProcessingDetails> GetProcessingDetails(const SyncSimUpdateCmd&) override {
        return New<SimpleCommandProcessingDetails>(CommandSynchronization::RunAfter);
    }
    bool CanExecuteCommand(const SyncSimUpdateCmd&, IFailedPreconditionHandler&) override { return true; }
    void Handle(SyncSimUpdateCmd&) override {}
};

} // namespace Qz::DeferredSim
