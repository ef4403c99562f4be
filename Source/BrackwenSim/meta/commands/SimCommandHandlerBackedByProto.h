#pragma once
// The handlers of player commands: content says when a command is allowed and what it costs (ProtoSimCommand.h), the
// handler what it does. Most need no more than a function:
//
//     static void SetName(MetaSimulation& sim, const SetPlayerNameCmd& command) { sim.Player()->SetName(command.Name); }
//
//     void RegisterPlayerCommands() {                                                  // called by RegisterMetaTypes()
//         SimCommandHandlers::Register({HandledBy("meta_sim_commands.set_player_name", &SetName), …});
//     }
//
// Others derive from SimCommandHandlerBackedByProto and are registered by SimCommandHandlerInfo::Of<…>(path).
//
// A command whose content should see more than that has a context of its own: ContextualSimCommandHandlerBackedByProto.
// Documents that MakeFetchRequests() asks for come as views, and go back changed if they can be stored.
//
// Handle() never raises: what fails is logged, and what was done until then stays. SimCommandHandlers.h lists handlers.
#include "BrackwenSim/meta/SimContext.h"
#include "BrackwenSim/meta/commands/ProtoSimCommand.h"
#include "BrackwenSim/meta/commands/SimCommandHandlers.h"
#include "BrackwenSim/meta/shared/SharedOperations.h"

namespace Brackwen::Sim {

class BrackwenSimulation;

// A command was applied.
struct SimCommandCompleteEvent {
    static void Describe(DescriptionOf<SimCommandCompleteEvent>& type);
};
// Telemetry no longer has to tell where resources come from and go to: the command that knew it is over.
struct ResetSourceSinkFieldEvent {
    static void Describe(DescriptionOf<ResetSourceSinkFieldEvent>& type);
};

// A context that wants to know what was paid.
class ICostAwareContext {
public:
    virtual ~ICostAwareContext() = default;
    virtual void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) = 0;
};

// All that doesn't depend on the classes of the simulation, the command and the context.
class AnySimCommandHandlerBackedByProto : public Object, public ISimCommandHandler {
public:
    using ISimCommandHandler::Handle;

    Ref<ICommandProcessingDetails> GetProcessingDetails(const ISimCommand& command) final;
    void Handle(ISimCommand& command) final;
    bool ValidateAdditionalData(const ISimCommand& command, std::string_view additionalDataJson) override;
    bool CanExecuteCommand(const ISimCommand& command, IFailedPreconditionHandler& failed) final;
    std::vector<SpendableAndAmount> GetCosts(const ISimCommand& command) final;
    std::vector<SpendableAndAmount> GetFailedCosts(const ISimCommand& command) final;
    std::vector<Ref<ISimCommand>> GenerateSyncCommands(const ISimCommand& command) override;

protected:
    AnySimCommandHandlerBackedByProto(Ref<SharedValueViewResolver> sharedViews, Ref<Proto::ProtoSimCommand> proto);

    virtual Ref<Object> MakeContext(const ISimCommand& command, const SharedViews& fetched) = 0;
    virtual FetchRequests MakeRequests(const ISimCommand& command) = 0;
    virtual void BeforeCosts(const Ref<Object>& context) = 0;
    virtual void Apply(const Ref<Object>& context) = 0;
    virtual void AfterCommand(const Ref<Object>& context) = 0;

    [[noreturn]] static void RaiseWrongCommand(const ISimCommand& command, const Type& wanted);

private:
    SharedViews Fetch(const ISimCommand& command);
    bool CanExecute(const Ref<Object>& context, IFailedPreconditionHandler& failed,
                    std::vector<SpendableAndAmount>& costs) const;
    void Run(ISimCommand& command, BrackwenSimulation& sim);

    Ref<SharedValueViewResolver> _sharedViews;
    Ref<Proto::ProtoSimCommand> _proto;
};

template<class TSim, class TCommand, class TContext>
class ContextualSimCommandHandlerBackedByProto : public AnySimCommandHandlerBackedByProto {
public:
    using SimClass = TSim;
    using CommandClass = TCommand;
    using Context = TContext;
    using ProtoClass = Proto::ProtoSimCommandOf<TContext>;

    ContextualSimCommandHandlerBackedByProto(const SimCommandServices& services, Ref<Proto::ProtoSimCommand> proto)
        : AnySimCommandHandlerBackedByProto(services.SharedViews, std::move(proto)),
          _simProvider(services.ProviderOf(std::type_identity<TSim>())) {}

    const Type& CommandType() const final { return TypeOf<TCommand>(); }
    Ref<Simulation> Sim() const final { return _simProvider->Sim(); }

protected:
    virtual Ref<TContext> CreateContext(const Ref<TSim>& sim, const Ref<TCommand>& command,
                                        const SharedViews& fetched) = 0;
    virtual void ApplySimConsequences(TContext& context) = 0;

    virtual FetchRequests MakeFetchRequests(const Ref<TSim>& sim, const TCommand& command) { return {}; }
    virtual void PreExecute(TContext& context) {} // before anything is paid
    virtual void PostExecute(TContext& context) {}

    static Ref<TCommand> Typed(const ISimCommand& command) {
        auto* typed = dynamic_cast<const TCommand*>(&command);
        if (!typed) RaiseWrongCommand(command, TypeOf<TCommand>());
        return RefTo(const_cast<TCommand*>(typed));
    }

private:
    Ref<Object> MakeContext(const ISimCommand& command, const SharedViews& fetched) final {
        return CreateContext(_simProvider->Sim(), Typed(command), fetched).template As<Object>();
    }
    FetchRequests MakeRequests(const ISimCommand& command) final {
        return MakeFetchRequests(_simProvider->Sim(), *Typed(command));
    }
    void BeforeCosts(const Ref<Object>& context) final { PreExecute(*context.Cast<TContext>()); }
    void Apply(const Ref<Object>& context) final { ApplySimConsequences(*context.Cast<TContext>()); }
    void AfterCommand(const Ref<Object>& context) final { PostExecute(*context.Cast<TContext>()); }

    Ref<ISimulationProvider<TSim>> _simProvider;
};

template<class TSim, class TCommand> class BasicSimCommandContext : public SimContext<TSim> {
public:
    BasicSimCommandContext(Ref<TSim> sim, Ref<TCommand> command)
        : SimContext<TSim>(std::move(sim)), Command(std::move(command)) {}
    static void Describe(DescriptionOf<BasicSimCommandContext>& type) {
        type.template Base<SimContext<TSim>>().Mark(Serialization::SerializedType());
        type.Field("Command", &BasicSimCommandContext::Command);
    }

    Ref<TCommand> Command;
};

template<class TSim, class TCommand>
class SimCommandHandlerBackedByProto
    : public ContextualSimCommandHandlerBackedByProto<TSim, TCommand, BasicSimCommandContext<TSim, TCommand>> {
public:
    using Context = BasicSimCommandContext<TSim, TCommand>;
    using ContextualSimCommandHandlerBackedByProto<TSim, TCommand, Context>::ContextualSimCommandHandlerBackedByProto;

protected:
    Ref<Context> CreateContext(const Ref<TSim>& sim, const Ref<TCommand>& command, const SharedViews&) final {
        return New<Context>(sim, command);
    }
};

template<class TSim, class TCommand>
class FunctionSimCommandHandler final : public SimCommandHandlerBackedByProto<TSim, TCommand> {
public:
    using Function = void (*)(TSim& sim, const TCommand& command);
    using typename SimCommandHandlerBackedByProto<TSim, TCommand>::Context;

    FunctionSimCommandHandler(const SimCommandServices& services, Ref<Proto::ProtoSimCommand> proto, Function apply)
        : SimCommandHandlerBackedByProto<TSim, TCommand>(services, std::move(proto)), _apply(apply) {}

protected:
    void ApplySimConsequences(Context& context) override { _apply(*context.Sim(), *context.Command); }

private:
    Function _apply;
};

template<class TSim, class TCommand>
SimCommandHandlerInfo HandledBy(std::string protoPath, void (*apply)(TSim& sim, const TCommand& command)) {
    using Handler = FunctionSimCommandHandler<TSim, TCommand>;
    SimCommandHandlerInfo info{std::move(protoPath),
                               &TypeOf<TCommand>(),
                               &TypeOf<TSim>(),
                               &TypeOf<TCommand>(),
                               &TypeOf<typename Handler::ProtoClass>(),
                               {}};
    info.Make = [apply](const SimCommandServices& services,
                        const Ref<Proto::ProtoSimCommand>& proto) -> Ref<ICommandHandler> {
        return New<Handler>(services, proto, apply);
    };
    return info;
}

} // namespace Brackwen::Sim
