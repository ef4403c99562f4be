#pragma once
// Replays a player's commands on the server. Throws if a command isn't possible, or has led to a different state on the
// client.
//
//     CommandReplay replay({player, tracing, environment, clock.UtcNow()}, commands, additionalDataJson);
//     replay.Run();                                 // changes the player's open documents
//     answer.response = replay.Response();          // for the client
//
// For commands that the client has already applied, the state hashes before and after the command are compared. A
// command that the server applies first must be the only one in its batch.
#include "server/EndPointTracing.h"
#include "server/PlayerServices.h"
#include "server/ResultEnvelope.h"

namespace Brackwen::Server {

class CommandReplay {
public:
    struct Host {
        PlayerServices& Player;
        EndPointTracing& Tracing;
        const EnvConfig& Environment;
        DateTime UtcNow;
    };
    // How far a command may be ahead of the coordinated server time. Beyond the first value, an error is logged. Beyond
    // the second, Run() throws.
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaWarn = TimeSpan::FromSeconds(30);
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaExcept = TimeSpan::FromMinutes(10);
    // How far a command that the server applies first may be behind that time. Older commands are treated as exactly
    // this old. Otherwise, a client whose time stands still could keep its boosters forever, and continue to play for a
    // cup that is over. The game only sends older commands if the phone was asleep without a connection, and then
    // starts a new session.
    static constexpr TimeSpan cServerFirstAllowedPastDelta = TimeSpan::FromHours(1);

    CommandReplay(const Host& host, std::string_view commands, std::string_view additionalDataJson);

    void Run();
    const SimCommandBatch& Batch() const noexcept { return _batch; }
    std::string State() const; // the player's state, without session data and unsynchronized documents
    JsonValue Response() const { return _response.IsEmpty() ? JsonValue() : JsonValue(_response); }

private:
    void CheckTime(const TimeStampedSimCommand& stamped) const;
    void Replay(size_t index);
    void UsePatchOf(size_t index);
    std::vector<Ref<ISimCommand>> PrepareServerFirst(ISimCommandHandler& handler, const ISimCommand& command);
    void HandleAndCompare(ISimCommandHandler& handler, const TimeStampedSimCommand& stamped);
    void ApplySyncCommands(const std::vector<Ref<ISimCommand>>& commands, CommandSynchronization when);
    void CollectState();
    JsonObject Diagnose(size_t index, const std::exception_ptr& failure) const;

    MetaSimulation& Sim() const { return *_host.Player.Shared.MetaSim->Sim(); } // replaced by UsePatchOf()

    const Host _host;
    const std::string _sentCommands;
    const std::string _additionalDataJson;
    SimCommandBatch _batch;
    const DateTime _serverStartTime;
    const SimTime _simStartNow;
    JsonObject _response;
};

} // namespace Brackwen::Server
