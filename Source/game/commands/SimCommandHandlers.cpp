#include "game/commands/SimCommandHandlers.h"

#include "content/IProtoResolver.h"
#include "content/compiler/ProtoIDGen.h"
#include "game/MetaSimulation.h"
#include "game/commands/ProtoSimCommand.h"
#include "game/commands/SimCommandHandlerBackedByProto.h"
#include "game/time/SyncServerFirstCmd.h"
#include "game/time/SyncTimeScaleCmd.h"
#include "game/zidor/round/ZidorSim.h"
#include "game/zidor/round/ZidorSimCommand.h"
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
        const Field* field = content.context->FindField("Command");
        const bool seesCommand = field && &field->GetType() == &TypeOf<ISimCommand>();
        const Type& context = seesCommand ? Types::Narrow(*content.context, "Command", *command) : *content.context;
        Types::Register("BrackwenSim", {command, &context, &ProtoDynamicCosts::AmountContextFor(context)});
        if (const SimCommandInfo* known = Find(content.path); known && known->CommandType != command)
            throw InvalidOperationException(Format("Two commands for '{0}': '{1}' and '{2}'", content.path,
                                                   known->CommandType->Name(), command->Name()));
        Table().TryAdd(content.path, {command, &context});
    }
}

void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services) {
    registry.Clear();
    for (const auto& [path, info] : All()) {
        const bool isOfRound = info.CommandType->IsA(TypeOf<ZidorSimCommand>());
        if (isOfRound && !services.Round) continue;
        const int32_t protoID = Proto::ProtoIDGen::FromPath(path);
        if (!protoResolver.GetOrDefaultByID<ProtoSimCommand>(protoID)) continue;
        SimCommandHandlerBackedByProto::SimGetter sim = [player = services.MetaSim] { return player->Sim(); };
        if (isOfRound) sim = [round = services.Round] { return round->Sim(); };
        registry.RegisterHandler(
            New<SimCommandHandlerBackedByProto>(*info.CommandType, std::move(sim), services.SharedViews, protoID));
    }
    registry.RegisterHandler(New<SyncSimUpdateCommandHandler>());
    registry.RegisterHandler(New<SyncServerFirstCommandHandler>(services.MetaSim));
    registry.RegisterHandler(New<SyncTimeScaleCommandHandler>(services.PersistencyStore));
}

} // namespace Brackwen::Sim::SimCommandHandlers
