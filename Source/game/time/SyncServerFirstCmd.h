#pragma once
// Sets the same new random seed on client and server before a command that the server applies first.
#include "content/Names.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/commands/TypedSimCommandHandler.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {

class SyncServerFirstCmd final : public Object, public ISimCommand {
public:
    explicit SyncServerFirstCmd(int64_t newSeed = 0) : NewSeed(newSeed) {}
    static void Describe(DescriptionOf<SyncServerFirstCmd>& type);

    int64_t NewSeed;
};

class SyncServerFirstCommandHandler final : public TypedSimCommandHandler<SyncServerFirstCmd> {
public:
    explicit SyncServerFirstCommandHandler(Ref<ISimulationProvider<MetaSimulation>> simProvider)
        : _simProvider(std::move(simProvider)) {}
    Ref<Simulation> Sim() const override;

protected:
    Ref<ICommandProcessingDetails> GetProcessingDetails(const SyncServerFirstCmd&) override {
        return New<SimpleCommandProcessingDetails>(CommandSynchronization::RunBefore);
    }
    bool CanExecuteCommand(const SyncServerFirstCmd&, IFailedPreconditionHandler&) override { return true; }
    void Handle(SyncServerFirstCmd& command) override;

private:
    Ref<ISimulationProvider<MetaSimulation>> _simProvider;
};

} // namespace Brackwen::Sim
