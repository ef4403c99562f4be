#pragma once
// The side that decides. It knows nothing of a player between his batches but the text of his state, and time passes
// for it only when a command says so.
//
//     TownServer server(compiledContent);
//     state = server.Replay(state, batch);         // raises OutOfSyncException if the client was somewhere else
#include "endtoend/town/TownGame.h"
#include "runtime/time/ManualClock.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace EndToEnd {

QZ_EXCEPTION(OutOfSyncException, Exception, "Client and server don't agree.");

class TownServer {
public:
    explicit TownServer(std::span<const uint8_t> compiledContent)
        : _game(_clock, compiledContent, LoadType::Deferred) {}

    void PatchContent(const std::string& json) { _game.PatchContent(json); }
    std::string Replay(std::string_view state, std::string_view batch);

private:
    void Replay(const TimeStampedSimCommand& stamped);

    const ManualClock _clock; // stands still
    TownGame _game;
};

} // namespace EndToEnd
