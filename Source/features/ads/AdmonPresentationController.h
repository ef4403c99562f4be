#pragma once
// Rewards for watching videos: the badge in the lobby, and the steps from there through the video to the reward.
//
//     {"type": "VisibilityBinder", "DataKey": "MetaGameData._admonPresentation.PlayOrRewardAvailable", "Target": "Badge"}
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "admonetization_ui_interaction_hud"}
//
// The badge is shown while the ad service has a video and the player's game allows collecting (RewardedVideo.h).
// Players who have watched one but not taken their reward get that first.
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
    // Tells the player, and asks the ad service again a little later.
    void ShowError(AdMonPresentationErrorType error);

    Ref<TimerModel> AdCooldownTimer; // until the player may collect again
    // Available while neither of the dialogs is open.
    Own<BoolModel> PlayOrRewardAvailable, AdPlayAvailable, AdRewardAvailable;
    Own<BoolModel> ShowingAdOrRewardDialog, ShowingAdDialog, ShowingRewardDialog;

private:
    const Sim::AdMonetizationRewardedVideo& Video() const;
    void Forget(); // forgets what the service has said
    Task<> AskForVideo(int32_t milliseconds);
    void OnTapped();
    void OpenVideo();
    void OnVideoDialogClosed();
    Task<> Claim();
    void OnRewardDialogClosed();

    const WeakRef<Container> _container;
    const MetaServices _services;
    bool _isVideoThere = false;  // according to the service
    bool _hasWatchedOne = false; // a video, and has no reward yet
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
