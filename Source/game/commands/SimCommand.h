#pragma once
// A command is an action of the player. Its class defines the fields that are stored and sent, the path of its rules in
// the content (ProtoSimCommand.h), and what it does once its requirements are met and its costs are paid.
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
// Register commands with SimCommandHandlers::Register(), together with the other types of their folder.
//
// Expressions in the content can access `Sim` and `Command`. A command that provides more data to them, or that needs
// documents from the server, derives from ContextualMetaCommand and creates its own context.
#include "expressions/nodes/Expression.h"
#include "game/SimContext.h"
#include "game/shared/SharedOperations.h"
#include "simulation/commands/ICommandHandler.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {

// The base class of commands for any simulation. The handler calls these functions in this order, and passes them the
// context that MakeContext() returned.
class SimCommand : public Object, public ISimCommand {
public:
    // Returns the documents that the command needs. If there are any, the server applies the command first.
    virtual FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const { return {}; }
    virtual Ref<Object> MakeContext(const Ref<Simulation>& sim, const SharedViews& fetched) const = 0;
    virtual bool IsAllowed(Object& context, IFailedPreconditionHandler& failed) const { return true; }
    virtual void BeforeCosts(Object& context) const {}
    virtual void ApplyConsequences(Object& context) const = 0;
    virtual void AfterCommand(Object& context) const {}

    // Returns additional commands that the server applies along with this one, and sends to the client.
    virtual std::vector<Ref<ISimCommand>> GenerateSyncCommands(const Ref<Simulation>& sim) const;

    static void DescribeBase(TypeDescription& type) { type.Implements<ISimCommand>(); }
};

// The context of a command's expressions in the content. In these expressions, `Command` has the type of the command's
// class.
template<class TSim> class CommandContext : public SimContext<TSim> {
public:
    CommandContext(Ref<TSim> sim, const SimCommand& command);
    static void Describe(DescriptionOf<CommandContext>& type);

    Ref<ISimCommand> Command;
};

// The base class of commands for a specific class of simulations.
template<class TSim> class CommandOn : public SimCommand {
public:
    using Context = CommandContext<TSim>;

    // Checks preconditions that the content can't express. Later steps are never rolled back, so this function must
    // detect everything that could make the command fail.
    virtual bool CheckAdditionalPreconditions(TSim& sim, IFailedPreconditionHandler& failed) const { return true; }
    virtual void PreExecute(TSim& sim) const {} // called before the costs are paid
    virtual void Apply(TSim& sim) const = 0;

private:
    Ref<Object> MakeContext(const Ref<Simulation>& sim, const SharedViews& fetched) const final;
    bool IsAllowed(Object& context, IFailedPreconditionHandler& failed) const final;
    void BeforeCosts(Object& context) const final;
    void ApplyConsequences(Object& context) const final;
};

// Commands for the player's simulation derive from MetaCommand, and commands for a bingo round from ZidorSimCommand.
// CommandOn.h contains their shared code.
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
    void ApplyConsequences(Object& context) const final { Apply(static_cast<TContext&>(context)); }
    void AfterCommand(Object& context) const final { PostExecute(static_cast<TContext&>(context)); }
};

// A context that receives the costs that were paid.
class ICostAwareContext {
public:
    virtual ~ICostAwareContext() = default;
    virtual void SetSpentCosts(const std::vector<SpendableAndAmount>& costs) = 0;
};

// Type markup of a command: the path of its rules in the content, and the context type of their expressions.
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
