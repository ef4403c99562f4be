/*
 * Keeps one program-wide table from content path to handler description and builds command
 * registries from it. Features add entries through Register; Populate then looks up the content of
 * each path and makes a handler from the two. A registry holds just what the table had when it was
 * filled, so registration has to come before Populate.
 */
#include "BrackwenSim/meta/commands/SimCommandHandlers.h"

#include "BrackwenSim/content/ProtoIDGen.h"
#include "BrackwenSim/meta/MetaSimulation.h"
#include "BrackwenSim/meta/commands/ProtoSimCommand.h"
#include "BrackwenSim/meta/time/SyncServerFirstCmd.h"
#include "BrackwenSim/meta/time/SyncTimeScaleCmd.h"
#include "QzDeferredSim/commands/SyncSimUpdateCmd.h"
#include "QzDeferredSim/content/IProtoResolver.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::SimCommandHandlers {

static Dictionary<std::string, SimCommandHandlerInfo>& Table() {
    static Dictionary<std::string, SimCommandHandlerInfo> sTable;
    return sTable;
}

const Dictionary<std::string, SimCommandHandlerInfo>& All() { return Table(); }

const SimCommandHandlerInfo* Find(const std::string& protoPath) { return Table().Find(protoPath); }

void Register(std::vector<SimCommandHandlerInfo> handlers) {
    for (SimCommandHandlerInfo& handler : handlers) {
        Types::Register("BrackwenSim", {handler.CommandType, handler.ProtoType});
        // Registering the same handler twice for a path is accepted; a different handler type
        // throws, and entries earlier in the list stay in the table.
        if (const SimCommandHandlerInfo* known = Find(handler.ProtoPath);
            known && known->HandlerType != handler.HandlerType)
            throw InvalidOperationException(Format("Two handlers for '{0}': '{1}' and '{2}'", handler.ProtoPath,
                                                   known->HandlerType->Name(), handler.HandlerType->Name()));
        Table().TryAdd(handler.ProtoPath, handler);
    }
}

void Populate(CommandHandlerRegistry& registry, IProtoResolver& protoResolver, const SimCommandServices& services,
              Which which) {
    // Handlers keep the content they were made with, so the old ones must go before those for
    // newly loaded content come in.
    registry.Clear();
    for (const auto& [path, handler] : All()) {
        if (which != Which::All && handler.SimType != &TypeOf<MetaSimulation>()) continue;
        const auto proto = protoResolver.GetOrDefaultByID<Proto::ProtoSimCommand>(Proto::ProtoIDGen::FromPath(path));
        if (proto) registry.RegisterHandler(handler.Make(services, proto));
    }
    // These three are made without content, so they are added whatever the value of `which`.
    registry.RegisterHandler(New<SyncSimUpdateCommandHandler>());
    registry.RegisterHandler(New<SyncServerFirstCommandHandler>(services.MetaSim));
    registry.RegisterHandler(New<SyncTimeScaleCommandHandler>(services.PersistencyStore));
}

} // namespace Brackwen::Sim::SimCommandHandlers
