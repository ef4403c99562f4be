#pragma once
// The interface through which the rest of the client starts, follows and ends rounds of bingo.
//
//     const auto start = New<StartZidorGameCmd>();                    // with the room, the cards, the bet …
//     if (!co_await rounds->StartGameAsync(start)) …                  // there is no round
//     rounds->Update([](const LocalPlayerCalledZidorEvent& bingo) { … });                    // once a frame
//     co_await rounds->EndGameAsync();
//     if (co_await rounds->CheckEndOfGameAsync(qzID, sessionID, TimeSpan::FromSeconds(15)))
//         co_await commands->CheckAndDispatchAsync(New<AwardLootCmd>());
//
// While a round lasts, its simulation is hosted (screens/frame/HostedSimProvider.h).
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
struct ZidorSimInitialized {}; // a round is hosted
struct ZidorSessionEnded {};   // the room's host has ended the session

class IZidorGameService {
public:
    static constexpr int32_t cPatienceWithRoom = 5000; // milliseconds

    virtual ~IZidorGameService() = default;

    // Returns whether there is a round now. An offline or scripted round is played on this phone alone.
    virtual Task<bool> StartGameAsync(Ref<StartZidorGameCmd> start, Ref<ProtoScriptedZidorGame> scriptedGame = {}) = 0;
    // Throws InvalidOperationException if there is no round, and UnwritableFileException if the results can't be saved
    // on this phone. After the latter, it can be called again.
    virtual Task<> EndGameAsync() = 0;
    // Waits until the results of that round have arrived, so that the meta game can pay them. Returns false if they
    // haven't after `retryDuration`.
    virtual Task<bool> CheckEndOfGameAsync(int64_t qzID, std::string sessionID, TimeSpan retryDuration) = 0;

    virtual bool IsConnected() const = 0;
    virtual bool RequiresReconnect() const = 0;
    // Times are in milliseconds.
    virtual Task<bool> ReconnectAsync(int32_t timeout, bool forceReconnect) = 0;
    virtual Task<bool> ResyncTimeAsync(int32_t timeout) = 0;
    virtual void TryProcessOfflineCommands() = 0; // sends what the player did offline
    // Call it once a frame: it handles what the room has sent. It calls `called` for each valid bingo of this player,
    // before the round itself handles the bingo. Bingos that the phone missed without a connection are reported after
    // the reconnect.
    virtual void Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>& called) = 0;
};

} // namespace Brackwen::Client
