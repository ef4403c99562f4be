#pragma once
// Rewards for watching videos: the badge in the lobby, and the steps from there through the video to the reward.
//
//     {"type": "VisibilityBinder", "DataKey": "MetaGameData._admonPresentation.PlayOrRewardAvailable", "Target": "Badge"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "admonetization_ui_interaction_hud"}
//
// The badge is shown while the ad service has a video and the player's game allows collecting (RewardedVideo.h). A
// player who has watched a video, but hasn't taken the reward, gets that reward before the next video.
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
    // Shows a message, and asks the ad service for a new video after a few seconds.
    void ShowError(AdMonPresentationErrorType error);

    Ref<TimerModel> AdCooldownTimer; // until the player may collect again
    // The three "…Available" models are false while one of the dialogs is open.
    Own<BoolModel> PlayOrRewardAvailable, AdPlayAvailable, AdRewardAvailable;
    Own<BoolModel> ShowingAdOrRewardDialog, ShowingAdDialog, ShowingRewardDialog;

private:
    const Sim::AdMonetizationRewardedVideo& Video() const;
    void Forget(); // forgets the available video and the reward for the last one
    Task<> AskForVideo(int32_t milliseconds);
    void OnTapped();
    void OpenVideo();
    void OnVideoDialogClosed();
    Task<> Claim();
    void OnRewardDialogClosed();

    const WeakRef<Container> _container;
    const MetaServices _services;
    bool _isVideoThere = false; // the ad service has a video
    bool _isRewardDue = false;  // the player has watched a video, and has no reward yet
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
