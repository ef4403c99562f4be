#include "features/ads/AdmonPresentationController.h"

#include "core/logging/QzLogger.h"
#include "features/ads/AdPlayDialogProvider.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/rewards/RewardedVideo.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/frame/TaskExtensions.h"
#include "session/accounts/PhoneSdks.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;
using DeferredClient::ForgetTask;
using Error = AdMonPresentationErrorType;

static constexpr const char* cLogChannel = "AdmonPresentationController";

QZ_ENUMERATION(AdMonPresentationErrorType, UnknownError, LoadingError, LoadingTimeout, RewardTimeout)

QZ_SCREEN_DATA(AdmonPresentationController, NamedModelCollection, AdCooldownTimer, PlayOrRewardAvailable,
               AdPlayAvailable, AdRewardAvailable, ShowingAdOrRewardDialog, ShowingAdDialog, ShowingRewardDialog)

AdmonPresentationController::AdmonPresentationController(const Ref<Container>& container)
    : _container(container), _services(*container) {
    AdCooldownTimer = New<TimerModel>(_services.Time, TimerModel::Window(), _services.Text(Strings::Collect));
}

const Sim::AdMonetizationRewardedVideo& AdmonPresentationController::Video() const {
    return *_services.Player->AdMonetizationRewardedVideo();
}

void AdmonPresentationController::OnAdd() {
    NamedModelCollection::OnAdd();
    using Self = AdmonPresentationController;
    const Ref<UIActionRegistry>& actions = _services.Actions;
    _actions.On(actions, "admonetization_ui_interaction_hud", this, &Self::OnTapped);
    _actions.On(actions, "admonetization_rewarded_video_available", this, [](Self& self, bool isAvailable) {
        self._isVideoAvailable = isAvailable;
        self.Update();
    });
    _actions.On(actions, "admonetization_rewarded_video_rewarded", this, [](Self& self) {
        self._isRewardDue = true;
        self.Update();
        QzLogger::LogNormal(cLogChannel, "OnVideoRewarded");
    });
    _actions.On(actions, "admonetization_ui_video_play_dialog_closed", this, &Self::OnVideoDialogClosed);
    ForgetTask(RequestAvailability(0));
}

void AdmonPresentationController::OnRemove() {
    _actions.UnsubscribeAll();
    NamedModelCollection::OnRemove();
}

void AdmonPresentationController::Update() {
    AdCooldownTimer->Set(_services.Player->Now().ToDateTime(), Video().NextCollectionTime());
    const bool isBusy = ShowingAdDialog->Value() || ShowingRewardDialog->Value();
    ShowingAdOrRewardDialog->Set(isBusy);
    AdPlayAvailable->Set(!isBusy && _isVideoAvailable && Video().ReadyToCollect());
    AdRewardAvailable->Set(!isBusy && _isRewardDue && Video().IsFeatureAvailable());
    PlayOrRewardAvailable->Set(AdPlayAvailable->Value() || AdRewardAvailable->Value());
}

void AdmonPresentationController::ResetVideoAndReward() {
    _isVideoAvailable = _isRewardDue = false;
    Update();
}

Task<> AdmonPresentationController::RequestAvailability(int32_t milliseconds) {
    const Ref<UIActionRegistry> actions = _services.Actions;
    if (milliseconds > 0) co_await _services.Sequencer->ScaledDelay(milliseconds);
    actions->TryTriggerAction("admonetization_ui_request_video_available");
}

void AdmonPresentationController::OnTapped() {
    Update();
    if (!PlayOrRewardAvailable->Value())
        return QzLogger::LogWarning("AdMonInteractionControl", "Interaction when not available.");
    _container.Lock()->Resolve<QzHexabondManager>()->TrackViewAdAttempt();
    if (AdRewardAvailable->Value())
        ForgetTask(Claim());
    else
        OpenVideo();
}

void AdmonPresentationController::OpenVideo() {
    if (!AdPlayAvailable->Value()) return QzLogger::LogWarning(cLogChannel, "Ad play is not available.");
    const auto intent = New<AdPlayDialogProviderIntent>();
    intent->Presentation = RefTo(this);
    const int32_t dialog = _services.Panels().Open<AdPlayDialogProvider>(intent);
    ShowingAdDialog->Set(dialog != BrackwenStackPanelManager::cNotOpened);
    Update();
}

// Claims the reward immediately if the player has watched the video.
void AdmonPresentationController::OnVideoDialogClosed() {
    if (!ShowingAdDialog->Value()) return QzLogger::LogWarning(cLogChannel, "Ad play dialog closed but not open.");
    ShowingAdDialog->Set(false);
    Update();
    if (!AdRewardAvailable->Value()) return QzLogger::LogWarning(cLogChannel, "Ad reward is not available.");
    ForgetTask(Claim());
}

Task<> AdmonPresentationController::Claim() {
    ShowingRewardDialog->Set(true);
    Update();
    const auto rewards = New<SimpleRewardsIntent>();
    rewards->Loot = co_await DispatchForLoot(_services, New<AdMonetizationRewardedVideoClaimCmd>());
    const auto whenClosed = [weak = WeakTo(this)] {
        if (const auto controller = weak.Lock()) controller->OnRewardDialogClosed();
    };
    const bool isShown =
        !rewards->Loot.empty() &&
        _services.Panels().ActivatePanel("AdRewardDialog", UILayerId::GlobalPopupLayer,
                                         {{&TypeOf<SimpleRewardsDataProvider>(), rewards}},
                                         StackInsertPosition::NextInLine, [whenClosed](BrackwenStackedPanel& dialog) {
                                             dialog.CloseAction = whenClosed;
                                         }) != BrackwenStackPanelManager::cNotOpened;
    if (!isShown) OnRewardDialogClosed();
}

void AdmonPresentationController::OnRewardDialogClosed() {
    if (!ShowingRewardDialog->Value())
        return QzLogger::LogWarning(cLogChannel, "Ad reward dialog closed but not open.");
    ShowingRewardDialog->Set(false);
    ResetVideoAndReward();
    ForgetTask(RequestAvailability(1000));
}

void AdmonPresentationController::ShowError(Error error) {
    ResetVideoAndReward();
    ForgetTask(RequestAvailability(5000));
    static constexpr std::pair<Error, int32_t> cMessages[] = {
        {Error::UnknownError, Strings::AdmonUnknownErrorMessage},
        {Error::LoadingError, Strings::AdmonLoadingErrorMessage},
        {Error::LoadingTimeout, Strings::AdmonLoadingTimeoutMessage},
        {Error::RewardTimeout, Strings::AdmonRewardingTimeoutMessage},
    };
    const int32_t message = std::ranges::find(cMessages, error, &std::pair<Error, int32_t>::first)->second;
    _services.Panels().ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, _services.Text(Strings::AdmonErrorDialogTitle), _services.Text(message), false,
        StackInsertPosition::NextInLine, {{.ButtonText = TextOf(BuiltInLocStrings::OK), .IsDefaultAction = true}});
}

} // namespace Brackwen::Client
