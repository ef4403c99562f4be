#pragma once
// Asks the player what to do when there is no connection to the room: before a round, at its start, or during the
// round. The content determines which dialog is shown.
//
//     switch (co_await dialogs->StartMatchFail()) { case ZidorGameConnectivityActionType::ExitToLobby: … }
//
// Only one question is open at a time. Callers that ask in the meantime get the same answer. If the dialog is closed
// without an answer, the result is Retry.
#include "core/events/Subscriber.h"
#include "engine/device/Device.h"
#include "features/room/RoomServices.h"
#include "game/settings/ConnectivityConfiguration.h"
#include "runtime/tasks/TaskCompletionSource.h"
#include "screens/IGameRestart.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/panels/BrackwenStackPanelManager.h"

namespace Brackwen::Client {

class ZidorGameConnectivityUtil final : public Object, public IZidorGameConnectivityDialogs {
public:
    using Action = ZidorGameConnectivityActionType;
    using DialogType = ZidorGameConnectivityDialogType;
    enum class ConnectionFailurePhases : int32_t { None, PreZidor, StartMatch, DuringGame };

    static void Describe(DescriptionOf<ZidorGameConnectivityUtil>& type);

    std::function<bool()> HasInternetConnection = [] {
        return Engine::Device::ThisOne().GetReachability() != Engine::Reachability::None;
    };

    DialogType GetDialogTypeFromConfig(ConnectionFailurePhases phase) const;
    Task<Action> PreGameCheckConnectivity(); // None if there is a connection
    Task<Action> StartMatchFail() { return AskPlayer(ConnectionFailurePhases::StartMatch); }
    // `retryInPlace` is called each time the player taps "retry" in a dialog that stays open.
    Task<Action> DuringGameFail(std::function<void()> retryInPlace) override;
    void RestartAppDueToBadGameState() override;

private:
    Task<Action> AskPlayer(ConnectionFailurePhases phase, std::function<void()> retryInPlace = nullptr);
    void ShowDialog(DialogType type, std::function<void()> retryInPlace);
    void ShowMessageBox(DialogType type);
    void CloseOnReconnectOrRoundEnd(UILayerId layer, int32_t panel);
    void Answer(int32_t question, Action action);

    WeakRef<BrackwenStackPanelManager> _panels; // weak, because the manager indirectly keeps this object alive
    Ref<IProtoResolver> _protoResolver;
    Ref<UIActionRegistry> _actionRegistry;
    WeakRef<IGameRestart> _restart;
    std::optional<TaskCompletionSource<Action>> _question; // the open question, if any
    int32_t _questionNumber = 0;                           // number of the latest question
    Subscriber _roundEnd;
    ActionSubscriber _connected;
};

// Callbacks for the lost-connection dialog.
class ConnectivityIntent final : public Object, public IIntent {
public:
    std::function<void()> RetryInPlace;
    std::function<void(ZidorGameConnectivityActionType)> Answer; // called once
};

} // namespace Brackwen::Client
