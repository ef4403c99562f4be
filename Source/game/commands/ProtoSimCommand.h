#pragma once
// The settings of a player's command in the content: when it is allowed, what it costs, and whether the server applies
// it first.
//
//     "meta_sim_commands": {"roll_powerup_bundle": {
//         "requirement": {"exp": "Sim.Player.Level >= 5", "user_error": "^Level 5 and up^"},
//         "costs": [{"spendable": "Sim.Resources.Chips", "amount": "Command.Count * 10"}],
//         "server_first": "Command.Count > 1"}}
//
// Its expressions see the context of the command (SimCommand.h). Every entry needs a command, and every command an
// entry.
#include "content/compiler/ICustomProtoCollection.h"
#include "game/ProtoRequirement.h"
#include "game/resources/ProtoCosts.h"
#include "game/store/ProtoDynamicCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoSimCommand final : public ProtoObject {
public:
    using Context = Express::Context;

    static void Describe(DescriptionOf<ProtoSimCommand>& type);

    std::vector<SpendableAndAmount> GetCosts(const Context& context) const; // one for each resource
    bool CheckRequirements(const Context& context, IFailedPreconditionHandler& failed) const;
    bool HasServerFirst() const { return static_cast<bool>(_isServerFirst); }
    bool IsServerFirst(const Context& context) const { return _isServerFirst && _isServerFirst->Evaluate(context); }

private:
    Ref<ProtoDynamicCosts> _dynamicCosts;
    Ref<AnyProtoCosts> _costs;
    Ref<AnyProtoRequirement> _requirements;
    Ref<Express::AnyCompiledExpression<bool>> _isServerFirst;
};

class ProtoSimCommandCollection final : public ProtoCollection<ProtoSimCommand>, public ICustomProtoCollection {
public:
    static void Describe(DescriptionOf<ProtoSimCommandCollection>& type);

    const Type& GetEntryType(const ProtoIDGen& protoPath) const override;
    Ref<ProtoIdentifiable> TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;
};

} // namespace Brackwen::Sim::Proto
