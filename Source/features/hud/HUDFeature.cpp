#include "features/hud/HUDResourceSet.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature HUDFeature() {
    return {.Install = [](Container& services) { services.AddSingle<HUDResourceSets, IHUDResourceSets>(); }};
}

} // namespace Brackwen::Client
