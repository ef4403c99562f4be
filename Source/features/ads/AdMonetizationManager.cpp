#include "features/ads/AdMonetizationManager.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "session/AppStateChangedEvent.h"
#include "session/accounts/IAuthService.h"
#include "session/accounts/QzAuth.h"
#include "session/online/OnlineSession.h"

namespace Brackwen::Client {

static constexpr const char* cChannel = "AdMonetization";

AdMonetizationManager::AdMonetizationManager(Container& services)
    : _services(RefTo(&services)), _config(services.Resolve<Config::QzConfig>()),
      _uiActions(services.Resolve<UIActionRegistry>()), _analytics(services.Resolve<FirebaseSDKManager>()),
      _ads(services.TryResolve<IVideoAds>()) {}

void AdMonetizationManager::RunOnceInitialization() {
    if (!_ads) return;
    _isRestart = false;
    _ads->Start({_config->GetValue<std::string>("admonetization.app_key"),
                 _config->GetValue<std::string>("admonetization.ad_quality_app_key"), UserId()});
    const auto preferences = _services.Lock()->Resolve<Engine::Preferences>();
    const bool hasAgreed = preferences->Has(EnginePrefsDrivenConfig::cConsentGDPR_PrefKey);
    if (hasAgreed) _ads->SetHasUserConsent(true); // the player may have agreed before this device had the service
}

// Returns the id of the last account on this device, or the id of this installation if there is none.
std::string AdMonetizationManager::UserId() const {
    Container& services = *_services.Lock();
    const std::string provider = services.Resolve<IAuthService>()->GetCurrentAuthProvider();
    const auto account = services.Resolve<QzAuth>()->GetCachedAuthData(provider);
    return account ? account->qzid : InstallId(*services.Resolve<Engine::Preferences>());
}

void AdMonetizationManager::Initialize() {
    using Self = AdMonetizationManager;
    _actions.On(_uiActions, "admonetization_ui_request_video_play", this,
                [](Self& self) { self.RequestVideoPlay(cPlacement); });
    _actions.On(_uiActions, "admonetization_ui_request_video_available", this, &Self::NotifyAvailability);
    if (!_ads) return;
    _ads->SetListener(RefTo(this));
    if (_isRestart) _isVideoAvailable = _ads->IsVideoAvailable(); // the service only reports changes
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [this](const AppStateChangedEvent& event) {
        if (event.StateChange == AppStateChange::Paused) _ads->SetIsPaused(true);
        if (event.StateChange == AppStateChange::Unpaused) _ads->SetIsPaused(false);
    });
}

void AdMonetizationManager::Shutdown(bool) {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void AdMonetizationManager::SetHasUserConsent(bool hasConsent) {
    if (_ads) _ads->SetHasUserConsent(hasConsent);
}

void AdMonetizationManager::NotifyAvailability() const {
    _uiActions->TryTriggerAction("admonetization_rewarded_video_available", _isVideoAvailable);
}

void AdMonetizationManager::RequestVideoPlay(const std::string& placement) {
    if (_ads && !_ads->HasPlacement(placement))
        return QzLogger::LogError(cChannel, "The ad service has no placement {0}", placement);
    if (!_ads || !_ads->IsVideoAvailable() || _ads->IsCapped(placement))
        return OnVideoFailed(Translated("There is no video at this time"));
    _ads->Show(placement);
}

void AdMonetizationManager::OnAvailabilityChanged(bool isAvailable) {
    _isVideoAvailable = isAvailable;
    NotifyAvailability();
}

void AdMonetizationManager::OnVideoOpened() { _uiActions->TryTriggerAction("admonetization_rewarded_video_opened"); }
void AdMonetizationManager::OnVideoRewarded() {
    _uiActions->TryTriggerAction("admonetization_rewarded_video_rewarded");
}
void AdMonetizationManager::OnVideoClosed() { _uiActions->TryTriggerAction("admonetization_rewarded_video_closed"); }
void AdMonetizationManager::OnVideoFailed(const std::string& why) {
    QzLogger::LogNormal(cChannel, "No video was shown: {0}", why);
    _uiActions->TryTriggerAction("admonetization_rewarded_video_failed");
}

void AdMonetizationManager::OnImpression(const AdImpression& impression) {
    const JsonObject parameters{{"ad_platform", _ads ? _ads->PlatformName() : ""},
                                {"ad_source", impression.Network},
                                {"ad_unit_name", impression.Unit},
                                {"ad_format", impression.Instance},
                                {"currency", "USD"},
                                {"value", impression.Revenue}};
    for (const char* event : {"ad_impression", "custom_ad_impression"}) _analytics->LogCustomEvent(event, parameters);
}

void AdMonetizationManager::Mock_RewardedVideo() {
    OnImpression({});
    OnVideoOpened();
    OnAvailabilityChanged(false);
    OnAvailabilityChanged(true);
    OnVideoRewarded();
    OnVideoClosed();
}

} // namespace Brackwen::Client
