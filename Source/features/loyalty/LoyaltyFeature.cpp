#include "features/loyalty/LPStorePanel.h"
#include "loyalty/Types.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LoyaltyFeature() {
    std::vector<const Type*> components = Orvenna::StoreComponents();
    components.push_back(&TypeOf<LPStorePanel>());
    return {.Components = components,
            .Install = [](Container& services) { services.AddInstance(New<LPStoreReturn>(services)); }};
}

} // namespace Brackwen::Client
