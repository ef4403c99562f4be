#include "game/commands/ProtoSimCommand.h"

#include "content/ProtoParsingServices.h"
#include "game/commands/SimCommandHandlers.h"
#include "runtime/text/Strings.h"

namespace Brackwen::Sim::Proto {

void ProtoSimCommand::Describe(DescriptionOf<ProtoSimCommand>& type) {
    ProtoDescription b(type);
    b.Ignored();
    QZ_KEY(_dynamicCosts, "dynamic_costs").Validated();
    QZ_KEY(_costs, "costs").Validated();
    QZ_KEY(_requirements, "requirement").Validated();
    QZ_KEY(_isServerFirst, "server_first");
}

std::vector<SpendableAndAmount> ProtoSimCommand::GetCosts(const Context& context) const {
    std::vector<SpendableAndAmount> costs;
    if (_dynamicCosts) _dynamicCosts->AddAmounts(context, costs);
    if (_costs) _costs->AddAmounts(context, costs);
    AggregateSpendableAmounts(costs);
    return costs;
}

bool ProtoSimCommand::CheckRequirements(const Context& context, IFailedPreconditionHandler& failed) const {
    return !_requirements || _requirements->CheckRequirements(context, failed.RequirementFailureHandler());
}

void ProtoSimCommandCollection::Describe(DescriptionOf<ProtoSimCommandCollection>& type) {
    ProtoDescription b(type);
    b.Base<ProtoCollection<ProtoSimCommand>>().Implements<ICustomProtoCollection>();
    b.CustomCollection("zidor_sim_commands").CustomCollection("meta_sim_commands");
}

const Type& ProtoSimCommandCollection::GetEntryType(const ProtoIDGen&) const { return TypeOf<ProtoSimCommand>(); }

Ref<ProtoIdentifiable> ProtoSimCommandCollection::TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) {
    ProtoParsingServices& services = json.Services();
    const SimCommandInfo* info = SimCommandHandlers::Find(protoPath.Path());
    if (!info) {
        services.RecordError("There is no backing sim command handler for sim command " + protoPath.Path());
        json.MarkUsed();
        return {};
    }
    const ExpressionScope scope(services, info->ContextType);
    const auto command = services.CreateProto<ProtoSimCommand>(protoPath.Path());
    command->InitFromJsonNode(services, json);
    return command;
}

void ProtoSimCommandCollection::Validate(IValidationServices& services) {
    for (const auto& [path, info] : SimCommandHandlers::All())
        if (StartsWithIgnoringCase(path, ProtoPath() + ".") && !ContainsKey(ProtoIDGen::FromPath(path)))
            services.RecordError(Format("There must be a ProtoSimCommand definition '{0}' for proto backed sim command "
                                        "handler '{1}'",
                                        path, info.CommandType->Name()));
}

} // namespace Brackwen::Sim::Proto
