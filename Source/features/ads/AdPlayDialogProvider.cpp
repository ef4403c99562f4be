#include "features/ads/AdPlayDialogProvider.h"

#include "core/logging/QzLogger.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/PhoneSdks.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Error = AdMonPresentationErrorType;

void AdPlayDialogProvider::Describe(DescriptionOf<AdPlayDialogProvider>& type) {
    using Self = AdPlayDialogProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, IsLoadingAd, IsShowingAd, IsLoadingReward)
}

void AdPlayDialogProvider::Initialize(const Ref<IIntent>& intent) {
    _intent = intent.Cast<AdPlayDialogProviderIntent>();
    IsLoadingAd->Set(true);
}

void AdPlayDialogProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    using Self = AdPlayDialogProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _actions.On(actions, "admonetization_rewarded_video_opened", this, [](Self& self) {
        if (self._state == State::LoadingAd) self.EnterState(State::PlayingAd);
    });
    _actions.On(actions, "admonetization_rewarded_video_failed", this,
                [](Self& self) { self.Fail(Error::LoadingError); });
    _actions.On(actions, "admonetization_rewarded_video_closed", this, &Self::OnVideoClosed);
    _actions.On(actions, "admonetization_rewarded_video_rewarded", this, &Self::OnVideoRewarded);
    ForgetTask(RequestVideo());
}

// Requests the video only once the dialog is open, because the request closes the dialog if there is no video.
Task<> AdPlayDialogProvider::RequestVideo() {
    co_await Services().Sequencer->ScaledDelay(1);
    if (std::exchange(_intent->IsVideoRequested, true)) co_return EnterState(State::Closed);
    Services().Actions->TryTriggerAction("admonetization_ui_request_video_play", std::string("HUD_Roundel"));
    co_await FailAfter(AD_OPEN_TIMEOUT, State::LoadingAd, Error::LoadingTimeout);
}

// Unmutes the game's sound, no matter how the dialog was closed.
void AdPlayDialogProvider::OnRemove() {
    _state = State::Closed;
    Services().Audio->MuteAll(false);
    _actions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
    Services().Actions->TryTriggerAction("admonetization_ui_video_play_dialog_closed");
}

void AdPlayDialogProvider::EnterState(State state) {
    if (_state == State::Closed) return;
    _state = state;
    IsLoadingAd->Set(state == State::LoadingAd);
    IsShowingAd->Set(state == State::PlayingAd);
    IsLoadingReward->Set(state == State::LoadingReward);
    Services().Audio->MuteAll(state == State::PlayingAd);
    if (state == State::Closed) Services().Actions->TryTriggerAction("Close");
}

void AdPlayDialogProvider::OnVideoClosed() {
    if (_state == State::Closed || std::exchange(_hasVideoClosed, true)) return;
    _container.Lock()->Resolve<QzHexabondManager>()->TrackViewAdComplete();
    EnterState(_isVideoRewarded ? State::Closed : State::LoadingReward);
    if (!_isVideoRewarded) ForgetTask(FailAfter(REWARD_TIMEOUT, State::LoadingReward, Error::RewardTimeout));
}

void AdPlayDialogProvider::OnVideoRewarded() {
    _isVideoRewarded = true;
    EnterState(_hasVideoClosed ? State::Closed : State::PlayingAd); // the video may go on after the reward
}

Task<> AdPlayDialogProvider::FailAfter(int32_t milliseconds, State awaited, Error error) {
    co_await Services().Sequencer->ScaledDelay(milliseconds);
    if (_state == awaited) Fail(error);
}

void AdPlayDialogProvider::Fail(Error error) {
    if (_state == State::Closed) return;
    QzLogger::LogWarning("AdMonDialogProvider", "{0}", error);
    _intent->Presentation->ShowError(error);
    EnterState(State::Closed);
}

} // namespace Brackwen::Client
