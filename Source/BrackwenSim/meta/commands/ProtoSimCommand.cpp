/*
 * Ties the commands in content to their handlers in code. The path of an entry selects the
 * handler, and the handler names the class that the entry is read into; validation then goes the
 * other way and looks for handlers without an entry.
 */
#include "BrackwenSim/meta/commands/ProtoSimCommand.h"

#include "BrackwenSim/meta/commands/SimCommandHandlers.h"
#include "QzDeferredSim/content/ProtoParsingServices.h"

namespace Brackwen::Sim::Proto {

void ProtoSimCommand::Describe(DescriptionOf<ProtoSimCommand>& type) { ProtoDescription(type).Ignored(); }

void ProtoSimCommandCollection::Describe(DescriptionOf<ProtoSimCommandCollection>& type) {
    ProtoDescription b(type);
    b.Base<ProtoCollection<ProtoSimCommand>>().Implements<ICustomProtoCollection>();
    b.CustomCollection("zidor_sim_commands").CustomCollection("meta_sim_commands");
}

// Without a handler this falls back to the abstract base, which can't be created, so
// TryMakeEntry() does its own lookup.
const Type& ProtoSimCommandCollection::GetEntryType(const ProtoIDGen& protoPath) const {
    const SimCommandHandlerInfo* handler = SimCommandHandlers::Find(protoPath.Path());
    return handler ? *handler->ProtoType : TypeOf<ProtoSimCommand>();
}

Ref<ProtoIdentifiable> ProtoSimCommandCollection::TryMakeEntry(const ProtoIDGen& protoPath, const JsonNode& json) {
    ProtoParsingServices& services = json.Services();
    const SimCommandHandlerInfo* handler = SimCommandHandlers::Find(protoPath.Path());
    if (!handler) {
        services.RecordError("There is no backing sim command handler for sim command " + protoPath.Path());
        // Nothing reads this entry, so it is marked as used by hand.
        json.MarkUsed();
        return {};
    }
    const auto command = services.CreateProto(*handler->ProtoType, protoPath.Path()).Cast<ProtoSimCommand>();
    command->InitFromJsonNode(services, json);
    return command;
}

void ProtoSimCommandCollection::Validate(IValidationServices& services) {
    // The dot keeps out longer names that begin alike: "meta_sim_commands" takes
    // "meta_sim_commands.set_player_name" but not "meta_sim_commands_x.set_player_name". Handlers
    // under another collection's path are skipped here.
    for (const auto& [path, handler] : SimCommandHandlers::All())
        if (path.starts_with(ProtoPath() + ".") && !ContainsKey(ProtoIDGen::FromPath(path)))
            services.RecordError(Format("There must be a ProtoSimCommand definition '{0}' for proto backed sim command "
                                        "handler '{1}'",
                                        path, handler.HandlerType->Name()));
}

} // namespace Brackwen::Sim::Proto
