#pragma once
// Executes all commands of one class. The content defines their requirements and costs (ProtoSimCommand.h), and the
// class defines their effects (SimCommand.h). A command receives the documents that it requests as views. Afterwards,
// all views except for read-only ones are stored again.
//
// Handle() never throws. It logs failures, and doesn't roll back changes that were made before the failure.
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommand.h"
#include "game/commands/SimCommandHandlers.h"

namespace Brackwen::Sim {

class BrackwenSimulation;

// Published when a command starts. Until it ends, telemetry attributes all gains and costs to the command, unless the
// command sets another source (telemetry/SourceSinkEvents.h).
struct SimCommandStartEvent {
    Ref<ProtoSimCommand> Rules;
    const ISimCommand* Command = nullptr; // only for identification, because the event may outlive the command
};
// Published after a command was applied.
struct SimCommandCompleteEvent {
    static void Describe(DescriptionOf<SimCommandCompleteEvent>& type);
};
// Published when a command ends. Telemetry then resets the source that it reports for resources.
struct ResetSourceSinkFieldEvent {
    static void Describe(DescriptionOf<ResetSourceSinkFieldEvent>& type);
};

class SimCommandHandlerBackedByProto final : public Object, public ISimCommandHandler {
public:
    using SimGetter = std::function<Ref<Simulation>()>; // returns the simulation that the command changes

    // `protoID` identifies the command's rules in the content.
    SimCommandHandlerBackedByProto(const Type& commandType, SimGetter sim, Ref<SharedValueViewResolver> sharedViews,
                                   int32_t protoID);

    const Type& CommandType() const override { return _commandType; }
    Ref<Simulation> Sim() const override { return _sim(); }
    Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) override;
    void Handle(ISimCommand& command) override;
    bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) override;
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) override;
    std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) override;
    std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) override;
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) override;

private:
    // Looks up the rules on each call, because the content may change after a patch or when the server loads another
    // player.
    Ref<ProtoSimCommand> Rules() const;
    const SimCommand& Typed(const ISimCommand& command) const;
    FetchRequests MakeRequests(const ISimCommand& command) const { return Typed(command).MakeFetchRequests(Sim()); }
    SharedViews FetchViews(const ISimCommand& command) const;
    Ref<Object> MakeContext(const ISimCommand& command) const {
        return Typed(command).MakeContext(Sim(), FetchViews(command));
    }
    bool CanExecute(const SimCommand& command, const Ref<Object>& context, IFailedPreconditionHandler& failed,
                    std::vector<SpendableAndAmount>& costs) const;
    void RunCommand(const SimCommand& command, BrackwenSimulation& sim);

    const Type& _commandType;
    SimGetter _sim;
    Ref<SharedValueViewResolver> _sharedViews;
    int32_t _protoID;
};

} // namespace Brackwen::Sim
