#pragma once
// Runs the commands of one class. Content says when a command is allowed and what it costs (ProtoSimCommand.h); the
// command's class says what it does (SimCommand.h). The command gets the documents that it requests as views.
// Afterwards, these are stored again, except for read-only ones.
//
// Handle() never throws: failures are logged, and whatever was done before stays.
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommand.h"
#include "game/commands/SimCommandHandlers.h"

namespace Brackwen::Sim {

class BrackwenSimulation;

// A command begins. Until it ends, telemetry counts what the player gets and pays under the command's name, unless the
// command names a more specific source (telemetry/SourceSinkEvents.h).
struct SimCommandStartEvent {
    Ref<ProtoSimCommand> Rules;
    const ISimCommand* Command = nullptr; // only to identify it: the event may outlive it
};
// A command was applied.
struct SimCommandCompleteEvent {
    static void Describe(DescriptionOf<SimCommandCompleteEvent>& type);
};
// The command is over, so telemetry forgets where resources come from and go to.
struct ResetSourceSinkFieldEvent {
    static void Describe(DescriptionOf<ResetSourceSinkFieldEvent>& type);
};

class SimCommandHandlerBackedByProto final : public Object, public ISimCommandHandler {
public:
    using SimGetter = std::function<Ref<Simulation>()>; // returns the simulation that the command is for

    // The command's rules are the content with this id.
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
    // Looked up anew for each call, because a patch, or the next player whom the server loads, may bring other content.
    Ref<ProtoSimCommand> Rules() const;
    const SimCommand& Typed(const ISimCommand& command) const;
    FetchRequests MakeRequests(const ISimCommand& command) const { return Typed(command).MakeFetchRequests(Sim()); }
    SharedViews Fetch(const ISimCommand& command) const;
    Ref<Object> MakeContext(const ISimCommand& command) const {
        return Typed(command).MakeContext(Sim(), Fetch(command));
    }
    bool CanExecute(const SimCommand& command, const Ref<Object>& context, IFailedPreconditionHandler& failed,
                    std::vector<SpendableAndAmount>& costs) const;
    void Run(const SimCommand& command, BrackwenSimulation& sim);

    const Type& _commandType;
    SimGetter _sim;
    Ref<SharedValueViewResolver> _sharedViews;
    int32_t _protoID;
};

} // namespace Brackwen::Sim
