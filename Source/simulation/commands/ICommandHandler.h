#pragma once
// Applies the commands of one class to a simulation, on the client and again on the server. Most derive from
// TypedSimCommandHandler.h.
#include "simulation/commands/ISimCommand.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Qz::DeferredSim {

// Who applies a command first. Of commands that come along with another one: when they are applied.
enum class CommandSynchronization : int32_t {
    RunBefore, // the server, and the client after its reply · before the other one
    RunAfter,  // the client, at once; the server replays it · after the other one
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
    virtual Ref<Simulation> Sim() const = 0; // empty for a handler that works on none
    virtual Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) = 0;
    virtual void Handle(ISimCommand& command) = 0;
    // Of JSON text that came with a command which the server applies first.
    virtual bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) = 0;
};

class ISimCommandHandler : public ICommandHandler {
public:
    // Reports what is in the way.
    virtual bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) = 0;
    virtual std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) = 0;
    virtual std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) = 0; // which can't be paid now
    // Commands that the server applies along with this one, and sends to the client.
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) = 0;
};

} // namespace Qz::DeferredSim
