#pragma once
// The town game's client. It keeps the state in memory, advances it in each frame, and executes commands immediately.
//
//     TownClient client(clock, compiledContent);
//     client.game.SettleNewTown(seed);                    // or game.store->SetPersistencyData(state, false)
//     client.Frame();
//     if (client.Execute(New<HireCmd>(baker))) …          // false if the command isn't possible
//     client.UsePatch(json);                              // replaces the content patch
//     client.TakeBatch()                                  // the commands since the last batch, for the server
#include "endtoend/town/TownGame.h"
#include "runtime/time/ManualClock.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace EndToEnd {

class TownClient {
public:
    // `patch` is the content patch that the player used last, or empty if there was none.
    TownClient(ManualClock& clock, std::span<const uint8_t> compiledContent, const std::string& patch = {});

    const Ref<ProtoDataRoot> content;
    TownGame game;

    void Frame();
    bool Execute(const Ref<TownCmd>& command);
    void UsePatch(const std::string& json);
    std::string TakeBatch();

    Array<Ref<TimeStampedSimCommand>> unsentCommands;

private:
    void AdvanceTo(SimTime time);

    ManualClock& _clock;
    DCC::Shared::DCCPatcher _patcher;
};

} // namespace EndToEnd
