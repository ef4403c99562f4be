#pragma once
// The interface of the device's video ad service. A program for devices with such a service implements IVideoAds, and
// adds the implementation to the container. On other devices, players aren't offered any videos.
//
//     services.AddInstance<IVideoAds>(New<PhoneAds>());
//
// The implementation must call its listener on the main thread.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <string>

namespace Brackwen::Client {

struct AdImpression { // an ad that the player has seen
    std::string Network, Unit, Instance;
    double Revenue = 0; // in US dollars
};

class IVideoAdsListener {
public:
    virtual ~IVideoAdsListener() = default;
    virtual void OnAvailabilityChanged(bool isAvailable) = 0;
    virtual void OnVideoOpened() = 0;
    virtual void OnVideoRewarded() = 0; // the player has earned the reward; called before or after OnVideoClosed
    virtual void OnVideoClosed() = 0;
    virtual void OnVideoFailed(const std::string& why) = 0;
    virtual void OnImpression(const AdImpression& impression) = 0;
};

class IVideoAds {
public:
    struct Identity {
        std::string AppKey, QualityAppKey;
        std::string UserId;
    };

    virtual ~IVideoAds() = default;
    virtual std::string PlatformName() const = 0;
    virtual void Start(const Identity& identity) = 0; // called once per process
    virtual void SetListener(const WeakRef<IVideoAdsListener>& listener) = 0;
    virtual void SetHasUserConsent(bool hasConsent) = 0; // the service stores the player's choice
    virtual void SetIsPaused(bool isPaused) = 0;

    // A placement is an occasion for a video. The service may limit the number of videos per placement.
    virtual bool HasPlacement(const std::string& placement) const = 0;
    virtual bool IsCapped(const std::string& placement) const = 0;
    virtual bool IsVideoAvailable() const = 0;
    virtual void Show(const std::string& placement) = 0;
};

} // namespace Brackwen::Client
