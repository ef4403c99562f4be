#include "features/services/sdk/MilestoneReporter.h"
#include "features/services/sdk/QzHelpshiftManager.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

// Adds the services that connect the client to the device's SDKs.
Feature SdkFeature() {
    return {.Install =
                [](Container& services) {
                    services.AddInstance(New<AdjustSDKManager>());
                    services.AddSingle<QzHelpshiftManager>([](Container& c) { return New<QzHelpshiftManager>(c); });
                },
            .Start =
                [](Container& services, ClientSystems& systems) {
                    systems.Register(New<MilestoneReporter>(services));
                    systems.Register(services.Resolve<QzHelpshiftManager>());
                }};
}

} // namespace Brackwen::Client
