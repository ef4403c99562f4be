#pragma once
// Repeats on the server what a player did, and raises where he can't have done it, or came to another state.
//
//     CommandReplay replay({player, tracing, environment, clock.UtcNow()}, commands, additionalDataJson);
//     replay.Run();                                 // in the player's opened documents
//     answer.response = replay.Response();          // for the client
//
// Commands that the client applied at once are compared by the state's hash before and after them. Those that the
// server applies first come alone.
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
    // How far ahead of the player's clock a command may be, before that is an error in the log, and before it counts as
    // impossible.
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaWarn = TimeSpan::FromSeconds(30);
    static constexpr TimeSpan cOutOfSyncAllowedFutureDeltaExcept = TimeSpan::FromMinutes(10);

    CommandReplay(const Host& host, std::string_view commands, std::string_view additionalDataJson);

    void Run();
    const SimCommandBatch& Batch() const noexcept { return _batch; }
    std::string State() const; // what the client has, too, as it is by now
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

    MetaSimulation& Sim() const { return *_host.Player.Shared.MetaSim->Sim(); } // another one after a new patch

    const Host _host;
    const std::string _sentCommands;
    const std::string _additionalDataJson;
    SimCommandBatch _batch;
    const DateTime _serverStartTime;
    const SimTime _simStartNow;
    JsonObject _response;
};

} // namespace Brackwen::Server
