#pragma once
// The dialog that accompanies a video ad. It shows whether the video is loading or playing, or whether the reward is
// pending. It closes once the video has closed and the service has confirmed the reward, in either order. It fails with
// a message if no video opens within 15 seconds, or if the reward isn't confirmed within 15 seconds after the video has
// closed.
#include "features/MetaDataProvider.h"
#include "features/ads/AdmonPresentationController.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/layers/UILayerId.h"

namespace Brackwen::Client {

struct AdPlayDialogProviderIntent final : IntentRecord {
    Ref<AdmonPresentationController> Presentation;
    bool IsVideoRequested = false; // prevents a second request when the dialog is shown again
};

class AdPlayDialogProvider final : public MetaDataProvider {
public:
    static constexpr DialogPlace cDialog{"AdMonDialog", UILayerId::GlobalPopupLayer};
    static constexpr int32_t AD_OPEN_TIMEOUT = 15000, REWARD_TIMEOUT = 15000; // in milliseconds

    static void Describe(DescriptionOf<AdPlayDialogProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects an AdPlayDialogProviderIntent
    void OnAdd() override;
    void OnRemove() override;

    Own<BoolModel> IsLoadingAd, IsShowingAd, IsLoadingReward;

private:
    enum class State : int8_t { LoadingAd, PlayingAd, LoadingReward, Closed };

    Task<> RequestVideo();
    void EnterState(State state); // does nothing once the dialog is closed
    void OnVideoClosed();
    void OnVideoRewarded();
    Task<> FailAfter(int32_t milliseconds, State awaited, AdMonPresentationErrorType error);
    void Fail(AdMonPresentationErrorType error);

    Ref<AdPlayDialogProviderIntent> _intent;
    State _state = State::LoadingAd;
    bool _hasVideoClosed = false, _isVideoRewarded = false;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
