#pragma once
// The dialog that is shown until the connection to the round is restored. The player can try to reconnect any number of
// times. ZidorGameConnectivityUtil opens the dialog.
#include "core/events/Subscriber.h"
#include "features/room/connectivity/ZidorGameConnectivityUtil.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/layers/UILayerId.h"
#include "screens/ui/panels/BrackwenStackedPanel.h"
#include "screens/ui/root/ZidorRoundEvents.h"

namespace Brackwen::Client {

class ZidorGameLostConnectionDialogDataProvider final : public BrackwenDataProviderBase {
public:
    static constexpr DialogPlace cDialog{"ZidorGameLostConnectionDialog", UILayerId::LocalPopupLayer6};
    static void Describe(DescriptionOf<ZidorGameLostConnectionDialogDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override { _intent = intent.As<ConnectivityIntent>(); }

    Own<BoolModel> IsReconnecting, IsConnected;

    void Reconnect();
    void ReconnectFail() {
        IsReconnecting->Set(false);
        IsConnected->Set(false);
    }
    void ReconnectSuccess();
    void Answer(ZidorGameConnectivityActionType action);

private:
    Ref<ConnectivityIntent> _intent; // null if no answer is needed
};

class ZidorGameLostConnectionDialog final : public BrackwenStackedPanel, public IBackHandler {
public:
    static void Describe(DescriptionOf<ZidorGameLostConnectionDialog>& type);

    void Show() override;
    void Hide() override;
    void Update() override;
    void OnBackButtonPressed() override {} // leaving costs the bet, so it requires the exit button

private:
    using Provider = ZidorGameLostConnectionDialogDataProvider;

    void OnRetry();
    void OnExit() { Close(ZidorGameConnectivityActionType::ExitToLobby); }
    void OnReconnectionFailed();
    void OnConnected();
    void OnGameOver() { Close(ZidorGameConnectivityActionType::None); }
    void OnRoundEnd(const ZidorRoundEndEvent&) { Close(ZidorGameConnectivityActionType::None); }
    void Close(ZidorGameConnectivityActionType answer);

    Subscriber _subscriber;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
