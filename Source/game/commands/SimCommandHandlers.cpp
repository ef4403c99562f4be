#include "game/commands/SimCommandHandlers.h"

#include "content/IProtoResolver.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/MetaSimulation.h"
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/time/SyncServerFirstCmd.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "runtime/types/Types.h"
#include "simulation/commands/SyncSimUpdateCmd.h"

namespace Brackwen::Sim::SimCommandHandlers {

static Dictionary<std::string, SimCommandInfo>& Table() {
    static Dictionary<std::string, SimCommandInfo> sTable;
    return sTable;
}

const Dictionary<std::string, SimCommandInfo>& All() { return Table(); }

const SimCommandInfo* Find(const std::string& protoPath) { return Table().Find(protoPath); }

void Register(std::initializer_list<const Type*> commands) {
    for (const Type* command : commands) {
        const auto& content = *command->FindMarkup<CommandContent>();
        const bool seesCommand = content.context->IsA(TypeOf<MetaCommandContext>());
        const Type& context = seesCommand ? Types::Narrow(*content.context, "Command", *command) : *content.context;
        Types::Register("BrackwenSim", {command, &context, &Proto::ProtoDynamicCosts::AmountContextFor(context)});
        if (const SimCommandInfo* known = Find(content.path); known && known->CommandType != command)
            throw InvalidOperationException(Format("Two commands for '{0}': '{1}' and '{2}'", content.path,
                                                   known->CommandType->Name(), command->Name()));
        Table().TryAdd(content.path, {command, &context});
    }
}

void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services,
              Which which) {
    registry.Clear();
    for (const auto& [path, info] : All()) {
        if (which != Which::All && !path.starts_with("meta_sim_commands.")) continue;
        const int32_t protoID = Proto::ProtoIDGen::FromPath(path);
        if (protoResolver.GetOrDefaultByID<Proto::ProtoSimCommand>(protoID))
            registry.RegisterHandler(New<SimCommandHandlerBackedByProto>(*info.CommandType, services, protoID));
    }
    registry.RegisterHandler(New<SyncSimUpdateCommandHandler>());
    registry.RegisterHandler(New<SyncServerFirstCommandHandler>(services.MetaSim));
    registry.RegisterHandler(New<SyncTimeScaleCommandHandler>(services.PersistencyStore));
}

} // namespace Brackwen::Sim::SimCommandHandlers
