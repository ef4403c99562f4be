#pragma once
// The services with which the server works on one player after the other: the parts that all hosts of the game share
// (SharedSim.h), and the server's own systems.
//
//     PlayerServices player(clock, environment, versions);
//     player.Open(state);                                  // in the version of the content that the state names
//     player.Shared.MetaSim->Sim()->…
//     state = player.Shared.Store->RetrievePersistencyData();
//     player.Shared.Store->EjectPersistencyRecord();       // before the next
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

    // These throw InvalidDCCVersionException if the server lacks the version.
    void Use(const ContentVersion& version);
    void Open(std::string_view state);
    // Call it after the player has changed to another version. Then read everything again that came from the player's
    // documents, or from a batch.
    void Reopen();

    SimCommandBatch ReadCommands(std::string_view base64) const;

    SharedSim Shared;
    const Ref<DiagnosticGameSystem> Diagnostics;
    SharedKeyRegistry SharedKeys;
    const Ref<SharedOperationHandlerRegistry> SharedOperations = New<SharedOperationHandlerRegistry>();
    // Type handlers for reading received data. They resolve references to content in the version in use.
    const Ref<Serialization::TypeHandler::Cache> Messages;

private:
    const Ref<ProtoDataStore_Multi> _versions;
    Ref<ProtoDataRoot> _commandsOf; // the content that the commands were last taken from
};

} // namespace Brackwen::Server
