#include "features/services/debug/DebugDialog.h"
#include "features/services/debug/DebugMenus.h"
#include "features/services/debug/FPSDisplay.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature DebugFeature() {
    return {
        .Components = {&TypeOf<DebugDialog>(), &TypeOf<FPSDisplay>()},
        .Install =
            [](Container& services) {
                services.AddSingle<DebugMenus>([](Container& c) { return New<DebugMenus>(c); });
            },
        .Start = [](Container& services, ClientSystems& systems) { systems.Register(services.Resolve<DebugMenus>()); }};
}

} // namespace Brackwen::Client
