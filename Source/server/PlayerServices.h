#pragma once
// What the server works with on one player after the other: what the game's hosts have in common (SharedSim.h), and the
// server's own systems.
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
    // The clock outlives the services.
    PlayerServices(const IClock& clock, const Ref<GlobalContexts::Env>& environment, const ContentVersions& versions);

    // These raise InvalidDCCVersionException if the server lacks the version.
    void Use(const ContentVersion& version);
    void Open(std::string_view state);
    // After the player has changed to another version: all that came from his documents, or from a batch, has to be
    // read again.
    void Reopen();

    SimCommandBatch ReadCommands(std::string_view base64) const;

    SharedSim Shared;
    const Ref<DiagnosticGameSystem> Diagnostics;
    SharedKeyRegistry SharedKeys;
    const Ref<SharedOperationHandlerRegistry> SharedOperations = New<SharedOperationHandlerRegistry>();
    // Reads what was sent, and what that refers to leads to the content in use.
    const Ref<Serialization::TypeHandler::Cache> Messages;

private:
    const Ref<ProtoDataStore_Multi> _versions;
    Ref<ProtoDataRoot> _commandsOf; // the content that the commands were last taken from
};

} // namespace Brackwen::Server
