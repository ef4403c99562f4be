#pragma once
// Connects the game to the device's video ad service. Screens use it through actions:
//
//     actions->TriggerAction("admonetization_ui_request_video_available");
//     actions->TriggerAction("admonetization_ui_request_video_play");
//
// The first action is answered by "admonetization_rewarded_video_available" with a bool. The second action triggers
// "admonetization_rewarded_video_opened", "…_rewarded" and "…_closed", or "…_failed". AdmonPresentationController.h
// handles the player's reward.
//
// The configuration contains the keys that identify the game to the ad service: {"admonetization": {"app_key": "…",
// "ad_quality_app_key": "…"}}.
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/injection/Container.h"
#include "features/ads/VideoAds.h"
#include "features/consent/AgeVerificationDataProvider.h"
#include "screens/frame/ClientSystemManager.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/accounts/PhoneSdks.h"

namespace Brackwen::Client {

class AdMonetizationManager final : public Object,
                                    public DeferredClient::IClientSystem,
                                    public IAdConsent,
                                    public IVideoAdsListener {
public:
    static constexpr const char* cPlacement = "TimedBonus";

    explicit AdMonetizationManager(Container& services);

    void RunOnceInitialization() override;
    void Initialize() override;
    void Shutdown(bool) override;

    void SetHasUserConsent(bool hasConsent) override;
    bool RewardedVideoAvailable() const noexcept { return _isVideoAvailable; }
    void RequestVideoPlay(const std::string& placement);

    // For testing: triggers all events of a rewarded video without showing one.
    void Mock_RewardedVideo();

    void OnAvailabilityChanged(bool isAvailable) override;
    void OnVideoOpened() override;
    void OnVideoRewarded() override;
    void OnVideoClosed() override;
    void OnVideoFailed(const std::string& why) override;
    void OnImpression(const AdImpression& impression) override;

private:
    std::string UserId() const;
    void NotifyAvailability() const;

    const WeakRef<Container> _services;
    const Ref<Config::QzConfig> _config;
    const Ref<UIActionRegistry> _uiActions;
    const Ref<FirebaseSDKManager> _analytics;
    const Ref<IVideoAds> _ads; // may be null
    bool _isVideoAvailable = false;
    bool _isRestart = true; // whether an earlier client in this process has already started the service
    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
