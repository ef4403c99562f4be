#include "features/loyalty/LPStorePanel.h"
#include "loyalty/Types.h"
#include "loyalty/store/Purchases.h"
#include "screens/Feature.h"

namespace Brackwen::Client {

Feature LoyaltyFeature() {
    std::vector<const Type*> components = Orvenna::StoreComponents();
    components.push_back(&TypeOf<LPStorePanel>());
    return {.Components = components, .Install = [](Container& services) {
                services.AddInstance(New<LPStoreReturn>(services));
                services.AddSingle<Orvenna::Purchases>(
                    [](Container& c) { return New<Orvenna::Purchases>(c.Resolve<Engine::Preferences>()); });
            }};
}

} // namespace Brackwen::Client
