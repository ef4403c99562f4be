#pragma once
// The side that decides. Between a player's batches it knows nothing but the player's state, as a string, and time only
// passes for it when a command says so. Players may use different versions of the content.
//
//     TownServer server(compiledContent);
//     server.AddPatch(json);
//     state = server.Replay(state, batch);         // throws OutOfSyncException if the client's state was different
#include "content/compiler/ProtoDataStore.h"
#include "endtoend/town/TownGame.h"
#include "runtime/time/ManualClock.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace EndToEnd {

QZ_EXCEPTION(OutOfSyncException, Exception, "Client and server don't agree.");

class TownServer {
public:
    explicit TownServer(std::vector<uint8_t> compiledContent);

    void AddPatch(const std::string& json);
    std::string Replay(std::string_view state, std::string_view batch);

private:
    void Replay(const TimeStampedSimCommand& stamped);
    void UsePatch(const TimeStampedSimCommand& stamped, const UsePatchCmd& command);

    const ManualClock _clock; // stands still
    const std::vector<uint8_t> _compiledContent;
    const Ref<Sim::ProtoDataStore_Multi> _versions = New<Sim::ProtoDataStore_Multi>();
    TownGame _game{_clock, _versions};
};

} // namespace EndToEnd
