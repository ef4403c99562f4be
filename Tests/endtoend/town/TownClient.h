#pragma once
// The side that plays. It keeps the state in memory, moves it on with each frame, and executes commands immediately.
//
//     TownClient client(clock, compiledContent);
//     client.game.SettleNewTown(seed);                    // or game.store->SetPersistencyData(state, false)
//     client.Frame();
//     if (client.Execute(New<HireCmd>(baker))) …          // false if the player can't
//     client.UsePatch(json);                              // from here on with other content
//     client.TakeBatch()                                  // what was done since, for the server
#include "endtoend/town/TownGame.h"
#include "runtime/time/ManualClock.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace EndToEnd {

class TownClient {
public:
    // `patch` is the patch that was in use last, if any.
    TownClient(ManualClock& clock, std::span<const uint8_t> compiledContent, const std::string& patch = {});

    const Ref<ProtoDataRoot> content;
    TownGame game;

    void Frame();
    bool Execute(const Ref<TownCmd>& command);
    void UsePatch(const std::string& json);
    std::string TakeBatch();

    Array<Ref<TimeStampedSimCommand>> done; // what the server doesn't know yet

private:
    void AdvanceTo(SimTime time);

    ManualClock& _clock;
    DCC::Shared::DCCPatcher _patcher;
};

} // namespace EndToEnd
