#pragma once
// The base class of command handlers. It passes commands to the derived class as objects of their own class.
//
//     class FinishQuestHandler : public TypedSimCommandHandler<FinishQuestCmd> {
//         Ref<Simulation> Sim() const override { return _sim; }
//         Ref<ICommandProcessingDetails> GetProcessingDetails(const FinishQuestCmd&) override { … }
//         bool CanExecuteCommand(const FinishQuestCmd& command, IFailedPreconditionHandler& failed) override { … }
//         void Handle(FinishQuestCmd& command) override { command.Target()->Finish(); }
//     };
//
// GetCosts(), GetFailedCosts() and GenerateSyncCommands() return empty lists unless the handler overrides them. Passing
// a command of another class throws InvalidCastException.
#include "simulation/commands/ICommandHandler.h"

namespace Qz::DeferredSim {

template<class TCommand, class Interface = ICommandHandler>
class TypedCommandHandler : public Object, public Interface {
public:
    const Type& CommandType() const override { return TypeOf<TCommand>(); }
    Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) final {
        return GetProcessingDetails(Typed(command));
    }
    void Handle(ISimCommand& command) final { Handle(const_cast<TCommand&>(Typed(command))); }
    bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) final {
        return ValidateAdditionalData(Typed(command), additionalDataJson);
    }

protected:
    virtual Ref<ICommandProcessingDetails> GetProcessingDetails(const TCommand& command) = 0;
    virtual void Handle(TCommand& command) = 0;
    virtual bool ValidateAdditionalData(const TCommand& command, std::string_view additionalDataJson) { return true; }

    static const TCommand& Typed(const ISimCommand& command) {
        auto* typed = dynamic_cast<const TCommand*>(&command);
        if (!typed) RaiseWrongType(ObjectOf(&command)->GetType(), TypeOf<TCommand>());
        return *typed;
    }
};

template<class TCommand> class TypedSimCommandHandler : public TypedCommandHandler<TCommand, ISimCommandHandler> {
public:
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) final {
        return CanExecuteCommand(this->Typed(command), failed);
    }
    std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) final {
        return GetCosts(this->Typed(command));
    }
    std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) final {
        return GetFailedCosts(this->Typed(command));
    }
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) final {
        return GenerateSyncCommands(this->Typed(command));
    }

protected:
    virtual bool CanExecuteCommand(const TCommand& command, IFailedPreconditionHandler& failed) = 0;
    virtual std::vector<SpendableAndAmount> GetCosts(const TCommand& command) { return {}; }
    virtual std::vector<SpendableAndAmount> GetFailedCosts(const TCommand& command) { return {}; }
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const TCommand& command) { return {}; }
};

} // namespace Qz::DeferredSim
