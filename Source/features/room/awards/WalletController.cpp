#include "features/room/awards/WalletController.h"

#include "core/injection/Container.h"

namespace Brackwen::Client {

void WalletController::Describe(DescriptionOf<WalletController>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("_animationRoot", &WalletController::_animationRoot);
    type.Field("_walletDirector", &WalletController::_walletDirector);
    type.Injects(&WalletController::_actionRegistry);
    type.Method("Signal_WalletFinish", &WalletController::Signal_WalletFinish);
}

void WalletController::Created() {
    HideWallet();
    if (_walletDirector) _walletDirector->Stopped.Add({this, &WalletController::OnStopped});
    using Self = WalletController;
    _actions.On(_actionRegistry, this,
                {{"trigger_wallet_animation", &Self::OnPlayWallet},
                 {"skip_wallet_animation", &Self::OnSkip},
                 {"enter_zidor_room", &Self::OnHide},
                 {"hide_zidor_room_scene", &Self::OnHide}});
}

void WalletController::HideWallet() {
    _isWaitedFor = false;
    if (_walletDirector) _walletDirector->Stop();
    if (_animationRoot) _animationRoot->SetActive(false);
}

void WalletController::OnPlayWallet() {
    _isWaitedFor = true;
    if (_animationRoot) _animationRoot->SetActive(true);
    if (_walletDirector) {
        _isWaitedFor = false; // ignores the event that Stop() raises
        _walletDirector->Stop();
        _isWaitedFor = true;
        _walletDirector->Play();
        if (_walletDirector->IsPlaying()) return _walletDirector->Evaluate();
    }
    Signal_WalletFinish(); // called directly, because no timeline is playing
}

void WalletController::OnSkip() {
    if (_walletDirector && _walletDirector->IsPlaying()) _walletDirector->SetTime(_walletDirector->Duration());
}

// Called by the timeline, and again when the timeline stops. Only the first call per playback triggers the action.
void WalletController::Signal_WalletFinish() {
    if (std::exchange(_isWaitedFor, false)) _actionRegistry->TriggerAction("signal_wallet_finish");
}

} // namespace Brackwen::Client
