#pragma once
// Repeats a player's commands on the server. Throws if one of them isn't possible, or led to another state on the
// client.
//
//     CommandReplay replay({player, tracing, environment, clock.UtcNow()}, commands, additionalDataJson);
//     replay.Run();                                 // in the player's opened documents
//     answer.response = replay.Response();          // for the client
//
// For commands that the client has applied already, compares the hashes of the state before and after them. A command
// that the server applies first must be alone in its batch.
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
    // How far a command may be ahead of the coordinated server time before that is logged as an error, and before it
    // throws.
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaWarn = TimeSpan::FromSeconds(30);
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaExcept = TimeSpan::FromMinutes(10);
    // How far a command that the server applies first may be behind that time. An older command is treated as exactly
    // this old: otherwise, a client whose time stands still would keep every booster, and play on for a cup that is
    // over. The game only sends an older one if the phone has slept without a connection, and then begins a new
    // session.
    static constexpr TimeSpan cServerFirstAllowedPastDelta = TimeSpan::FromHours(1);

    CommandReplay(const Host& host, std::string_view commands, std::string_view additionalDataJson);

    void Run();
    const SimCommandBatch& Batch() const noexcept { return _batch; }
    std::string State() const; // without session data and unsynchronized documents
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

    MetaSimulation& Sim() const { return *_host.Player.Shared.MetaSim->Sim(); } // UsePatchOf replaces it

    const Host _host;
    const std::string _sentCommands;
    const std::string _additionalDataJson;
    SimCommandBatch _batch;
    const DateTime _serverStartTime;
    const SimTime _simStartNow;
    JsonObject _response;
};

} // namespace Brackwen::Server
