#pragma once
// Handles a lost connection during a round. The player can continue for a limited number of balls while the client
// reconnects in the background. After that, CheckConnection() waits for the connection, and asks the player what to do
// if the client can't reconnect.
//
//     connection->Initialize({clock, service, dialogs, registry, config, …});    // at the start of each round
//     if (co_await connection->CheckConnection()) …                              // before each command of the player
//     connection->Cleanup();                                                     // at the end of the round
//
// Rounds that run locally on the device need no connection.
#include "core/events/Subscriber.h"
#include "features/connectivity/ConnectivityPresentationModel.h"
#include "features/room/RoomServices.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class ZidorGameConnectionModel final : public NamedModelCollection, public IConnectivityController {
public:
    struct Round {
        Ref<IClock> Clock;
        Ref<IZidorGameService> Service;
        Ref<IZidorGameConnectivityDialogs> Dialogs; // if null, a lost connection ends the round
        Ref<UIActionRegistry> ActionRegistry;
        Ref<ConnectivityConfiguration> Config;
        bool IsLocal = false;
        Delegate<bool()> IsAwaited; // whether the start time of the round is still unknown
        Delegate<bool()> IsOver;
        Delegate<void()> ExitToLobby;
    };

    static void Describe(DescriptionOf<ZidorGameConnectionModel>& type);

    void Initialize(Round round);
    void Cleanup();

    bool HasConnection() const override;
    bool AllowNoConnectionPlay() const;
    // Completes when the player can continue. Returns true if there is a connection or none is needed.
    Task<bool> CheckConnection();

    Own<ConnectivityPresentationModel> ConnectivityModel;

private:
    using Choice = ZidorGameConnectivityActionType;

    void HandleNewBall();
    Task<> TryReconnect(int32_t timeout, bool forceReconnect);
    Task<Choice> AskPlayer();
    void HandleChoice(Choice choice);
    void ConnectionChanged();
    void OnConnected();
    void OnLostConnection();
    void StartReconnectingInBackground();
    bool TryExitIfOfflineAndRoundOver();
    void ExitGame();
    Task<> ReconnectInBackground();
    Task<> ReconnectManually();

    Round _round;
    bool _roundOver = true; // also true between rounds; stops all attempts to reconnect
    int32_t _callsWithoutConnection = 0;
    TimeSpan _lastBallCall;
    TimeSpan _timeWithoutConnection; // excluding time during which the phone was asleep
    Task<Choice> _question;          // pending while the player is being asked
    bool _isReconnectingManually = false, _isReconnectingInBackground = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
