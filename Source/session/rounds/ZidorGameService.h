#pragma once
// Implements IZidorGameService. Rounds are played on this phone against bots, or in a room found by the matchmaking.
// The meta game charges the player for a round, and pays the winnings.
//
//     auto rounds = New<ZidorGameService>(services);           // MetaGame.h creates it, and passes it the commands
//
// The room's commands are queued with the player's, so that each is displayed before the next one is executed.
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/SimulationHost.h"
#include "session/commands/CommandBatch.h"
#include "session/rounds/MultiplayerOptions.h"
#include "session/rounds/RoomLink.h"
#include "session/rounds/RoundResults.h"

namespace Brackwen::Client {

class ZidorGameService final : public Object, public IZidorGameService {
public:
    struct Services {
        RoomLink::Services Room;
        MultiplayerOptions Options;
        std::string DataFolder; // the player's folder, including the messages that a server would store
        Ref<IPersistencyStore> Store;
        Ref<DeferredClient::CommandDispatcher> Commands;
        Ref<DeferredClient::ICommandQueue> RoundCommands;
        Ref<DeferredClient::SimulationHost> Simulations;
        Ref<CommandBatch> Batch;
        Ref<SharedValueFetcher> SharedValues;
    };
    explicit ZidorGameService(Services services)
        : _services(std::move(services)), _room(New<RoomLink>(_services.Room)) {}

    Task<bool> StartGameAsync(Ref<StartZidorGameCmd> start, Ref<ProtoScriptedZidorGame> scriptedGame = {}) override;
    Task<> EndGameAsync() override;
    Task<bool> CheckEndOfGameAsync(int64_t qzID, std::string sessionID, TimeSpan retryDuration) override {
        return RoundResults::WaitFor(_services.Room.Clock, _services.SharedValues, qzID, std::move(sessionID),
                                     retryDuration);
    }

    bool IsConnected() const override { return _room->IsConnected(); }
    bool RequiresReconnect() const override { return _room->RequiresReconnect(); }
    bool IsListening() const { return _room->IsListening(); } // see RoomLink.h
    Task<bool> ReconnectAsync(int32_t timeout, bool forceReconnect) override;
    Task<bool> ResyncTimeAsync(int32_t timeout) override;
    void TryProcessOfflineCommands() override { _room->SendUnsent(); }
    void Update(const std::function<void(const LocalPlayerCalledZidorEvent&)>& onBingo) override;
    void Close() { _room->Reset(); } // doesn't notify the room, so that it waits for the player

    // Called when queued commands are executed.
    void HandleRoomNews(const RoomNews& news) { _room->Apply(news); }
    void TrySendSimCommand(const Ref<ZidorSimCommand>& command) { _room->Send(command); }

private:
    class AsyncTaskLock;

    Task<> WaitUntilFree();
    Task<Ref<ZidorSim>> StartLocalAsync(Ref<ZidorSimDTO> round, Ref<ProtoScriptedZidorGame> scriptedGame);
    Task<Ref<ZidorSim>> StartOnlineAsync(Ref<ZidorSimDTO> round);
    Task<Ref<MultiplayerOptions::MatchmakingStatus>> FindRoomAsync();
    Task<bool> PayAsync(const Ref<ZidorSim>& round);
    Task<> EndIfOver(Ref<ZidorSim> round);

    const Services _services;
    const Ref<RoomLink> _room;
    std::optional<TaskCompletionSource<>> _asyncTaskInProgress; // set during a start, a reconnect or a resync
    Task<> _search;                  // checks for the round's results if the room is unreachable
    bool _isLastBingoCalled = false; // whether the last valid bingo of the round was called
};

} // namespace Brackwen::Client
