#pragma once
// This command does nothing. Its time stamp makes the server advance the simulation to exactly the same moment as the
// client did, if that decided what happened (SimRequiresSyncEvent in Simulation.h).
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
