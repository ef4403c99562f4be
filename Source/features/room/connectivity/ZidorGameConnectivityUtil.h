#pragma once
// Asks the player what to do when the room of the round can't be reached: before the round, at its start, or in the
// middle of it. The content says which dialog asks.
//
//     switch (co_await dialogs->StartMatchFail()) { case ZidorGameConnectivityActionType::ExitToLobby: … }
//
// There is one question at a time. Callers that ask in the meantime get the same answer. A dialog that is closed
// without an answer means that the player wants to try again.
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
    Task<Action> StartMatchFail() { return Ask(ConnectionFailurePhases::StartMatch); }
    // `retryInPlace` is called each time the player taps "retry" in a dialog that stays open.
    Task<Action> DuringGameFail(std::function<void()> retryInPlace) override;
    void RestartAppDueToBadGameState() override;

private:
    Task<Action> Ask(ConnectionFailurePhases phase, std::function<void()> retryInPlace = nullptr);
    void Show(DialogType type, std::function<void()> retryInPlace);
    void ShowMessageBox(DialogType type);
    void CloseOnReconnectOrRoundEnd(UILayerId layer, int32_t panel);
    void Answer(int32_t question, Action action);

    WeakRef<BrackwenStackPanelManager> _panels; // weak: the manager holds the round's data, which holds this object
    Ref<IProtoResolver> _protoResolver;
    Ref<UIActionRegistry> _actionRegistry;
    WeakRef<IGameRestart> _restart;
    std::optional<TaskCompletionSource<Action>> _question; // the question that is open now
    int32_t _asked = 0;                                    // the number of questions so far
    Subscriber _roundEnd;
    ActionSubscriber _connected;
};

// The functions that the lost-connection dialog calls.
class ConnectivityIntent final : public Object, public IIntent {
public:
    std::function<void()> RetryInPlace;
    std::function<void(ZidorGameConnectivityActionType)> Answer; // called once
};

} // namespace Brackwen::Client
