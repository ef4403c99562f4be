#pragma once
// The services with which the server processes one player after another: the parts that all hosts of the game share
// (SharedSim.h), and the server's own systems.
//
//     PlayerServices player(clock, environment, versions);
//     player.Open(state);                                  // uses the content version named in the state
//     player.Shared.MetaSim->Sim()->…
//     state = player.Shared.Store->RetrievePersistencyData();
//     player.Shared.Store->EjectPersistencyRecord();       // before the next player
#include "game/ContentOfState.h"
#include "game/SharedSim.h"
#include "game/shared/SharedOperations.h"
#include "server/ContentVersions.h"
#include "server/systems/DiagnosticGameSystem.h"
#include "server/systems/TelemetryGameSystem.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace Brackwen::Server {

class PlayerServices {
public:
    // `clock` must outlive the services.
    PlayerServices(const IClock& clock, const Ref<GlobalContexts::Env>& environment, const ContentVersions& versions);

    // Use() and Open() throw InvalidDCCVersionException if the server doesn't have the content version.
    void Use(const ContentVersion& version);
    void Open(std::string_view state);
    // Must be called after the player has switched to another content version. Afterwards, everything that was read
    // from the player's documents, or from a batch, has to be read again.
    void Reopen();

    SimCommandBatch ReadCommands(std::string_view base64) const;

    SharedSim Shared;
    const Ref<DiagnosticGameSystem> Diagnostics;
    SharedKeyRegistry SharedKeys;
    const Ref<SharedOperationHandlerRegistry> SharedOperations = New<SharedOperationHandlerRegistry>();
    // Type handlers for deserializing received data. They resolve references to content in the current version.
    const Ref<Serialization::TypeHandler::Cache> Messages;

private:
    const Ref<ProtoDataStore_Multi> _versions;
    Ref<ProtoDataRoot> _contentOfCommands; // the content that defines the registered commands
};

} // namespace Brackwen::Server
