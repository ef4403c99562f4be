#pragma once
// Content settings for a command: its requirements, its costs, and whether the server applies it first.
//
//     "meta_sim_commands": {"roll_powerup_bundle": {
//         "requirement": {"exp": "Sim.Player.Level >= 5", "user_error": "^Level 5 and up^"},
//         "costs": [{"spendable": "Sim.Resources.Chips", "amount": "Command.Count * 10"}],
//         "server_first": "Command.Count > 1"}}
//
// Expressions are evaluated in the context of the command (SimCommand.h). Every command needs an entry, and vice versa.
#include "content/compiler/ICustomProtoCollection.h"
#include "game/ProtoRequirement.h"
#include "game/resources/ProtoCosts.h"
#include "game/store/ProtoDynamicCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoSimCommand final : public ProtoObject {
public:
    using Context = Express::Context;

    static void Describe(DescriptionOf<ProtoSimCommand>& type);

    std::vector<SpendableAndAmount> GetCosts(const Context& context) const; // one entry for each resource
    bool CheckRequirements(const Context& context, IFailedPreconditionHandler& failed) const;
    bool HasServerFirstCondition() const { return static_cast<bool>(_isServerFirst); }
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
