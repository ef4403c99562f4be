#include "features/loyalty/LPStorePanel.h"
#include "game/MetaSimulation.h"
#include "game/player/Player.h"
#include "loyalty/Types.h"
#include "loyalty/store/Purchases.h"
#include "screens/Feature.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

Feature LoyaltyFeature() {
    std::vector<const Type*> components = Orvenna::StoreComponents();
    components.push_back(&TypeOf<LPStorePanel>());
    return {.Components = components, .Install = [](Container& services) {
                services.AddInstance(New<LPStoreReturn>(services));
                services.AddSingle<Orvenna::DeviceSystem>([](Container& c) {
                    return New<Orvenna::DeviceSystem>(Engine::Device::ThisOne(), *c.Resolve<IClock>(),
                                                      c.TryResolve<Orvenna::ILocationService>());
                });
                services.AddSingle<Orvenna::Purchases>([](Container& c) {
                    const auto player = c.Resolve<ISimulationProvider<MetaSimulation>>()->Sim()->Player();
                    return New<Orvenna::Purchases>(c.Resolve<Engine::Preferences>(), player->QzID());
                });
            }};
}

} // namespace Brackwen::Client
