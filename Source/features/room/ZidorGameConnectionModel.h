#pragma once
// Handles a round whose room can't be reached. The player can continue for some balls, while the client tries to
// reconnect. After that, the player's next step waits for the connection, and if there is none, the player is asked
// what to do.
//
//     connection->Initialize({clock, service, dialogs, registry, config, …});    // for each round
//     if (co_await connection->CheckConnection()) …                              // before each of the player's commands
//     connection->Cleanup();                                                     // the round is over
//
// A round that runs only on this phone has no remote room and needs no connection.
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
        Ref<IZidorGameConnectivityDialogs> Dialogs; // without them a lost connection ends the round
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
    // Completes when the player can go on. Returns true if there is a connection, or none is needed.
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
    void ReconnectMeanwhile();
    bool TryExitIfOfflineAndRoundOver();
    void ExitGame();
    Task<> ReconnectInBackground();
    Task<> ReconnectManually();

    Round _round;
    bool _roundOver = true; // also true between rounds; ends all questions and attempts to reconnect
    int32_t _callsWithoutConnection = 0;
    TimeSpan _lastBallCall;
    TimeSpan _awaitedWithoutConnection; // time without a connection, excluding the phone's sleep
    Task<Choice> _question;             // set while the player is asked
    bool _isReconnectingManually = false, _isReconnectingInBackground = false;
    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
