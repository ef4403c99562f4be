#include "features/ads/AdMonetizationManager.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

// Rewards for watching advertisements.
Feature AdsFeature() {
    return {.Install =
                [](Container& services) {
                    services.AddSingle<AdMonetizationManager>(
                        [](Container& c) { return New<AdMonetizationManager>(c); });
                    services.AddSingle<IAdConsent>(
                        [](Container& c) -> Ref<IAdConsent> { return c.Resolve<AdMonetizationManager>(); });
                },
            .Start = [](Container& services,
                        ClientSystems& systems) { systems.Register(services.Resolve<AdMonetizationManager>()); }};
}

} // namespace Brackwen::Client
