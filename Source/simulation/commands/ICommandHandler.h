#pragma once
// Applies the commands of one class to a simulation, on the client and again on the server. Most handlers derive from
// TypedSimCommandHandler.
#include "simulation/commands/ISimCommand.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Qz::DeferredSim {

// Specifies which side applies a command first. For a sync command (GenerateSyncCommands), specifies whether it is
// applied before or after the command that it accompanies.
enum class CommandSynchronization : int32_t {
    RunBefore, // the server applies the command first, and the client after the reply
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
    virtual Ref<Simulation> Sim() const = 0; // null if the handler doesn't use a simulation
    virtual Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) = 0;
    virtual void Handle(ISimCommand& command) = 0;
    // Validates the JSON that the client sent along with a command that the server applies first.
    virtual bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) = 0;
};

class ISimCommandHandler : public ICommandHandler {
public:
    // Returns whether the command can be executed now. If not, reports the reason to `failed`.
    virtual bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) = 0;
    virtual std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) = 0;
    virtual std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) = 0; // costs that can't be paid
    // Creates the commands that the server applies along with `command` and sends to the client.
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) = 0;
};

} // namespace Qz::DeferredSim
