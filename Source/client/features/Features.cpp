#include "client/features/Features.h"

#include "client/features/city/CityTypes.h"
#include "client/features/lobby/MetaGameState.h"
#include "client/features/offers/OfferPopups.h"
#include "client/features/store/Store.h"
#include "client/shell/boot/FrontEndState.h"
#include "client/shell/login/Login.h"

namespace Brackwen::Client {

class Lobbies final : public Object, public IMetaGameStateFactory {
public:
    explicit Lobbies(const Ref<Container>& services) : _services(services) {}
    Ref<NavState> Create(const Ref<FrontEndState>& parent) override {
        return New<MetaGameState>(parent, _services.Lock());
    }

private:
    const WeakRef<Container> _services;
};

void InstallFeatures(Container& services) {
    RegisterCityTypes();
    InstallStore(services);
    InstallOffers(services);
    services.AddSingle<LoginFlow>(CreateLoginFlow);
    services.AddInstance<IMetaGameStateFactory>(New<Lobbies>(RefTo(&services)));
}

} // namespace Brackwen::Client
