#pragma once
// What content says about a command of the player: when it is allowed, what it costs, and whether the server applies it
// first.
//
//     "meta_sim_commands": {"roll_powerup_bundle": {
//         "requirement": {"exp": "Sim.Player.Level >= 5", "user_error": "^Level 5 and up^"},
//         "costs": [{"spendable": "Sim.Resources.Chips", "amount": "Command.Count * 10"}],
//         "server_first": "Command.Count > 1"}}
//
// Its expressions see the context of the command's handler (SimCommandHandlerBackedByProto.h). Every entry needs a
// handler, and every handler an entry.
#include "BrackwenSim/content/ICustomProtoCollection.h"
#include "BrackwenSim/content/ProtoRequirement.h"
#include "BrackwenSim/meta/resources/ProtoCosts.h"

namespace Brackwen::Sim::Proto {

// Whatever the context is. One of another class raises InvalidCastException.
class ProtoSimCommand : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoSimCommand>& type);

    virtual std::vector<SpendableAndAmount> GetCosts(const Ref<Object>& context) const = 0; // one for each resource
    virtual bool CheckRequirements(const Ref<Object>& context, IFailedPreconditionHandler& failed) const = 0;
    virtual bool HasServerFirst() const = 0;
    virtual bool IsServerFirst(const Ref<Object>& context) const = 0;
};

template<class TContext> class ProtoSimCommandOf final : public ProtoSimCommand {
public:
    ProtoSimCommandOf()
        requires ExpressionContext<TContext>
    = default;
    static void Describe(DescriptionOf<ProtoSimCommandOf>& type) {
        ProtoDescription b(type);
        b.template Base<ProtoSimCommand>();
        b.Ignored();
        KEY(_costs, "costs").Validated();
        KEY(_requirements, "requirement").Validated();
        KEY(_isServerFirst, "server_first");
    }

    std::vector<SpendableAndAmount> GetCosts(const Ref<Object>& context) const override {
        return _costs ? _costs->GetCosts(context.Cast<TContext>()) : std::vector<SpendableAndAmount>();
    }
    bool CheckRequirements(const Ref<Object>& context, IFailedPreconditionHandler& failed) const override {
        return !_requirements ||
               _requirements->CheckRequirements(context.Cast<TContext>(), failed.RequirementFailureHandler());
    }
    bool HasServerFirst() const override { return static_cast<bool>(_isServerFirst); }
    bool IsServerFirst(const Ref<Object>& context) const override {
        return _isServerFirst && _isServerFirst->Evaluate(context.Cast<TContext>());
    }

private:
    Ref<ProtoCosts<TContext>> _costs;
    Ref<ProtoRequirement<TContext>> _requirements;
    Ref<Express::CompiledExpression<TContext, bool>> _isServerFirst;
};

class ProtoSimCommandCollection final : public ProtoCollection<ProtoSimCommand>, public ICustomProtoCollection {
public:
    static void Describe(DescriptionOf<ProtoSimCommandCollection>& type);

    const Type& GetEntryType(const ProtoIDGen& protoPath) const override;
    Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;
};

} // namespace Brackwen::Sim::Proto
