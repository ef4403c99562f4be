#pragma once
// The side that plays. It keeps the state in memory, moves it on with each frame, and executes commands at once.
//
//     TownClient client(clock, compiledContent);
//     client.game.SettleNewTown(seed);                    // or game.store->SetPersistencyData(state, false)
//     client.Frame();
//     if (client.Execute(New<HireCmd>(baker))) …          // false if the player can't
//     client.TakeBatch()                                  // what was done since, for the server
#include "endtoend/town/TownGame.h"
#include "runtime/time/ManualClock.h"
#include "simulation/commands/TimeStampedSimCommand.h"

namespace EndToEnd {

class TownClient {
public:
    TownClient(ManualClock& clock, std::span<const uint8_t> compiledContent)
        : game(clock, compiledContent, LoadType::Direct), _clock(clock) {}

    TownGame game;

    void Frame();
    bool Execute(const Ref<TownCmd>& command);
    std::string TakeBatch();

    Array<Ref<TimeStampedSimCommand>> done; // what the server doesn't know yet

private:
    void AdvanceTo(SimTime time);

    ManualClock& _clock;
};

} // namespace EndToEnd
