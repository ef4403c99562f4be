#pragma once
// An action of the player. A command's class defines everything about it: what is stored and sent, where the content
// has its rules (ProtoSimCommand.h), and what it does once its requirements are met and its costs are paid.
//
//     class SetPlayerNameCmd final : public MetaCommand {                                  // in the header
//     public:
//         static void Describe(DescriptionOf<SetPlayerNameCmd>& type);
//         void Apply(MetaSimulation& sim) const override;
//
//         std::string Name;
//     };
//
//     QZ_COMMAND(SetPlayerNameCmd, "meta_sim_commands.set_player_name", Name)                 // in the .cpp file
//     void SetPlayerNameCmd::Apply(MetaSimulation& sim) const { sim.Player()->SetName(Name); }
//
// Register the command with SimCommandHandlers::Register(), among the types of its folder.
//
// Expressions in the content see `Sim` and `Command`. A command that shows them more, or that needs documents from the
// server, creates a context of its own: derive it from ContextualMetaCommand.
#include "expressions/nodes/Expression.h"
#include "game/SimContext.h"
#include "game/shared/SharedOperations.h"
#include "simulation/commands/ICommandHandler.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {

// The base of commands for any simulation. The handler calls these functions in this order, with the context that the
// command created.
class SimCommand : public Object, public ISimCommand {
public:
    // If the command needs documents from the server, the server applies it first.
    virtual FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const { return {}; }
    virtual Ref<Object> MakeContext(const Ref<Simulation>& sim, const SharedViews& fetched) const = 0;
    virtual bool IsAllowed(Object& context, IFailedPreconditionHandler& failed) const { return true; }
    virtual void BeforeCosts(Object& context) const {}
    virtual void Consequences(Object& context) const = 0;
    virtual void AfterCommand(Object& context) const {}

    // Commands that the server applies along with this one, and sends to the client.
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const Ref<Simulation>& sim) const;

    static void DescribeBase(TypeDescription& type) { type.Implements<ISimCommand>(); }
};

// The context of a command's expressions in the content. There, `Command` has the command's own class.
template<class TSim> class CommandContext : public SimContext<TSim> {
public:
    CommandContext(Ref<TSim> sim, const SimCommand& command);
    static void Describe(DescriptionOf<CommandContext>& type);

    Ref<ISimCommand> Command;
};

// The base of commands for simulations of one class.
template<class TSim> class CommandOn : public SimCommand {
public:
    using Context = CommandContext<TSim>;

    // Checks what the requirements in the content can't express. Nothing that happens after this is undone, so anything
    // that could prevent the command has to be found here.
    virtual bool CheckAdditionalPreconditions(TSim& sim, IFailedPreconditionHandler& failed) const { return true; }
    virtual void PreExecute(TSim& sim) const {} // before anything is paid
    virtual void Apply(TSim& sim) const = 0;

private:
    Ref<Object> MakeContext(const Ref<Simulation>& sim, const SharedViews& fetched) const final;
    bool IsAllowed(Object& context, IFailedPreconditionHandler& failed) const final;
    void BeforeCosts(Object& context) const final;
    void Consequences(Object& context) const final;
};

// Commands for the player's simulation. Those of a round are ZidorSimCommands. CommandOn.h has the code that both
// share.
using MetaCommandContext = CommandContext<MetaSimulation>;
extern template class CommandContext<MetaSimulation>;
extern template class CommandOn<MetaSimulation>;
class MetaCommand : public CommandOn<MetaSimulation> {};

template<class TContext> class ContextualMetaCommand : public SimCommand {
public:
    using Context = TContext;

    virtual Ref<TContext> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const = 0;
    virtual bool CheckAdditionalPreconditions(TContext& context, IFailedPreconditionHandler& failed) const {
        return true;
    }
    virtual void PreExecute(TContext& context) const {}
    virtual void Apply(TContext& context) const = 0;
    virtual void PostExecute(TContext& context) const {}

private:
    Ref<Object> MakeContext(const Ref<Simulation>& sim, const SharedViews& fetched) const final {
        return CreateContext(sim.Cast<MetaSimulation>(), fetched);
    }
    bool IsAllowed(Object& context, IFailedPreconditionHandler& failed) const final {
        return CheckAdditionalPreconditions(static_cast<TContext&>(context), failed);
    }
    void BeforeCosts(Object& context) const final { PreExecute(static_cast<TContext&>(context)); }
    void Consequences(Object& context) const final { Apply(static_cast<TContext&>(context)); }
    void AfterCommand(Object& context) const final { PostExecute(static_cast<TContext&>(context)); }
};

// A context that wants to know what was paid.
class ICostAwareContext {
public:
    virtual ~ICostAwareContext() = default;
    virtual void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) = 0;
};

// Marks a command's class with the path of its content, and with the context that the content's expressions see.
struct CommandContent {
    std::string path;
    const Type* context;
};
void DescribeCommand(TypeDescription& type, Ref<Object> (*make)(), CommandContent content);

} // namespace Brackwen::Sim

#define QZ_COMMAND(TYPE, PATH, ...)                                                                                    \
    void TYPE::Describe(::Qz::DescriptionOf<TYPE>& type) {                                                             \
        using Self [[maybe_unused]] = TYPE;                                                                            \
        TYPE::DescribeBase(type);                                                                                      \
        ::Brackwen::Sim::DescribeCommand(type, &::Qz::NewObject<TYPE>, {PATH, &::Qz::TypeOf<TYPE::Context>()});        \
        QZ_EACH(QZ_SERIALIZED_FIELD, __VA_ARGS__)                                                                      \
    }
