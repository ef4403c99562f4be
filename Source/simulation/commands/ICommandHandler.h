#pragma once
// A command handler applies the commands of one class to a simulation, on the client and again on the server. Most
// handlers derive from TypedSimCommandHandler.
#include "simulation/commands/ISimCommand.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Qz::DeferredSim {

// Which side applies a command first. For a sync command (GenerateSyncCommands), RunBefore and RunAfter say whether it
// is applied before or after the command that it comes with.
enum class CommandSynchronization : int32_t {
    RunBefore, // the server applies the command, and the client after the reply
    RunAfter,  // the client applies the command immediately, and the server replays it
};
void Describe(DescriptionOf<CommandSynchronization>& type);

class ICommandProcessingDetails {
public:
    virtual ~ICommandProcessingDetails() = default;
    virtual CommandSynchronization Synchronization() const = 0;
};

class SimpleCommandProcessingDetails final : public Object, public ICommandProcessingDetails {
public:
    explicit SimpleCommandProcessingDetails(CommandSynchronization synchronization)
        : _synchronization(synchronization) {}
    CommandSynchronization Synchronization() const override { return _synchronization; }

private:
    CommandSynchronization _synchronization;
};

class ICommandHandler {
public:
    virtual ~ICommandHandler() = default;

    virtual const Type& CommandType() const = 0;
    virtual Ref<Simulation> Sim() const = 0; // null for a handler that works on no simulation
    virtual Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) = 0;
    virtual void Handle(ISimCommand& command) = 0;
    // Checks the JSON text that the client sent along with a command which the server applies first.
    virtual bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) = 0;
};

class ISimCommandHandler : public ICommandHandler {
public:
    // Says whether the command is possible now, and tells `failed` what is in the way.
    virtual bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) = 0;
    virtual std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) = 0;
    virtual std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) = 0; // what can't be paid now
    // Makes the commands that the server applies along with this one, and sends to the client.
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) = 0;
};

} // namespace Qz::DeferredSim
