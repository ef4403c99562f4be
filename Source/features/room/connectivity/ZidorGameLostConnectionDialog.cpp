#include "features/room/connectivity/ZidorGameLostConnectionDialog.h"

#include "core/injection/Container.h"
#include "engine/ui/DescribeComponent.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

void ZidorGameLostConnectionDialogDataProvider::Describe(
    DescriptionOf<ZidorGameLostConnectionDialogDataProvider>& type) {
    using Self = ZidorGameLostConnectionDialogDataProvider;
    type.Base<BrackwenDataProviderBase>();
    type.Constructor<>();
    type.Field("IsReconnecting", &Self::IsReconnecting);
    type.Field("IsConnected", &Self::IsConnected);
}
QZ_COMPONENT(ZidorGameLostConnectionDialog, BrackwenStackedPanel)

void ZidorGameLostConnectionDialogDataProvider::Reconnect() {
    IsReconnecting->Set(true);
    IsConnected->Set(false);
    if (_intent && _intent->RetryInPlace) _intent->RetryInPlace();
}

void ZidorGameLostConnectionDialogDataProvider::ReconnectSuccess() {
    IsConnected->Set(true);
    IsReconnecting->Set(false);
}

void ZidorGameLostConnectionDialogDataProvider::Answer(ZidorGameConnectivityActionType action) {
    if (const auto intent = std::exchange(_intent, nullptr); intent && intent->Answer) intent->Answer(action);
}

void ZidorGameLostConnectionDialog::Show() {
    BrackwenStackedPanel::Show();
    _actions.On(_uiActionReg, this,
                {{"zidor_connection_retry", &ZidorGameLostConnectionDialog::OnRetry},
                 {"zidor_connection_exit", &ZidorGameLostConnectionDialog::OnExit},
                 {"zidor_reconnection_failed", &ZidorGameLostConnectionDialog::OnReconnectionFailed},
                 {"zidor_connection_success", &ZidorGameLostConnectionDialog::OnConnected},
                 {"zidor_connection_game_over", &ZidorGameLostConnectionDialog::OnGameOver}});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, &ZidorGameLostConnectionDialog::OnRoundEnd});
}

// If the player closes the dialog without an answer, the result is Retry, because a caller is waiting for it. If
// another dialog only covers this dialog, the question stays open.
void ZidorGameLostConnectionDialog::Hide() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    if (const auto provider = GetDataProvider<Provider>(); provider && AreActionsComplete())
        provider->Answer(ZidorGameConnectivityActionType::Retry);
    BrackwenStackedPanel::Hide();
}

void ZidorGameLostConnectionDialog::Update() {
    const auto roundOver = _dataProvidingService->TryGetModel<BoolModel>(DataKey{"RoundOver"});
    if (roundOver && roundOver->Value() && !AreActionsComplete()) Close(ZidorGameConnectivityActionType::None);
}

void ZidorGameLostConnectionDialog::OnRetry() {
    if (const auto provider = GetDataProvider<Provider>()) provider->Reconnect();
}

void ZidorGameLostConnectionDialog::OnReconnectionFailed() {
    if (const auto provider = GetDataProvider<Provider>()) provider->ReconnectFail();
}

void ZidorGameLostConnectionDialog::OnConnected() {
    if (const auto provider = GetDataProvider<Provider>()) provider->ReconnectSuccess();
    Close(ZidorGameConnectivityActionType::None);
}

void ZidorGameLostConnectionDialog::Close(ZidorGameConnectivityActionType answer) {
    if (const auto provider = GetDataProvider<Provider>()) provider->Answer(answer);
    CloseWithoutAction();
}

} // namespace Brackwen::Client
