#pragma once
// TownServer replays the client's commands and checks their results. It stores no states between calls: the caller
// passes the player's state as a string, and receives the new state. The simulation only advances to the timestamps of
// the commands. Players may use different versions of the content.
//
//     TownServer server(compiledContent);
//     server.AddPatch(json);
//     state = server.Replay(state, batch);         // throws OutOfSyncException if the states differ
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

    const ManualClock _clock; // never advances
    const std::vector<uint8_t> _compiledContent;
    const Ref<Sim::ProtoDataStore_Multi> _versions = New<Sim::ProtoDataStore_Multi>();
    TownGame _game{_clock, _versions};
};

} // namespace EndToEnd
