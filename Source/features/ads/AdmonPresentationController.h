#pragma once
// Rewards players for watching video ads. Controls the badge in the lobby, the video's dialog and the reward's dialog.
//
//     {"type": "VisibilityBinder", "DataKey": "MetaGameData._admonPresentation.PlayOrRewardAvailable", "Target": "Badge"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "admonetization_ui_interaction_hud"}
//
// The badge is shown while the ad service has a video and the player may collect a reward (RewardedVideo.h). If an
// earlier video's reward hasn't been claimed yet, tapping the badge claims it instead of starting the next video.
#include "features/MetaServices.h"
#include "screens/binding/Models.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Sim {
class AdMonetizationRewardedVideo;
}

namespace Brackwen::Client {

enum class AdMonPresentationErrorType : int32_t { UnknownError, LoadingError, LoadingTimeout, RewardTimeout };
void Describe(DescriptionOf<AdMonPresentationErrorType>& type);

class AdmonPresentationController final : public NamedModelCollection, public IPerFrameDataModelUpdate {
public:
    explicit AdmonPresentationController(const Ref<Container>& container);
    static void Describe(DescriptionOf<AdmonPresentationController>& type);

    void OnAdd() override;
    void OnRemove() override;
    void Update() override;
    // Shows an error message. A few seconds later, checks again whether a video is available.
    void ShowError(AdMonPresentationErrorType error);

    Ref<TimerModel> AdCooldownTimer; // time until the player can collect again
    // The three "…Available" models are false while one of the dialogs is open.
    Own<BoolModel> PlayOrRewardAvailable, AdPlayAvailable, AdRewardAvailable;
    Own<BoolModel> ShowingAdOrRewardDialog, ShowingAdDialog, ShowingRewardDialog;

private:
    const Sim::AdMonetizationRewardedVideo& Video() const;
    void ResetVideoAndReward();
    Task<> RequestAvailability(int32_t milliseconds);
    void OnTapped();
    void OpenVideo();
    void OnVideoDialogClosed();
    Task<> Claim();
    void OnRewardDialogClosed();

    const WeakRef<Container> _container;
    const MetaServices _services;
    bool _isVideoAvailable = false;
    bool _isRewardDue = false; // the player has watched a video, but hasn't claimed the reward yet
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
