#include "server/ServerTypes.h"

#include "game/MetaTypes.h"
#include "runtime/types/Types.h"
#include "serialization/versions/TypeRegistry.h"
#include "server/systems/DiagnosticGameSystem.h"
#include "server/systems/TelemetryGameSystem.h"
#include "simulation/persistency/LazyRootObject.h"

namespace Brackwen::Server {

void RegisterServerTypes() {
    RegisterMetaTypes();
    Types::Register("BrackwenServer", {&TypeOf<DiagnosticRecord>(), &TypeOf<QzServerTelemetrySession>()});
    // Clients don't open these documents, but receive them with the player's state.
    Serialization::TypeRegistry::Announce(TypeOf<LazilyLoadedRootObject<DiagnosticRecord>>());
    Serialization::TypeRegistry::Announce(TypeOf<LazilyLoadedRootObject<QzServerTelemetrySession>>());
}

} // namespace Brackwen::Server
