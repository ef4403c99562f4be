#pragma once
// The interface through which the rest of the client starts, follows and ends rounds of bingo.
//
//     const auto start = New<StartZidorGameCmd>();                    // with the room, the cards, the bet …
//     if (!co_await rounds->StartGameAsync(start)) …                  // the round couldn't be started
//     rounds->Update([](const LocalPlayerCalledZidorEvent& bingo) { … });                    // once a frame
//     co_await rounds->EndGameAsync();
//     if (co_await rounds->CheckEndOfGameAsync(qzID, sessionID, TimeSpan::FromSeconds(15)))
//         co_await commands->CheckAndDispatchAsync(New<AwardLootCmd>());
//
// During a round, its simulation is hosted: see screens/frame/HostedSimProvider.h.
#include "game/zidor/round/RoundEvents.h"
#include "runtime/tasks/Task.h"

namespace Brackwen::Sim::Meta::Commands {
class StartZidorGameCmd;
}

namespace Brackwen::Sim::Proto {
class ProtoScriptedZidorGame;
}

namespace Brackwen::Client {

using Vintrel::Sim::ZidorSim::LocalPlayerCalledZidorEvent;

// Published on the presentation domain.
struct ZidorSimInitialized {}; // the simulation of a new round is hosted
struct ZidorSessionEnded {};   // the room's host has ended the session

class IZidorGameService {
public:
    static constexpr int32_t cRoomTimeout = 5000; // milliseconds

    virtual ~IZidorGameService() = default;

    // Returns whether the round has started. Offline and scripted rounds are played on this phone, without other
    // players.
    virtual Task<bool> StartGameAsync(Ref<StartZidorGameCmd> start, Ref<ProtoScriptedZidorGame> scriptedGame = {}) = 0;
    // Throws InvalidOperationException if there is no round, and UnwritableFileException if the results can't be saved
    // on this phone. After an UnwritableFileException, EndGameAsync() can be called again.
    virtual Task<> EndGameAsync() = 0;
    // Waits until the results of the given round have arrived, so that the meta game can pay the winnings. Returns
    // false if they haven't arrived within `retryDuration`.
    virtual Task<bool> CheckEndOfGameAsync(int64_t qzID, std::string sessionID, TimeSpan retryDuration) = 0;

    virtual bool IsConnected() const = 0;
    virtual bool RequiresReconnect() const = 0;
    // Timeouts are in milliseconds.
    virtual Task<bool> ReconnectAsync(int32_t timeout, bool forceReconnect) = 0;
    virtual Task<bool> ResyncTimeAsync(int32_t timeout) = 0;
    virtual void TryProcessOfflineCommands() = 0; // sends commands that were queued without a connection
    // Handles the messages from the room. Must be called once per frame. Calls `onBingo` for each valid bingo of this
    // player, before the round itself handles the bingo. Bingos that were missed while disconnected are reported after
    // the reconnect.
    virtual void Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>& onBingo) = 0;
};

} // namespace Brackwen::Client
